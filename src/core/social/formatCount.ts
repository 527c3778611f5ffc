import { formatNumber } from '@/platform/formats';

/** "12,500", or a dash for a count that nobody knows. */
export const formatCount = (count: number | null): string => (count === null ? '—' : formatNumber(count));
