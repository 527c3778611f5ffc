import { isFiniteNumber } from '@/core/records';
import { formatDateAs } from '@/platform/formats';

/** Figures as lists of positions write them. What is missing is "—". */

type MaybeNumber = number | null | undefined;

/** "1d 0h", "3h 5m", "1m"; none once the time has come. */
export function formatCountdown(remainingMs: MaybeNumber): string | undefined {
  if (!isFiniteNumber(remainingMs) || remainingMs <= 0) return undefined;
  const minutes = Math.floor(remainingMs / 60_000);
  const hours = Math.floor(minutes / 60);
  const days = Math.floor(hours / 24);
  if (days > 0) return `${days}d ${hours % 24}h`;
  return hours > 0 ? `${hours}h ${minutes % 60}m` : `${Math.max(1, minutes)}m`;
}

/** "Jan 5", where the device is. */
export const formatShortDate = (timeMs: MaybeNumber): string | undefined =>
  formatDateAs(timeMs ?? Number.NaN, { month: 'short', day: 'numeric' }) || undefined;

/** "3.25x", "12.5x". */
export function formatComboMultiplier(multiplier: MaybeNumber): string | undefined {
  if (!isFiniteNumber(multiplier) || multiplier <= 0) return undefined;
  return `${multiplier.toFixed(multiplier < 10 ? 2 : 1)}x`;
}
