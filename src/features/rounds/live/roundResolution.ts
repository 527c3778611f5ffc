import * as v from 'valibot';
import { getPriceSourceFromResolution } from '@/core/rounds/assetMetadata';
import { FilledText } from '@/core/schemas';

/** The server's verdict on a round. It counts only when its own prices give the outcome that it states. */

const FiniteNumber = v.pipe(v.number(), v.finite());

const Message = v.looseObject({
  type: v.literal('MARKET_RESOLVED'),
  lifecycle: v.literal('RESOLVED'),
  outcome: v.picklist(['UP', 'DOWN', 'SPLIT']),
  slug: FilledText,
  asset: FilledText,
  timeframe: v.picklist(['5m', '15m', '1h', '4h', 'daily']),
  resolutionSource: v.pipe(v.string(), v.regex(/\S/)),
  /** Milliseconds, as all times here. */
  timestamp: FiniteNumber,
  sequence: FiniteNumber,
  /** The price to beat. */
  targetPrice: FiniteNumber,
  finalPrice: FiniteNumber,
  sourceObservedAtMs: FiniteNumber,
  resolvedAtMs: FiniteNumber,
  resolverFeed: v.optional(v.unknown()),
  resolverWindowSeconds: v.optional(v.unknown()),
  targetFullAccuracyValue: v.optional(v.unknown()),
  finalFullAccuracyValue: v.optional(v.unknown()),
});

export type MarketResolvedMessage = v.InferOutput<typeof Message>;

const TIME_WEIGHTED_FEEDS = ['CHAINLINK_TWAP_30S', 'CHAINLINK_TWAP_60S'];

/** The very message, or null when it is incomplete or contradicts itself. */
export function parseMarketResolvedMessage(message: unknown): MarketResolvedMessage | null {
  if (!v.is(Message, message)) return null;
  const { outcome, sourceObservedAtMs, resolvedAtMs } = message;
  return sourceObservedAtMs <= resolvedAtMs && outcome === getExpectedOutcome(message) ? message : null;
}

function getExpectedOutcome(message: MarketResolvedMessage): MarketResolvedMessage['outcome'] | undefined {
  const { resolutionSource, resolverFeed, timeframe, targetPrice, finalPrice } = message;
  const isTimeWeighted =
    resolutionSource.toLowerCase().includes('twap') || TIME_WEIGHTED_FEEDS.includes(String(resolverFeed));
  if (isTimeWeighted) return getTimeWeightedOutcome(message);
  const isTie = finalPrice === targetPrice;
  // The one series whose rules split a tie.
  if (isTie && timeframe === 'daily' && getPriceSourceFromResolution(resolutionSource) === 'binance')
    return 'SPLIT';
  return finalPrice >= targetPrice ? 'UP' : 'DOWN';
}

/** Averaged prices differ in digits that a number can't hold. */
function getTimeWeightedOutcome(message: MarketResolvedMessage): 'UP' | 'DOWN' | undefined {
  if (message.resolverWindowSeconds !== 30 && message.resolverWindowSeconds !== 60) return undefined;
  const target = parsePositiveInteger(message.targetFullAccuracyValue);
  const final = parsePositiveInteger(message.finalFullAccuracyValue);
  if (target === null || final === null) return undefined;
  return final >= target ? 'UP' : 'DOWN';
}

export function parsePositiveInteger(text: unknown): bigint | null {
  if (typeof text !== 'string' || !/^\d+$/.test(text)) return null;
  const value = BigInt(text);
  return value > 0n ? value : null;
}

/** Whether a price comes from where the round's verdict will. */
export function isResolverAlignedPriceUpdate(
  priceSource: string | undefined,
  resolutionSource: string | undefined,
): boolean {
  const source = getPriceSourceFromResolution(resolutionSource);
  return source !== undefined && source === priceSource;
}
