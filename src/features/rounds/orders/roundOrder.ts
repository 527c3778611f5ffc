import {
  DEFAULT_TICK_SIZE,
  findTickSize,
  getTickSizePrecision,
  OrderSide,
} from '@/core/chains/venue/polymarket';
import { isFiniteNumber } from '@/core/records';
import { isChance } from '@/core/rounds/mergeRounds';
import type { UpOrDownMarket, UpOrDownSide } from '@/core/rounds/round';
import { readServerSeconds } from '@/core/serverClock';
import type { UnifiedOrderRequest } from '@/core/trading/orders/unifiedOrder';
import { ORDER_DUST } from './roundPositions';
import { getOutcomeIndex, getSidePrice, getSideToken } from './sides';

/** The rules of a bet: what it may cost, what can be sold, and when a round takes orders. */

/** Percent. */
const USUAL_SLIPPAGE = 5;

/** Binary fractions make 57 ticks of 0.01 a little less than 57. */
const NOISE = 1e-9;
const floorTo = (amount: number, step: number) => Math.floor(amount / step + NOISE);

/** The most that a share may cost: the price on screen and the slippage, on the market's grid. */
export function getUpOrDownBuyLimitPrice(
  price: number,
  slippagePercent: number,
  tick: number = DEFAULT_TICK_SIZE,
): number {
  const raised = price * (1 + Math.max(0, slippagePercent) / 100);
  const ticks = floorTo(Math.min(raised, 1 - tick), tick);
  return Number((ticks * tick).toFixed(getTickSizePrecision(tick)));
}

/** Near the ends a book has finer prices. Where the round does not say so, its offers do. */
export function getTick({ tickSize, quotes }: UpOrDownMarket): number {
  const offers = [quotes?.up, quotes?.down].flatMap((quote) => [quote?.bestBid, quote?.bestAsk]);
  return tickSize ?? findTickSize(offers.filter(isFiniteNumber));
}

export interface UpOrDownBet {
  market: UpOrDownMarket;
  side: UpOrDownSide;
  /** Dollars. */
  amount: number;
  /** The price that the person saw; without it, the round's own. */
  lockedPrice?: number;
  slippagePercent?: number;
}

function describeOutcome(market: UpOrDownMarket, side: UpOrDownSide) {
  const { conditionId } = market;
  const outcomeTokenId = getSideToken(market, side);
  if (!conditionId || !outcomeTokenId) throw new Error(`No token ID found for ${side} side`);
  return { marketId: conditionId, conditionId, outcomeTokenId, outcomeIndex: getOutcomeIndex(side) };
}

/** Spends the stake and no more, at the limit price or below it. What does not fill at once is dropped. */
export function buildUpOrDownBuyOrder({
  market,
  side,
  amount,
  lockedPrice,
  slippagePercent = USUAL_SLIPPAGE,
}: UpOrDownBet): UnifiedOrderRequest {
  const price = lockedPrice ?? getSidePrice(market, side);
  if (!isChance(price)) throw new Error(`Invalid price for ${side}: ${price}`);
  const limit = getUpOrDownBuyLimitPrice(price, slippagePercent, getTick(market));
  // Below one tick there is no price to order at.
  if (limit <= 0) throw new Error(`Invalid limit price for ${side}: ${limit}`);
  const size = Math.max(
    Math.round((amount / price) * 100) / 100,
    Math.ceil((amount / limit) * 100 - NOISE) / 100,
  );
  if (!(size > 0 && Number.isFinite(size))) throw new Error(`Invalid share size: ${size}`);
  return {
    ...describeOutcome(market, side),
    side: OrderSide.BUY,
    size,
    price: limit,
    usdcAmount: amount,
    strategy: 'MARKET',
    orderType: 'FAK',
    includePreview: false,
  };
}

/** Sells at whatever the book pays. Shares are rounded down: the venue refuses one hundredth too many. */
export function buildUpOrDownSellOrder(
  market: UpOrDownMarket,
  side: UpOrDownSide,
  shares: number,
): UnifiedOrderRequest {
  const outcome = describeOutcome(market, side);
  const { minOrderSize = 0 } = market;
  const size = floorTo(shares, ORDER_DUST) / 100;
  if (minOrderSize > 0 && !(size >= minOrderSize)) {
    throw new Error(`Position too small to sell (${size} shares, minimum is ${minOrderSize})`);
  }
  if (!(size > 0)) throw new Error(`Invalid share size: ${size}`);
  return {
    ...outcome,
    side: OrderSide.SELL,
    size,
    price: getTick(market),
    strategy: 'MARKET',
    orderType: 'FAK',
  };
}

/** A round whose quotes are late or thin can still be bet on: the order itself finds out. */
const QUOTE_REASONS = ['STALE_QUOTES', 'UP_ASK_UNAVAILABLE', 'DOWN_ASK_UNAVAILABLE', 'NO_MARKETABLE_DEPTH'];

/** Why a round takes no orders, as a code; null when it does. */
export function getMarketTradeDisabledReason(market: UpOrDownMarket | null | undefined): string | null {
  if (!market) return 'MARKET_UNAVAILABLE';
  const { tradable, tradableReason, lifecycle, isResolved, timeRemaining } = market;
  if (tradable === false) {
    const isOnlyQuotes = lifecycle === 'OPEN' && QUOTE_REASONS.includes(tradableReason ?? '');
    return isOnlyQuotes ? null : tradableReason || 'NOT_TRADABLE';
  }
  // The server's word counts for more than what the round's own clock says.
  if (tradable) return null;
  if (lifecycle && lifecycle !== 'OPEN') return lifecycle;
  return isResolved || (timeRemaining !== undefined && timeRemaining <= 0) ? 'ROUND_ENDED' : null;
}

/** `now` is in seconds, as a round's times are. Without it, the server's last word on the time left decides. */
export function isMarketLive(market: UpOrDownMarket | null | undefined, now?: number): boolean {
  if (!market || market.isResolved) return false;
  const { candleEndTime, timeRemaining = 0 } = market;
  return candleEndTime && now ? candleEndTime > now : timeRemaining > 0;
}

export const hasMarketStarted = ({ candleStartTime }: UpOrDownMarket, now = readServerSeconds()): boolean =>
  candleStartTime !== undefined && candleStartTime <= now;

/** The round that runs now: the catalogue's own, or the next one, once its time has come. */
export function getEffectiveCurrentMarket(
  current: UpOrDownMarket | null,
  upcoming: readonly UpOrDownMarket[],
  live: Readonly<Partial<Record<string, UpOrDownMarket>>>,
  now = readServerSeconds(),
): UpOrDownMarket | null {
  const withLive = (market: UpOrDownMarket) => ({ ...market, ...live[market.slug] });
  const running = current && withLive(current);
  if (isMarketLive(running, now)) return running;
  const next = upcoming[0] && withLive(upcoming[0]);
  return next && !next.isResolved && hasMarketStarted(next, now) ? next : null;
}
