import { timestampToSeconds } from '@/core/markets/account/timestamps';
import type { PolymarketClosedPosition } from '@/features/positions/history/historyRecords';
import { finite } from '@/features/positions/history/historyTexts';

/** A prediction that is over. Money is in dollars. */
export interface ClosedCall {
  id: string;
  title: string;
  icon?: string;
  outcome?: string;
  pnl: number;
  cost?: number;
  /** What one share cost: above 0, and 1 at most. */
  entryPrice?: number;
  /** In milliseconds. */
  closedAt?: number;
  slug?: string;
}

/** A position whose result is not known is no call. */
export const toClosedCalls = (positions: readonly PolymarketClosedPosition[]): ClosedCall[] =>
  positions.flatMap((position, index) => {
    const { conditionId, asset, title, icon, outcome, avgPrice = 0, timestamp } = position;
    const pnl = finite(position.realizedPnl);
    if (pnl === undefined) return [];
    const entryPrice = avgPrice > 0 && avgPrice <= 1 ? avgPrice : undefined;
    const closedAt = timestampToSeconds(finite(timestamp));
    return {
      id: `${conditionId || 'closed'}:${asset || index}`,
      title: title || 'Prediction market',
      icon,
      outcome,
      pnl,
      cost: entryPrice && finite((position.totalBought ?? Number.NaN) * entryPrice),
      entryPrice,
      closedAt: closedAt && Math.round(closedAt * 1000),
      slug: position.eventSlug || position.slug,
    };
  });

/** A call that brought nothing is neither won nor lost. */
export const isDecided = ({ pnl }: ClosedCall): boolean => pnl !== 0;
export const isWin = ({ pnl }: ClosedCall): boolean => pnl > 0;

/** In percent of what was paid. */
export const getReturnPct = ({ pnl, cost = 0 }: ClosedCall): number | undefined =>
  cost > 0 ? (pnl / cost) * 100 : undefined;

/** Calls without a time come first. */
export const byClosing = (one: ClosedCall, other: ClosedCall): number =>
  (one.closedAt ?? 0) - (other.closedAt ?? 0);
