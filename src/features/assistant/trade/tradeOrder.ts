import { floorToCents } from '@/core/cents';
import { getPriceRange, OrderSide } from '@/core/chains/venue/polymarket';
import type { OrderPreview } from '@/core/predictions/trading/orders';
import type { UnifiedOrderRequest } from '@/core/trading/orders/unifiedOrder';
import { sizeLimitBuy } from '@/features/trade/buy/pricing/buyOrder';
import {
  calculateMarketBuySizing,
  getPurchasePriceLimit,
  type MarketBuyPrices,
} from '@/features/trade/buy/pricing/marketBuySizing';
import type { BookAnalysis } from '@/features/trade/order/bookAnalysis';
import type { TradeMode, TradeSide, TradeUnit } from './tradeComposer';

/** From what was answered to the order that is reviewed, and what it costs. */

export interface TradeInputs {
  amount: number;
  unit?: TradeUnit;
  mode?: TradeMode;
  /** Dollars a share. */
  limitPrice?: number;
}

/** An order as it was shown to the person: this one is sent, whatever is typed meanwhile. */
export interface TradeReview {
  order: UnifiedOrderRequest;
  preview: OrderPreview | null;
  inputs: TradeInputs;
  idempotencyKey: string;
}

/** The outcome that is bought, with its live market. */
export interface TradedOutcome extends Pick<BookAnalysis, 'asks'> {
  conditionId: string;
  tokenId: string;
  side: TradeSide;
  tickSize: number;
  /** From the best offer, or else as the answer had it. 0 when nobody knows. */
  price: number;
  /** Of the paying account; unknown while it has not been read. */
  balance?: number;
}

/** Forgives what binary fractions lose of a millionth of a dollar. */
const BALANCE_TOLERANCE = 0.000001;

export const isLimitPrice = (price: number | undefined, tickSize: number): price is number => {
  const { min, max } = getPriceRange(tickSize);
  return price !== undefined && price >= min && price <= max;
};

/** A price between two ticks must not cost more than was asked for. */
function floorToTick(price: number, tickSize: number): number {
  const ticksInDollar = Math.round(1 / tickSize);
  return Math.floor(Number((price * ticksInDollar).toFixed(6))) / ticksInDollar;
}

/** What a share costs on average over the offers that the amount reaches, and the most that is paid for one. */
export function getMarketBuyPrices(
  amount: number,
  unit: TradeUnit,
  { asks, tickSize }: Pick<TradedOutcome, 'asks' | 'tickSize'>,
): MarketBuyPrices {
  let [shares, dollars, worstPrice] = [0, 0, 0];
  for (const { price, size } of asks) {
    const wanted = unit === 'shares' ? amount - shares : (amount - dollars) / price;
    worstPrice = price;
    shares += Math.min(size, wanted);
    dollars += Math.min(size, wanted) * price;
    if (wanted <= size) break;
  }
  return {
    expectedPrice: shares > 0 ? Number((dollars / shares).toFixed(8)) : 0,
    protectedPrice: worstPrice > 0 ? getPurchasePriceLimit(worstPrice, tickSize) : 0,
  };
}

/** Null while an input is missing or no price can be told. */
export function buildTradeOrder(inputs: TradeInputs, outcome: TradedOutcome): UnifiedOrderRequest | null {
  const { amount, unit, mode, limitPrice } = inputs;
  const { conditionId, tokenId, side, tickSize, price, balance } = outcome;
  if (!unit || !mode || !Number.isFinite(amount) || amount <= 0 || price <= 0) return null;
  const named = {
    marketId: conditionId,
    conditionId,
    outcomeTokenId: tokenId,
    side: OrderSide.BUY,
    outcomeIndex: side === 'YES' ? 0 : 1,
    includePreview: true,
  };
  if (mode === 'limit') {
    if (!isLimitPrice(limitPrice, tickSize)) return null;
    const wish = unit === 'shares' ? { shares: toHundredths(amount) } : { amount };
    const { size } = sizeLimitBuy(wish, limitPrice, balance);
    if (size <= 0) return null;
    return { ...named, size, price: floorToTick(limitPrice, tickSize), strategy: 'LIMIT', orderType: 'GTD' };
  }
  const prices = getMarketBuyPrices(amount, unit, outcome);
  const usdcAmount = floorToCents(unit === 'value' ? amount : amount * prices.expectedPrice);
  const { sizeInShares } = calculateMarketBuySizing({ amount: usdcAmount, ...prices });
  if (sizeInShares <= 0) return null;
  return {
    ...named,
    size: unit === 'shares' ? toHundredths(amount) : sizeInShares,
    // The review shows it as the highest price: nothing is allowed on top.
    price: prices.protectedPrice,
    usdcAmount,
    strategy: 'MARKET',
    orderType: 'FAK',
  };
}

const toHundredths = (shares: number) => Math.round(Number((shares * 100).toFixed(6))) / 100;

export const orderCost = ({ usdcAmount, size, price }: UnifiedOrderRequest): number =>
  usdcAmount ?? Number((size * price).toFixed(6));

/** Also while the balance is unknown: the order itself checks it once more. */
export const isAffordable = (cost: number, balance: number | undefined): boolean =>
  balance === undefined || cost - balance <= BALANCE_TOLERANCE;
