import {
  formatUsd as formatDollars,
  formatSignedUsd as formatSignedDollars,
  MINUS,
  MISSING,
} from '@/core/markets/texts/priceTexts';
import { isFiniteNumber } from '@/core/records';
import { formatDate, formatNumber } from '@/platform/formats';

/** Figures as lists of positions write them. What is missing is "—". */

type Figure = number | null | undefined;

/** "+$1,234.50", "−$3.20"; without `signed` a gain has no sign. What is missing counts as nothing. */
export function formatSignedUsd(amount: Figure, { signed = true }: { signed?: boolean } = {}): string {
  const known = isFiniteNumber(amount) ? amount : 0;
  return signed ? formatSignedDollars(known, 2) : formatDollars(known);
}

/** "$12.00", "−$3.20". */
export const formatUsd = (amount: Figure): string => formatDollars(amount);

/** "+12.3%". What rounds to zero has no sign. */
export function formatSignedPercent(value: Figure, decimals = 1): string | undefined {
  if (!isFiniteNumber(value)) return undefined;
  const size = Math.abs(value).toFixed(decimals);
  const sign = Number(size) === 0 ? '' : value > 0 ? '+' : MINUS;
  return `${sign}${size}%`;
}

/** "46¢". */
export function formatPriceCentsWhole(price: Figure): string {
  return isFiniteNumber(price) ? `${Math.round(price * 100)}¢` : MISSING;
}

/** "1,234.57". */
export function formatShareCount(shares: Figure): string {
  return isFiniteNumber(shares) ? formatNumber(shares, { maximumFractionDigits: 2 }) : MISSING;
}

/** "1d 0h", "3h 5m", "1m"; none once the time has come. */
export function formatCountdown(remainingMs: Figure): string | undefined {
  if (!isFiniteNumber(remainingMs) || remainingMs <= 0) return undefined;
  const minutes = Math.floor(remainingMs / 60_000);
  const hours = Math.floor(minutes / 60);
  const days = Math.floor(hours / 24);
  if (days > 0) return `${days}d ${hours % 24}h`;
  return hours > 0 ? `${hours}h ${minutes % 60}m` : `${Math.max(1, minutes)}m`;
}

/** "Jan 5", where the device is. */
export const formatShortDate = (timeMs: Figure): string | undefined =>
  formatDate(timeMs ?? Number.NaN, { month: 'short', day: 'numeric' }) || undefined;

/** "3.25x", "12.5x". */
export function formatComboMultiplier(multiplier: Figure): string | undefined {
  if (!isFiniteNumber(multiplier) || multiplier <= 0) return undefined;
  return `${multiplier.toFixed(multiplier < 10 ? 2 : 1)}x`;
}
