import { formatStrictlySignedPercent, MISSING } from '@/core/figures';
import { isFiniteNumber, parseNumeric } from '@/core/records';
import { formatDateAs } from '@/platform/formats';
import type { EventStatus } from './eventStatus';

/**
 * How prediction data is written on cards, rows and books. Input is whatever the backend sends; what is no
 * number shows as a dash.
 */

type NumberInput = number | string | null | undefined;

/** Dollars for one share: three decimals below 1. */
export function formatSharePrice(price: NumberInput): string {
  const value = parseNumeric(price);
  if (value === undefined) return MISSING;
  return value === 0 ? '0' : value.toFixed(value >= 1 ? 2 : 3);
}

/** A fraction as a signed percentage: 0.1234 → "+12.34%". */
export const formatPercent = (fraction: number | null | undefined): string =>
  formatStrictlySignedPercent(isFiniteNumber(fraction) ? fraction * 100 : undefined, 2) ?? MISSING;

/** A number of shares. */
export function formatSize(size: NumberInput): string {
  const value = parseNumeric(size);
  if (value === undefined) return MISSING;
  return value.toFixed(value >= 1000 ? 0 : value >= 1 ? 2 : 3);
}

export function calculateYesNoPrices(price: number, isYes = true): { yesCents: number; noCents: number } {
  const yesCents = (isYes ? price : 1 - price) * 100;
  return { yesCents, noCents: 100 - yesCents };
}

/** From here on a time is in milliseconds; below, in seconds. */
const MILLISECONDS_FROM = 1e12;

/** The time of day, from seconds or milliseconds. */
export function formatTimeOfDay(time: NumberInput): string {
  const value = time == null || time === '' ? Number.NaN : Number(time);
  const milliseconds = value > MILLISECONDS_FROM ? value : value * 1000;
  return formatDateAs(milliseconds, { hour: '2-digit', minute: '2-digit' }) || MISSING;
}

/** "May 5, 03:00 PM". */
export function formatDate(date: string | number | Date | null | undefined): string | undefined {
  const format = { month: 'short', day: 'numeric', hour: '2-digit', minute: '2-digit' } as const;
  return formatDateAs(date || Number.NaN, format) || undefined;
}

/** A list that was sent as text: a JSON array, or pieces between commas. */
export function parseStringList(text: string | null | undefined): string[] {
  if (!text) return [];
  try {
    const list: unknown = JSON.parse(text);
    if (Array.isArray(list)) return list.map(String).filter(Boolean);
  } catch {
    // Not JSON: the pieces stand between commas.
  }
  return text
    .split(',')
    .map((piece) => piece.trim())
    .filter(Boolean);
}

export const parseTokenIds = parseStringList;

interface StatusBadge {
  variant: 'success' | 'neutral' | 'warning' | 'urgent' | 'info';
  label: string;
}

/** The badge of an event's status. `label` is its time label; `t` comes from `@/ui/language`. */
export function formatStatusVariant(
  status: EventStatus | (string & {}),
  label?: string | null,
  t: (key: string, english: string) => string | undefined = (_, english) => english,
): StatusBadge {
  switch (status) {
    case 'resolved':
      return {
        variant: 'success',
        label: t('prediction.discovery.status.resolved', 'Resolved') || 'Resolved',
      };
    case 'closed':
      return { variant: 'neutral', label: t('prediction.discovery.status.closed', 'Closed') || 'Closed' };
    case 'awaiting_resolution':
      return {
        variant: 'warning',
        label: t('prediction.discovery.status.awaitingResolution', 'Pending') || 'Pending',
      };
    case 'closing_soon':
      return {
        variant: 'urgent',
        label: label ?? (t('prediction.filters.closingSoon', 'Closing Soon') || 'Closing Soon'),
      };
    default:
      return { variant: 'info', label: label || t('prediction.filters.open', 'Open') || 'Open' };
  }
}
