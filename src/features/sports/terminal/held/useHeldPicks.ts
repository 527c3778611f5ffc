import { HIDDEN } from '@/core/assets/formatters/hidden';
import { selectIsBalanceHidden, usePortfolioStore } from '@/core/assets/portfolio/portfolioStore';
import { formatPriceCents, formatUsd, groupDigits, MISSING, withPlus } from '@/core/figures';
import { PREDICTION_POSITIONS_QUERY_KEY } from '@/core/positions/fetchPredictionPositions';
import { mapPolymarketPositions, type PredictionPosition } from '@/core/positions/predictionPosition';
import { getPositionPresentation } from '@/core/positions/presentation';
import { usePredictionPositions } from '@/core/positions/usePredictionPositions';
import { useFreshReads } from '@/core/query/useFreshReads';
import { isFiniteNumber } from '@/core/records';
import type { HubGame } from '@/core/sports/hubGame';
import {
  getPositionLivePrice,
  type PositionPrices,
  usePositionsPriceStore,
} from '@/features/positions/prices/positionPrices';
import { usePositionsPriceSync } from '@/features/positions/prices/usePositionsPriceSync';
import { useIsInFront } from '@/ui/charts/surface/useIsInFront';
import { useTranslation } from '@/ui/language';
import { describeHeldPick, type HeldPick } from './heldPick';

export interface HeldPosition extends HeldPick {
  key: string;
  position: PredictionPosition;
}

/** What the account that the portfolio shows holds of a game, with live prices while the screen is looked at. */
export function useHeldPicks(conditionIds: readonly string[], game: HubGame) {
  const { t } = useTranslation();
  const isActive = useIsInFront();
  const read = usePredictionPositions('polymarket', { refetchInterval: isActive && 30_000 });
  useFreshReads([[PREDICTION_POSITIONS_QUERY_KEY]], isActive);
  const records = (read.data ?? []).filter(
    ({ conditionId, size }) => conditionId !== undefined && conditionIds.includes(conditionId) && size !== 0,
  );
  usePositionsPriceSync(
    records.map(({ tokenId }) => tokenId),
    isActive,
  );
  const held = records.flatMap((record) =>
    mapPolymarketPositions([record], t).map(
      (position): HeldPosition => ({
        ...describeHeldPick(record, game, t),
        key: `${record.conditionId}-${record.outcome}-${position.id}`,
        position,
      }),
    ),
  );
  return { held, read };
}

/** The figures as all lists of positions show them. What a decided market pays is in the position itself. */
function getFigures(position: PredictionPosition, prices: PositionPrices) {
  const entry = position.tokenId ? prices.get(position.tokenId) : undefined;
  return getPositionPresentation(
    position,
    position.status === 'resolved' ? null : getPositionLivePrice(entry),
  );
}

interface HeldFigures {
  shares: string;
  /** Cents. */
  avg: string;
  now: string;
  pnl: string;
  /** Unknown along with the profit. */
  isUp?: boolean;
}

const toCents = (price: number | undefined) => formatPriceCents(price, { includeCentSymbol: false });

/** Changes only with what can be seen of it. */
export function useHeldFigures(position: PredictionPosition): HeldFigures {
  const price = usePositionsPriceStore(({ prices }) => getFigures(position, prices).price);
  const pnl = usePositionsPriceStore(({ prices }) => getFigures(position, prices).pnl);
  const isHidden = usePortfolioStore(selectIsBalanceHidden);
  return {
    shares: isHidden ? HIDDEN : formatHeldShares(position.size),
    avg: toCents(position.avgPrice),
    now: toCents(price),
    ...describeHeldPnl(pnl, isHidden),
  };
}

interface HeldTotal {
  pnl: string;
  isUp?: boolean;
  value: string;
}

/** Nobody knows the whole while a part of it is missing. */
export function useHeldTotal(held: readonly HeldPosition[]): HeldTotal {
  const sumOf = (figure: 'pnl' | 'value') => (prices: PositionPrices) =>
    held.reduce<number | undefined>((sum, { position }) => {
      const part = getFigures(position, prices)[figure];
      return sum === undefined || part === undefined ? undefined : sum + part;
    }, 0);
  const pnl = usePositionsPriceStore(({ prices }) => sumOf('pnl')(prices));
  const value = usePositionsPriceStore(({ prices }) => sumOf('value')(prices));
  const isHidden = usePortfolioStore(selectIsBalanceHidden);
  return {
    ...describeHeldPnl(pnl, isHidden),
    value: value === undefined ? MISSING : isHidden ? HIDDEN : formatUsd(value),
  };
}

/** "3", "2.5". */
export function formatHeldShares(size: number | undefined): string {
  if (!isFiniteNumber(size)) return MISSING;
  return groupDigits(size.toFixed(Number.isInteger(size) ? 0 : 1));
}

/** "+$1.50", "−$0.20". What rounds to nothing is no loss. */
export function describeHeldPnl(pnl: number | undefined, isHidden = false): { pnl: string; isUp?: boolean } {
  if (pnl === undefined) return { pnl: MISSING };
  const text = withPlus(formatUsd(pnl));
  return { pnl: isHidden ? HIDDEN : text, isUp: text.startsWith('+') };
}
