import { normalizeNumber } from '../perps/values';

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

type Unread<Context> = { [Field in keyof Context]?: unknown };

export function toRealtimeAssetContext(context: Unread<RealtimeAssetContext>): RealtimeAssetContext {
  const read = (value: unknown) =>
    typeof value === 'number' || typeof value === 'string' ? normalizeNumber(value) : undefined;
  return Object.fromEntries(PERP_FIELDS.map((field) => [field, read(context[field])]));
}

/** The exchange sends 0 for a figure that it does not have; only a mid price of "0" is meant. */
export function toSpotAssetContext(context: Unread<SpotAssetContext>): SpotAssetContext {
  return {
    ...Object.fromEntries(SPOT_FIELDS.map((field) => [field, normalizeNumber(context[field]) || undefined])),
    midPx: context.midPx ? normalizeNumber(context.midPx) : undefined,
  };
}
