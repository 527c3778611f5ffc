import { formatDate as writeDate } from '@/platform/formats';
import type { EventStatus } from './eventStatus';
import { clamp, parseNumeric } from './numbers';

/**
 * How prediction data is written on cards, rows and books. Input is whatever the backend sends; what is no
 * number shows as a dash.
 */
const UNKNOWN = '—';

type NumberInput = number | string | null | undefined;

/** "$1.2M", "$2.5K", "$950". */
export function formatCompactCurrency(amount: NumberInput): string {
  const value = parseNumeric(amount);
  if (value === undefined) return UNKNOWN;
  if (value >= 1e6) return `$${(value / 1e6).toFixed(1)}M`;
  if (value >= 1e3) return `$${(value / 1e3).toFixed(1)}K`;
  return `$${value.toFixed(0)}`;
}

/** Dollars for one share: three decimals below 1. */
export function formatPrice(price: NumberInput): string {
  const value = parseNumeric(price);
  if (value === undefined) return UNKNOWN;
  return value === 0 ? '0' : value.toFixed(value >= 1 ? 2 : 3);
}

/** A fraction as a signed percentage: 0.1234 → "+12.34%". */
export function formatPercent(fraction: number | null | undefined): string {
  if (typeof fraction !== 'number' || Number.isNaN(fraction)) return UNKNOWN;
  const percent = fraction * 100;
  return `${percent >= 0 ? '+' : ''}${percent.toFixed(2)}%`;
}

/** A number of shares. */
export function formatSize(size: NumberInput): string {
  const value = parseNumeric(size);
  if (value === undefined) return UNKNOWN;
  return value.toFixed(value >= 1000 ? 0 : value >= 1 ? 2 : 3);
}

interface PriceCentsOptions {
  minCents?: number;
  maxCents?: number;
  includeCentSymbol?: boolean;
  /** One decimal below 1¢ and above 99¢, where it matters. */
  showDecimal?: boolean;
}

/** A price of 0 to 1 in cents: "55¢", "0.4¢", "99.5¢". */
export function formatPriceCents(price: number | null | undefined, options: PriceCentsOptions = {}): string {
  const { minCents = 0, maxCents = 100, includeCentSymbol = true, showDecimal = true } = options;
  const symbol = includeCentSymbol ? '¢' : '';
  if (typeof price !== 'number' || Number.isNaN(price)) return UNKNOWN + symbol;
  const cents = clamp(price * 100, minCents, maxCents);
  const isNearEdge = showDecimal && (cents < 1 || cents > 99);
  return (isNearEdge ? cents.toFixed(1).replace(/\.0$/, '') : Math.round(cents)) + symbol;
}

export function calculateYesNoPrices(price: number, isYes = true): { yesCents: number; noCents: number } {
  const yesCents = (isYes ? price : 1 - price) * 100;
  return { yesCents, noCents: 100 - yesCents };
}

/** From here on a time is in milliseconds; below, in seconds. */
const MILLISECONDS_FROM = 1e12;

/** The time of day, from seconds or milliseconds. */
export function formatTimestamp(time: NumberInput): string {
  const value = time == null || time === '' ? Number.NaN : Number(time);
  const milliseconds = value > MILLISECONDS_FROM ? value : value * 1000;
  return writeDate(milliseconds, { hour: '2-digit', minute: '2-digit' }) || UNKNOWN;
}

/** "May 5, 03:00 PM". */
export function formatDate(date: string | number | Date | null | undefined): string | undefined {
  const format = { month: 'short', day: 'numeric', hour: '2-digit', minute: '2-digit' } as const;
  return writeDate(date || Number.NaN, format) || undefined;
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
