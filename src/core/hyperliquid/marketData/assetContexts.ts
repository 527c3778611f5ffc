import { parseNumeric, type UnknownRecord } from '@/core/records';

const PERP_FIELDS = [
  'markPx',
  'midPx',
  'oraclePx',
  'funding',
  'openInterest',
  'prevDayPx',
  'dayNtlVlm',
  'premium',
] as const;
const SPOT_FIELDS = [
  'markPx',
  'midPx',
  'prevDayPx',
  'dayNtlVlm',
  'circulatingSupply',
  'totalSupply',
  'dayBaseVlm',
] as const;

/** The live figures of a perps market. */
export type RealtimeAssetContext = Partial<Record<(typeof PERP_FIELDS)[number], number>>;
/** The live figures of a spot market or an outcome's side. */
export type SpotAssetContext = Partial<Record<(typeof SPOT_FIELDS)[number], number>>;

export function toRealtimeAssetContext(context: UnknownRecord): RealtimeAssetContext {
  return Object.fromEntries(PERP_FIELDS.map((field) => [field, parseNumeric(context[field])]));
}

/** The exchange sends 0 for a figure that it does not have; only a mid price of "0" is meant. */
export function toSpotAssetContext(context: UnknownRecord): SpotAssetContext {
  return {
    ...Object.fromEntries(SPOT_FIELDS.map((field) => [field, parseNumeric(context[field]) || undefined])),
    midPx: context.midPx ? parseNumeric(context.midPx) : undefined,
  };
}
