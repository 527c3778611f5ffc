import { formatUsd, MINUS, MISSING } from '@/core/figures';
import { formatDateAs, formatNumber } from '@/platform/formats';

/** Figures and times of the history. */

export const finite = (value: unknown): number | undefined =>
  Number.isFinite(value) ? (value as number) : undefined;

/** "$1,234.50", "−$3.00"; "+$3.00" where gains carry their sign. */
export function historyMoney(value: unknown, signed = false): string {
  const amount = finite(value);
  if (amount === undefined) return MISSING;
  // Less than half a cent was lost or won all the same.
  const sign = amount < 0 ? MINUS : signed && amount > 0 ? '+' : '';
  return sign + formatUsd(Math.abs(amount));
}

/** "1,234.5679". */
export function historyNumber(value: unknown): string {
  const known = finite(value);
  return known === undefined ? MISSING : formatNumber(known, { maximumFractionDigits: 4 });
}

/** "45.5¢". */
export function historyCents(price: unknown): string {
  const known = finite(price);
  return known === undefined ? MISSING : `${historyNumber(known * 100)}¢`;
}

/** "2:05 PM", or "Jan 5, 2026, 2:05 PM". */
export function historyTime(timestamp: number | null | undefined, withDate = false): string {
  if (!timestamp) return 'Time unavailable';
  return formatDateAs(timestamp, {
    hour: 'numeric',
    minute: '2-digit',
    ...(withDate && { month: 'short', day: 'numeric', year: 'numeric' }),
  });
}
