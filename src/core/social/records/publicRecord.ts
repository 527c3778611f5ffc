import * as v from 'valibot';
import { AnyText, FilledText, Flag, KnownFigure, maybe, orNull } from '@/core/schemas';

export type PublicRecordTimeframe = '1D' | '7D' | '30D' | 'ALL';

/** "hitRate" as "Hit rate". */
const spellOut = (key: string) =>
  key.charAt(0).toUpperCase() + key.slice(1).replace(/[A-Z]/g, (letter) => ` ${letter.toLowerCase()}`);

const metricOf = (key: string, unit: string) =>
  v.fallback(
    v.object({
      key: v.fallback(v.literal(key), key),
      label: v.fallback(FilledText, spellOut(key)),
      /** "usd", "percent" (0 to 100), "datetime" (an ISO time) or any other word for a plain value. */
      unit: v.fallback(v.string(), unit),
      value: orNull(v.union([KnownFigure, v.string()])),
      /** "available", "building", or any other word where there is none. */
      availability: AnyText,
      /** The calls that a rate is based on. */
      sample: maybe(v.object({ observed: KnownFigure })),
    }),
    { key, label: spellOut(key), unit, value: null, availability: '' },
  );
export type PublicRecordMetric = v.InferOutput<ReturnType<typeof metricOf>>;

/** What one wallet has done on Polymarket, for everybody to see. */
export const PolymarketPublicRecord = v.object({
  identity: v.fallback(v.object({ label: AnyText }), { label: '' }),
  metrics: v.object({
    resolvedCalls: metricOf('resolvedCalls', 'count'),
    hitRate: metricOf('hitRate', 'percent'),
    calibration: metricOf('calibration', 'percent'),
    publicNetPnl: metricOf('publicNetPnl', 'usd'),
    publicVolume: metricOf('publicVolume', 'usd'),
    bestCategory: metricOf('bestCategory', 'text'),
    largestResolvedWin: metricOf('largestResolvedWin', 'usd'),
    lastActive: metricOf('lastActive', 'datetime'),
  }),
  freshness: v.fallback(v.object({ observedAt: AnyText, partial: Flag, stale: Flag }), {
    observedAt: '',
    partial: false,
    stale: false,
  }),
});
export type PolymarketPublicRecord = v.InferOutput<typeof PolymarketPublicRecord>;

const TIMEFRAMES: readonly PublicRecordTimeframe[] = ['1D', '7D', '30D', 'ALL'];

export const readRecordTimeframe = (timeframe: string): PublicRecordTimeframe =>
  TIMEFRAMES.find((own) => own === timeframe) ?? 'ALL';
