import type { Hip4Event, Hip4OutcomeMarket } from '@/core/hyperliquid/catalog/hip4Event';
import { getHip4OutcomeCoin, type Hip4Side } from '@/core/hyperliquid/outcomes/codec';
import { numberOrZero } from '@/core/markets/numbers';
import { isRecord } from '@/core/records';
import { serverNow } from '@/core/serverClock';
import { t } from '@/ui/language';

/** Whether one side of an outcome can be traded right now. With a reason, nothing can. */
export interface Hip4Tradability {
  canOpen: boolean;
  canBuy: boolean;
  canSell: boolean;
  canPlaceMarket: boolean;
  canPlaceLimit: boolean;
  reason?: Hip4TradabilityReason;
  message: string;
}

type Price = string | number | null | undefined;

interface Hip4SpotContext {
  coin?: string;
  markPx?: Price;
  midPx?: Price;
}

/** As the backend and the exchange spell it: two lists, or a pair of bids and asks. */
export interface Hip4Book {
  bids?: readonly unknown[];
  asks?: readonly unknown[];
  levels?: readonly (readonly unknown[])[];
}

export interface Hip4TradabilityInputs {
  event?: Pick<Hip4Event, 'settledOutcomeIds' | 'endDate'> | null;
  outcome?: Pick<Hip4OutcomeMarket, 'outcomeId'> | null;
  side: Hip4Side;
  action: 'buy' | 'sell';
  orderType: 'market' | 'limit';
  spotContext?: Hip4SpotContext | null;
  orderBook?: Hip4Book | null;
  availableShares?: number;
  haltedByExchange?: boolean;
  nowMs?: number;
}

const MESSAGES = {
  missing_event: () => t('hip4.tradability.missingEvent', 'Market unavailable'),
  missing_outcome: () => t('hip4.tradability.missingOutcome', 'Outcome unavailable'),
  settled: () => t('hip4.tradability.settled', 'Market settled'),
  expired: () => t('hip4.tradability.expired', 'Market closed'),
  halted_by_exchange: () => t('hip4.tradability.halted', 'Trading halted'),
  missing_spot_context: () => t('hip4.tradability.missingContext', 'Trading unavailable'),
  quote_unavailable: () => t('hip4.tradability.noPrice', 'Price unavailable'),
  no_book: () => t('hip4.tradability.noBook', 'Order book unavailable'),
  no_ask: () => t('hip4.tradability.noAsks', 'No asks available'),
  no_bid: () => t('hip4.tradability.noBids', 'No bids available'),
  no_balance: () => t('hip4.tradability.noShares', 'No shares available'),
};

type Hip4TradabilityReason = keyof typeof MESSAGES;

export function deriveHip4Tradability(inputs: Hip4TradabilityInputs): Hip4Tradability {
  const reason = findObstacle(inputs);
  const canOpen = reason === undefined;
  return {
    canOpen,
    canBuy: canOpen,
    canSell: canOpen && (inputs.availableShares ?? 0) > 0,
    // Without an obstacle, a market order has somebody to trade with.
    canPlaceMarket: canOpen,
    canPlaceLimit: canOpen,
    ...(reason && { reason }),
    message: reason ? MESSAGES[reason]() : t('hip4.tradability.ready', 'Ready'),
  };
}

/** The first that applies is told, so the order matters. */
function findObstacle(inputs: Hip4TradabilityInputs): Hip4TradabilityReason | undefined {
  const { event, outcome, side, action, orderType, spotContext, orderBook } = inputs;
  const { availableShares = 0, nowMs = serverNow() } = inputs;
  if (!event) return 'missing_event';
  if (!outcome) return 'missing_outcome';
  if (event.settledOutcomeIds.includes(outcome.outcomeId)) return 'settled';
  if (event.endDate && nowMs >= Date.parse(event.endDate)) return 'expired';
  if (inputs.haltedByExchange) return 'halted_by_exchange';

  const coin = getHip4OutcomeCoin(outcome.outcomeId, side);
  if (spotContext?.coin?.toUpperCase() !== coin) return 'missing_spot_context';
  const price = numberOrZero(spotContext.markPx ?? spotContext.midPx);
  if (price <= 0 || price >= 1) return 'quote_unavailable';

  const hasBids = isTradable(orderBook?.bids ?? orderBook?.levels?.[0]);
  const hasAsks = isTradable(orderBook?.asks ?? orderBook?.levels?.[1]);
  if (!hasBids && !hasAsks) return 'no_book';
  if (orderType === 'market' && action === 'buy' && !hasAsks) return 'no_ask';
  if (orderType === 'market' && action === 'sell' && !hasBids) return 'no_bid';
  return action === 'sell' && !(availableShares > 0) ? 'no_balance' : undefined;
}

const isTradable = (levels: readonly unknown[] = []): boolean =>
  levels.some(
    (level) =>
      isRecord(level) &&
      numberOrZero(level.px ?? level.price) > 0 &&
      numberOrZero(level.sz ?? level.size) > 0,
  );

/** Whether an error says that the market has stopped trading. */
export function isHip4HaltError(value: unknown): boolean {
  const text = value instanceof Error ? value.message : String(value ?? '');
  return /\b(halted|not trading|market closed|settled)\b/i.test(text);
}
