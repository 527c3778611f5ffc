import type { ScopedPositionRecord } from '@/core/positions/accountScope';
import { usePredictionPositions } from '@/core/positions/usePredictionPositions';
import { getPositionsPnl } from '../positionPnl';
import { usePositionsPriceStore } from '../prices/positionPrices';
import { normalizePolymarketPositions } from './railPosition';

const NO_ROWS: readonly ScopedPositionRecord[] = [];

/** The open positions and what they have gained. It takes the live prices that others keep, and asks for none. */
export function useOpenPositions(enabled: boolean, { poll = true } = {}) {
  const refetchInterval = poll && 30_000;
  const query = usePredictionPositions('polymarket', { enabled, staleTime: 15_000, refetchInterval });
  const rows = (enabled && query.data) || NO_ROWS;
  const positions = normalizePolymarketPositions(rows);
  const pnl = usePositionsPriceStore(({ prices }) => getPositionsPnl(positions, prices));
  return { query, rows, positions, pnl };
}
