import { t } from '@/ui/language';

/** A market that ends within this time is urgent. */
const URGENT_MS = 300_000;

export const isUrgent = (leftMs: number): boolean => leftMs > 0 && leftMs < URGENT_MS;

/** "1d 1h", "1h 2m", "1m 5s"; the long form adds the next smaller unit to the first two. */
export function formatTimeToExpiry(leftMs: number, isLong = false): string {
  if (Number.isNaN(leftMs)) return '--';
  if (leftMs <= 0) return t('hip4.expired', 'Expired');
  const left = Math.floor(leftMs / 1000);
  const parts = [
    `${Math.floor(left / 86_400)}d`,
    `${Math.floor((left % 86_400) / 3600)}h`,
    `${Math.floor((left % 3600) / 60)}m`,
    `${left % 60}s`,
  ];
  const first = left >= 86_400 ? 0 : left >= 3600 ? 1 : 2;
  return parts.slice(first, first + (isLong ? 3 : 2)).join(' ');
}
