import type { PublicRecordMetric } from '@/core/social/records/publicRecord';
import { formatNumber } from '@/platform/formats';
import { t } from '@/ui/language';

const MINUS = '\u2212';

/** One decimal, a half going up. */
const tenths = (amount: number) => (Math.round(amount * 10) / 10).toFixed(1);

const MINUTE_MS = 60_000;

/** A figure of a public record as it is read. `observedAt` is when the record was seen: ages count from there. */
export function formatMetricValue(
  { key, unit, value }: Pick<PublicRecordMetric, 'key' | 'unit' | 'value'>,
  observedAt: string,
): string {
  if (value === null) return t('trader.record.unavailable', 'Unavailable');
  if (unit === 'usd' && typeof value === 'number') return formatUsd(value, key !== 'publicVolume');
  if (unit === 'percent' && typeof value === 'number') {
    return `${value < 0 ? '-' : ''}${tenths(Math.abs(value))}%`;
  }
  if (unit === 'datetime' && typeof value === 'string') return formatAge(value, observedAt);
  return String(value);
}

/** "+$1.3M", "−$2.5K", "$0". */
function formatUsd(value: number, isSigned: boolean): string {
  const sign = !isSigned || value === 0 ? '' : value > 0 ? '+' : MINUS;
  const size = Math.abs(value);
  if (size >= 1e6) return `${sign}$${tenths(size / 1e6)}M`;
  if (size >= 1e3) return `${sign}$${tenths(size / 1e3)}K`;
  return `${sign}$${formatNumber(size, { maximumFractionDigits: 0 })}`;
}

function formatAge(time: string, observedAt: string): string {
  const age = Date.parse(observedAt) - Date.parse(time);
  if (Number.isNaN(age)) return t('trader.record.unavailable', 'Unavailable');
  const minutes = Math.max(1, Math.floor(age / MINUTE_MS));
  const hours = Math.floor(minutes / 60);
  const days = Math.floor(hours / 24);
  if (days > 0) return t('trader.time.daysAgo', '{{days}}d ago', { days });
  if (hours > 0) return t('trader.time.hoursAgo', '{{hours}}h ago', { hours });
  return t('trader.time.minutesAgo', '{{minutes}}m ago', { minutes });
}
