import { isRecord } from '@/core/records';
import { t } from '@/ui/language';

const stampOf = (data: unknown): number | undefined =>
  isRecord(data) && typeof data.__sportsSavedAt === 'number' ? data.__sportsSavedAt : undefined;

/**
 * When the device kept this answer; nothing for one that has just arrived. Of a list in pages the first one counts.
 */
export function sportsSavedAt(data: unknown): number | undefined {
  const pages = isRecord(data) && Array.isArray(data.pages) ? data.pages : [];
  return stampOf(data) ?? stampOf(pages[0]);
}

/** "Saved Mar 5, 7:30 PM" */
export function sportsSavedLabel(time: number): string {
  const moment = new Date(time).toLocaleString(undefined, {
    month: 'short',
    day: 'numeric',
    hour: 'numeric',
    minute: '2-digit',
  });
  return t('sports.savedAt', 'Saved {{time}}', { time: moment });
}
