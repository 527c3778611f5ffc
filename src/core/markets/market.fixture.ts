/*
 * Builds complete market and event records for the tests, so that a test names just the fields it
 * is about. Both builders lay the given fields over their defaults last, and `anEvent` holds one
 * default market from `aMarket`. Objects are made anew on each call, so tests share no state
 * through them.
 */
import type { UnifiedEvent, UnifiedMarket } from '@/core/predictions/unifiedRecords';

/**
 * `outcomes` is redefined as name and price pairs; `aMarket` expands them into full outcome
 * records.
 */
interface MarketFixture extends Partial<Omit<UnifiedMarket, 'outcomes'>> {
  /** Names with their prices, in the market's own order. Tokens are "a" and "b", unless `tokenIds` says else. */
  outcomes?: readonly (readonly [name: string, price: unknown])[];
  /**
   * Matched to outcomes by position. An outcome beyond the end of the list gets an empty token id,
   * which is how a test makes a market without tokens.
   */
  tokenIds?: readonly string[];
  /**
   * Ends up inside `chain`; passing a whole `chain` replaces that object, and this id with it.
   */
  conditionId?: string;
}

/** An open yes/no market; the price of an outcome may be whatever a backend could send. */
export function aMarket({
  outcomes = [
    ['Yes', 0.62],
    ['No', 0.38],
  ],
  tokenIds = ['a', 'b', 'c', 'd'],
  conditionId = '0xc1',
  ...fields
}: MarketFixture = {}): UnifiedMarket {
  return {
    id: 'polymarket:m1',
    platform: 'polymarket',
    platformIds: { platform: 'polymarket', platformId: 'm1', refs: {} },
    eventId: 'polymarket:e1',
    slug: 'm1',
    question: 'Will it rain?',
    description: null,
    imageUrl: null,
    outcomes: outcomes.map(([name, price], index) => ({
      index,
      name,
      price: price as number,
      tokenId: tokenIds[index] ?? '',
      status: null,
    })),
    status: 'open',
    tradingActive: true,
    isNegRisk: false,
    isYieldBearing: false,
    bestBid: null,
    bestAsk: null,
    lastPrice: null,
    spread: null,
    liquidity: 0,
    volume: 0,
    volume24h: 0,
    chain: { chainId: 137, chainName: 'Polygon', currency: 'USDC', conditionId },
    decimalPrecision: 2,
    feeRateBps: 0,
    sportsData: null,
    createdAt: '2026-01-01T00:00:00Z',
    endDate: null,
    resolvedAt: null,
    ...fields,
  };
}

/**
 * `marketCount` isn't derived from `markets`: it stays 1 unless given. An explicit null or
 * undefined also replaces a default, which lets tests send an event without markets.
 */
export function anEvent(fields: Partial<UnifiedEvent> = {}): UnifiedEvent {
  return {
    id: 'polymarket:e1',
    slug: 'e1',
    platform: 'polymarket',
    platformIds: { platform: 'polymarket', platformId: 'e1', refs: {} },
    parentEventId: null,
    title: 'Rain',
    description: null,
    imageUrl: null,
    category: null,
    tags: [],
    variant: 'default',
    variantData: null,
    status: 'active',
    startDate: null,
    endDate: null,
    liquidity: 0,
    volume: 0,
    volume24h: 0,
    markets: [aMarket()],
    marketCount: 1,
    ...fields,
  };
}
