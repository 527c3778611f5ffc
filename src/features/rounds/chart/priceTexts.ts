import { formatTenthCents } from '@/core/figures';
import { formatNumber } from '@/platform/formats';

const MISSING = '--';

/** "$64,250". A worklet, which has no number formats of the language. */
export function formatWholeDollarWorklet(value: number): string {
  'worklet';
  if (!Number.isFinite(value)) return MISSING;
  const whole = Math.round(value);
  const digits = Math.abs(whole).toFixed(0);
  return `${whole < 0 ? '-$' : '$'}${digits.replace(/\B(?=(\d{3})+$)/g, ',')}`;
}

/** For labels that the UI thread draws: chances in cents, and prices with the decimals that their size makes sense of. */
export function formatLiveValueWorklet(value: number): string {
  'worklet';
  if (!Number.isFinite(value)) return MISSING;
  const size = Math.abs(value);
  if (size <= 1) return `${(Math.round(value * 1000) / 10).toFixed(1)}¢`;
  if (size >= 10_000) return formatWholeDollarWorklet(value);
  return `$${value.toFixed(value >= 100 ? 2 : value >= 1 ? 3 : 6)}`;
}

/** The same for everywhere else, with separators. */
export function formatLiveValue(value: number): string {
  if (!Number.isFinite(value)) return MISSING;
  if (Math.abs(value) <= 1) return formatTenthCents(value);
  return `$${formatNumber(value, {
    minimumFractionDigits: value >= 10_000 ? 0 : 2,
    maximumFractionDigits: value >= 100 ? 2 : value >= 1 ? 3 : 6,
  })}`;
}

/** The least price of a size, and its decimals. */
const DECIMALS = [
  [100, 2],
  [10, 3],
  [1, 4],
  [0.1, 5],
] as const;

/** "15.250": a price whose width does not change while it moves. */
export function formatPrice(price: number | null | undefined): string {
  if (typeof price !== 'number' || !Number.isFinite(price)) return MISSING;
  const [, decimals = 6] = DECIMALS.find(([least]) => price >= least) ?? [];
  return formatNumber(price, { minimumFractionDigits: decimals, maximumFractionDigits: decimals });
}
