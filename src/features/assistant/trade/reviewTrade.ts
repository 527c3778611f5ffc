import { formatUsd } from '@/core/figures';
import { serverNow } from '@/core/serverClock';
import type { UnifiedOrderRequest } from '@/core/trading/orders/unifiedOrder';
import type { UnifiedTrading } from '@/core/trading/orders/useUnifiedTrading';
import { randomUUID } from '@/platform/crypto';
import { t } from '@/ui/language';
import type { AssistantTradeSelection } from './tradeComposer';
import { assistantOrderMinimumMessage, marketPreviewMessage } from './tradeMessages';
import type { TradeReview } from './tradeOrder';
import { buildTradeOrder, getMarketBuyPrices, orderCost, type TradeInputs } from './tradeOrder';
import type { LiveOutcome } from './useTradedOutcome';

/** What has to hold before an order is reviewed, and before it is sent. */

/** A market quote that ends sooner than this is renewed before the order is confirmed. */
export const QUOTE_CONFIRM_REFRESH_LEAD_MS = 5000;

export function getDraftProblem(
  { expiresAt }: Pick<AssistantTradeSelection, 'expiresAt'>,
  now = serverNow(),
): string | null {
  if (expiresAt === undefined || Date.parse(expiresAt) > now) return null;
  return t(
    'assistant.trade.draftExpired',
    'This draft has expired. Ask Nuvra can prepare a fresh one with the latest market data.',
  );
}

/** The order to review, or what the person has to change first. */
export function prepareReview(
  inputs: TradeInputs,
  outcome: LiveOutcome,
): { order: UnifiedOrderRequest } | { order?: undefined; problem: string; isPriceMissing?: boolean } {
  const { amount, unit, mode, limitPrice } = inputs;
  if (!mode) return { problem: t('assistant.trade.chooseMode', 'Choose Market or Limit.') };
  if (!unit) {
    return { problem: t('assistant.trade.chooseUnit', 'Choose whether to size by Value or Shares.') };
  }
  const isLimit = mode === 'limit';
  const price = isLimit ? (limitPrice ?? 0) : getMarketBuyPrices(amount, unit, outcome).expectedPrice;
  const { minimumShares: minimumLimitShares, asks } = outcome;
  const size = { mode, unit, amount, price, minimumLimitShares, bestAsk: asks[0]?.price };
  const tooSmall = assistantOrderMinimumMessage(size);
  const order = buildTradeOrder(inputs, outcome);
  if (order) return tooSmall ? { problem: tooSmall } : { order };
  if (isLimit) {
    return { problem: t('assistant.trade.invalidLimit', 'Enter a valid amount and limit price.') };
  }
  return {
    problem: t('assistant.trade.noPrice', 'Live pricing is unavailable or the amount is invalid.'),
    isPriceMissing: true,
  };
}

interface ReviewRequest {
  order: UnifiedOrderRequest;
  inputs: TradeInputs;
  outcome: LiveOutcome;
}

/** Fails for a market order that can't be executed. A limit order may wait in the book, whatever its preview says. */
export async function previewTrade(
  { order, inputs, outcome }: ReviewRequest,
  previewOrder: UnifiedTrading['previewOrder'],
): Promise<TradeReview> {
  const preview = await previewOrder(order);
  if (order.strategy === 'MARKET' && !preview?.executable) {
    const { minimumShares, minimumCost } = outcome;
    const reason = preview?.disabledReason ?? null;
    throw new Error(marketPreviewMessage({ reason, minimumShares, minimumCost }));
  }
  return { order, preview, inputs, idempotencyKey: randomUUID() };
}

/** A quote without an end stays good: the order has its own highest price. */
export function needsFreshQuote({ order, preview }: TradeReview, now = serverNow()): boolean {
  if (order.strategy !== 'MARKET') return false;
  const end = preview?.expiresAtMs ?? Number.POSITIVE_INFINITY;
  return !preview?.quoteId || end - now <= QUOTE_CONFIRM_REFRESH_LEAD_MS;
}

/** What a number of shares costs changes by cents with every offer. */
const ABOUT_AS_MUCH = 1.01;

/** Some quotes run out quicker than people decide. What they have confirmed holds for an order that costs hardly more, too. */
export const isAsGood = ({ order }: TradeReview, { order: confirmed }: TradeReview): boolean =>
  order.price <= confirmed.price && orderCost(order) <= orderCost(confirmed) * ABOUT_AS_MUCH;

const SMALL_MOVE = 0.02;

/** The market has moved on, as after a goal: what is shown is not to be had any more. */
export function isOvertaken({ order, inputs }: TradeReview, outcome: LiveOutcome): boolean {
  const { amount, unit } = inputs;
  if (order.strategy !== 'MARKET' || !unit || outcome.asks.length === 0) return false;
  const { protectedPrice } = getMarketBuyPrices(amount, unit, outcome);
  return Math.abs(protectedPrice - order.price) > SMALL_MOVE;
}

/** Each rounded its own way, so that the two never read the same. */
export function getShortfallMessage(cost: number, available: number): string {
  const cents = (dollars: number) => Number((dollars * 100).toFixed(4));
  return t('assistant.trade.shortBalance', 'You need {{cost}}, but {{available}} is available.', {
    cost: formatUsd(Math.ceil(cents(cost)) / 100),
    available: formatUsd(Math.floor(cents(available)) / 100),
  });
}
