import * as v from 'valibot';
import { isRecord, type UnknownRecord } from '@/core/records';
import {
  anyRecord,
  FilledText,
  KnownFigure,
  maybe,
  orNull,
  plainObject,
  validItems,
  validValues,
} from '@/core/schemas';

/**
 * Up-or-down rounds: short bets on whether a coin's price ends at or above where it began. Servers leave fields out,
 * so a reader keeps those that fit and drops the rest: every field but the slug may be missing.
 */

type Fitting<Entries extends v.ObjectEntries> = {
  [Name in keyof Entries]?: v.InferOutput<Entries[Name]>;
};

/** A missing field is absent, not undefined: laid over another copy of the round, it must not take a value away. */
function pickFitting<const Entries extends v.ObjectEntries>(entries: Entries, record: UnknownRecord) {
  const read: UnknownRecord = {};
  for (const [name, schema] of Object.entries(entries)) {
    const value = record[name] === undefined ? undefined : v.safeParse(schema, record[name]);
    if (value?.success) read[name] = value.output;
  }
  return read as Fitting<Entries>;
}

const fitting = <const Entries extends v.ObjectEntries>(entries: Entries) =>
  v.pipe(
    anyRecord(),
    v.transform((record) => pickFitting(entries, record)),
  );

export type UpOrDownSide = 'UP' | 'DOWN';

/** "SPLIT" pays half a dollar for each share of both sides. */
export type UpOrDownOutcome = UpOrDownSide | 'SPLIT';
const Outcome = v.picklist(['UP', 'DOWN', 'SPLIT'] satisfies UpOrDownOutcome[]);

const OutcomeQuote = fitting({
  bestBid: KnownFigure,
  /** What a share costs now. */
  bestAsk: KnownFigure,
  mid: KnownFigure,
  lastTrade: KnownFigure,
  updatedAtMs: KnownFigure,
});
export type UpOrDownOutcomeQuote = v.InferOutput<typeof OutcomeQuote>;

const Quotes = v.pipe(
  anyRecord(),
  v.transform(({ up, down }) => ({
    up: v.parse(OutcomeQuote, isRecord(up) ? up : {}),
    down: v.parse(OutcomeQuote, isRecord(down) ? down : {}),
  })),
);

export const UpOrDownResolution = fitting({
  outcome: Outcome,
  targetPrice: KnownFigure,
  finalPrice: KnownFigure,
  resolutionSource: v.string(),
  sourceObservedAtMs: KnownFigure,
  resolvedAtMs: KnownFigure,
  winningTokenId: v.string(),
  resolverFeed: v.string(),
  /** Seconds over which a time-weighted price is averaged: 30 or 60. */
  resolverWindowSeconds: KnownFigure,
});
export type UpOrDownResolution = v.InferOutput<typeof UpOrDownResolution>;

/** Prices of outcomes are chances from 0 to 1, prices of coins dollars. */
const fields = {
  conditionId: v.string(),
  tokenIds: v.object({ up: FilledText, down: FilledText }),
  question: v.string(),
  description: v.string(),
  marketType: v.string(),
  /** The ticker, in upper case. */
  asset: v.string(),
  assetFullName: v.string(),
  /** The timeframe: "5m", "15m", "1h", "4h" or "daily". */
  candleInterval: v.string(),
  /** Seconds since the epoch; the round runs until just before its end. */
  candleStartTime: KnownFigure,
  candleEndTime: KnownFigure,
  endDate: v.string(),
  timeRemaining: KnownFigure,
  /** "UPCOMING", "OPEN", "LOCKED", "AWAITING_RESOLUTION", "RESOLVED" or "CANCELLED". */
  lifecycle: v.string(),
  active: v.boolean(),
  isResolved: v.boolean(),
  resolvedOutcome: Outcome,
  resolution: UpOrDownResolution,
  settlementOutcome: Outcome,
  /** The address of the price that decides the round. */
  resolutionSource: v.string(),
  resolverWindowSeconds: KnownFigure,
  upPrice: KnownFigure,
  downPrice: KnownFigure,
  quotes: Quotes,
  openPrice: KnownFigure,
  /** The price to beat. */
  targetPrice: KnownFigure,
  currentPrice: KnownFigure,
  priceChangeAbsolute: KnownFigure,
  /** Percent. */
  priceChange: KnownFigure,
  direction: v.picklist(['UP', 'DOWN', 'FLAT']),
  hasLiquidity: v.boolean(),
  tradable: v.boolean(),
  tradableReason: v.string(),
  tickSize: KnownFigure,
  /** Shares. */
  minOrderSize: KnownFigure,
  feeRateBps: KnownFigure,
  volume24h: KnownFigure,
  liquidity: KnownFigure,
  icon: v.string(),
  image: v.string(),
  binancePair: v.string(),
  seriesSlug: v.string(),
};

export interface UpOrDownMarket extends Fitting<typeof fields> {
  slug: string;
}

const Market = v.pipe(
  v.looseObject({ slug: FilledText }),
  v.transform((record): UpOrDownMarket => ({ slug: record.slug, ...pickFitting(fields, record) })),
);

export function readUpOrDownMarket(value: unknown): UpOrDownMarket | undefined {
  const read = v.safeParse(Market, value);
  return read.success ? read.output : undefined;
}

/** The rounds of a list that can be read; none when it is no list. */
export const readUpOrDownMarkets = (list: unknown): UpOrDownMarket[] =>
  Array.isArray(list) ? v.parse(validItems(Market), list) : [];

const LENGTHS: Readonly<Record<string, number>> = {
  '5m': 300,
  '15m': 900,
  '1h': 3600,
  '4h': 14_400,
  daily: 86_400,
};

/** The round with what its place in a catalogue says of it: its timeframe, and so when it began. */
export function placeInSeries(round: UpOrDownMarket, timeframe: string): UpOrDownMarket {
  const { candleStartTime, candleEndTime } = round;
  const length = LENGTHS[timeframe];
  const startTime =
    candleStartTime ?? (candleEndTime && length !== undefined ? candleEndTime - length : undefined);
  return {
    ...round,
    candleInterval: round.candleInterval ?? timeframe,
    ...(startTime !== undefined && { candleStartTime: startTime }),
  };
}

const Timeframe = v.object({
  seriesSlug: v.fallback(v.string(), ''),
  current: orNull(Market),
  upcoming: v.fallback(validItems(Market), []),
  past: v.fallback(validItems(Market), []),
});
/** The rounds of one asset and timeframe, which follow each other back to back. */
export type UpOrDownTimeframe = v.InferOutput<typeof Timeframe>;

function withPlaces(timeframes: Record<string, UpOrDownTimeframe>): Record<string, UpOrDownTimeframe> {
  const placed = Object.entries(timeframes).map(([timeframe, { current, upcoming, past, ...series }]) => {
    const place = (round: UpOrDownMarket) => placeInSeries(round, timeframe);
    return [
      timeframe,
      { ...series, current: current && place(current), upcoming: upcoming.map(place), past: past.map(place) },
    ] as const;
  });
  return Object.fromEntries(placed);
}

const AssetGroup = v.object({
  /** The ticker, in upper case. */
  asset: FilledText,
  assetName: v.fallback(v.string(), ''),
  icon: maybe(v.string()),
  binancePair: maybe(v.string()),
  timeframes: v.pipe(validValues(Timeframe), v.transform(withPlaces)),
});
export type UpOrDownAssetGroup = v.InferOutput<typeof AssetGroup>;

export const UpOrDownCatalog = plainObject({
  data: validItems(AssetGroup),
  timestamp: v.optional(v.unknown()),
  /** The server's clock, where it tells it. */
  serverTimeMs: maybe(KnownFigure),
});
export type UpOrDownCatalog = v.InferOutput<typeof UpOrDownCatalog>;

/** Throws when the answer is no catalogue at all. */
export const readUpOrDownCatalog = (answer: unknown): UpOrDownCatalog => v.parse(UpOrDownCatalog, answer);
