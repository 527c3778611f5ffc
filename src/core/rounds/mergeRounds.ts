import type { UpOrDownMarket, UpOrDownOutcomeQuote, UpOrDownResolution } from './round';

/** How a newer copy of a round takes the place of an older one. */

export const isChance = (price: number | undefined): price is number =>
  price !== undefined && price > 0 && price < 1;

const isLive = ({ lifecycle, isResolved, timeRemaining = 0 }: UpOrDownMarket) =>
  lifecycle ? lifecycle === 'OPEN' : !isResolved && timeRemaining > 0;

/** A book that is empty for a moment tells no price; the last one stays on screen while the round runs. */
export function preserveLiveOutcomePrices(
  previous: UpOrDownMarket | undefined,
  incoming: UpOrDownMarket,
): UpOrDownMarket {
  if (!previous || !isLive(incoming)) return incoming;
  const kept: Pick<UpOrDownMarket, 'upPrice' | 'downPrice'> = {};
  for (const side of ['upPrice', 'downPrice'] as const) {
    if (!isChance(incoming[side]) && isChance(previous[side])) kept[side] = previous[side];
  }
  return Object.keys(kept).length > 0 ? { ...incoming, ...kept } : incoming;
}

/** A round goes through these in this order, and never back. */
const STAGES = ['UPCOMING', 'OPEN', 'LOCKED', 'AWAITING_RESOLUTION', 'RESOLVED', 'CANCELLED'];

/** Below 0 for a round that does not say. */
const getStage = ({ lifecycle = '', isResolved, resolution }: UpOrDownMarket): number =>
  STAGES.indexOf(!lifecycle && (isResolved || resolution) ? 'RESOLVED' : lifecycle);

/**
 * A round as it stands now, from its own record and what the live channel told of it last. That is newer, and what it
 * lacks, such as the tick size, comes from the record; but a record that has the round further along is newer still.
 */
export function joinLiveRound(record: UpOrDownMarket, live: UpOrDownMarket | undefined): UpOrDownMarket {
  if (!live) return record;
  const [recorded, told] = [getStage(record), getStage(live)];
  if (recorded < 0 || told < 0 || recorded === told) return { ...record, ...live };
  if (recorded > told) return record;
  // Whether the round took orders before says nothing of now.
  const { tradable, tradableReason, ...facts } = record;
  return { ...facts, ...live };
}

const LIVE_FIELDS = [
  'upPrice',
  'downPrice',
  'currentPrice',
  'openPrice',
  'targetPrice',
  'priceChange',
  'priceChangeAbsolute',
  'direction',
  'timeRemaining',
  'isResolved',
  'resolvedOutcome',
  'lifecycle',
  'active',
  'hasLiquidity',
  'tradable',
  'tradableReason',
  'tickSize',
  'minOrderSize',
  'feeRateBps',
  'volume24h',
  'liquidity',
] as const satisfies readonly (keyof UpOrDownMarket)[];

const QUOTE_FIELDS = [
  'bestBid',
  'bestAsk',
  'mid',
  'lastTrade',
  'updatedAtMs',
] as const satisfies readonly (keyof UpOrDownOutcomeQuote)[];

const RESOLUTION_FIELDS = [
  'outcome',
  'targetPrice',
  'finalPrice',
  'resolutionSource',
  'sourceObservedAtMs',
  'resolvedAtMs',
  'winningTokenId',
] as const satisfies readonly (keyof UpOrDownResolution)[];

function differs<Record>(one?: Record, other?: Record, names: readonly (keyof Record)[] = []): boolean {
  if (!one || !other) return Boolean(one) !== Boolean(other);
  return names.some((name) => one[name] !== other[name]);
}

/** Whether two copies of one round differ in anything that moves. */
export function hasMarketChanged(a: UpOrDownMarket, b: UpOrDownMarket): boolean {
  return (
    differs(a, b, LIVE_FIELDS) ||
    differs(a.quotes?.up, b.quotes?.up, QUOTE_FIELDS) ||
    differs(a.quotes?.down, b.quotes?.down, QUOTE_FIELDS) ||
    differs(a.resolution, b.resolution, RESOLUTION_FIELDS)
  );
}
