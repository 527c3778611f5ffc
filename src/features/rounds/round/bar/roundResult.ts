import type { UpOrDownMarket, UpOrDownOutcome } from '@/core/rounds/round';
import { getMarketTradeDisabledReason } from '../../orders/roundOrder';
import type { UpOrDownPosition } from '../../orders/roundPositions';

/** A split round pays half a dollar for each share of both sides. */
const SPLIT_PAYOUT = 0.5;

/** In dollars, by a position's own shares and cost. */
export function getPositionResult({ side, shares, costBasis }: UpOrDownPosition, outcome: UpOrDownOutcome) {
  const payout = outcome === 'SPLIT' ? shares * SPLIT_PAYOUT : outcome === side ? shares : 0;
  return { payout, profit: payout - costBasis };
}

const OVER = ['AWAITING_RESOLUTION', 'RESOLVED', 'CANCELLED'];

/** Whether a round has had its time. As long as the server takes orders, the phone's clock has no say. */
export function isRoundOver(market: UpOrDownMarket, now: number): boolean {
  const { lifecycle = '', isResolved, candleEndTime } = market;
  if (isResolved || OVER.includes(lifecycle)) return true;
  const hasPassed = candleEndTime !== undefined && candleEndTime <= now;
  return hasPassed && getMarketTradeDisabledReason(market) !== null;
}
