import { formatDateAs } from '@/platform/formats';
import type { HistoryDataItem } from './historyEntry';

export interface HistoryDateHeader {
  _listType: 'dateHeader';
  id: string;
  title: string;
  /** Of the day's first item. */
  timestamp: number;
}

/** Puts a header before each day of a list that is sorted by time. */
export function groupHistoryData<Item extends Pick<HistoryDataItem, 'timestamp'>>(
  items: readonly Item[],
): (Item | HistoryDateHeader)[] {
  const now = new Date();
  const yesterday = new Date(now.getFullYear(), now.getMonth(), now.getDate() - 1);
  const titles = new Map([
    [dayKey(now), 'Today'],
    [dayKey(yesterday), 'Yesterday'],
    [UNKNOWN_DAY, 'Earlier'],
  ]);
  let latest: string | undefined;
  return items.flatMap((item) => {
    const date = new Date(item.timestamp || Number.NaN);
    const key = dayKey(date);
    if (key === latest) return [item];
    latest = key;
    const title = titles.get(key) ?? formatDay(date, now);
    const header = { _listType: 'dateHeader' as const, id: `history-date-${key}`, title };
    return [{ ...header, timestamp: item.timestamp }, item];
  });
}

const UNKNOWN_DAY = 'unknown';

/** "2026-03-09", where the device is. */
function dayKey(date: Date): string {
  if (Number.isNaN(date.getTime())) return UNKNOWN_DAY;
  const parts = [date.getMonth() + 1, date.getDate()].map((part) => String(part).padStart(2, '0'));
  return [String(date.getFullYear()).padStart(4, '0'), ...parts].join('-');
}

function formatDay(date: Date, now: Date): string {
  const isThisYear = date.getFullYear() === now.getFullYear();
  return formatDateAs(date, {
    month: 'short',
    day: 'numeric',
    ...(!isThisYear && { year: 'numeric' }),
  });
}
