import { useShallow } from 'zustand/react/shallow';
import type { ScopedPositionRecord } from '@/core/positions/accountScope';
import { usePredictionPositions } from '@/core/positions/usePredictionPositions';
import { getPositionsPnl } from '../positionPnl';
import { usePositionsPriceStore } from '../prices/positionPrices';
import { usePositionsPriceSync } from '../prices/usePositionsPriceSync';
import { normalizePolymarketPositions } from './railPosition';

const NO_ROWS: readonly ScopedPositionRecord[] = [];

/**
 * The open positions of the account that trades, and what they have gained. It takes the last known live prices, and
 * follows only those that nobody has heard yet: the portfolio must not find a loss where this has told of a profit.
 */
export function useOpenPositions(enabled: boolean) {
  const query = usePredictionPositions('polymarket', {
    tradingAccount: true,
    enabled,
    staleTime: 15_000,
    refetchInterval: 30_000,
  });
  const rows = (enabled && query.data) || NO_ROWS;
  const positions = normalizePolymarketPositions(rows);
  const pnl = usePositionsPriceStore(({ prices }) => getPositionsPnl(positions, prices));
  const unheard = usePositionsPriceStore(
    useShallow(({ prices }) => positions.flatMap(({ tokenId }) => (prices.has(tokenId) ? [] : tokenId))),
  );
  usePositionsPriceSync(unheard, enabled);
  return { query, rows, positions, pnl };
}
