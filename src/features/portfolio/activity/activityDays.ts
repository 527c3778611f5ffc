import { formatShortDate } from '@/core/positions/positionTexts';
import { inEnglish, type Translate } from '@/core/translate';
import type { HistoryEntry } from '@/features/positions/history/historyEntry';
import { finite } from '@/features/positions/history/historyTexts';
import { formatDateAs } from '@/platform/formats';

const DAY_MS = 86_400_000;

/** Where the device is. */
function startOfDay(time: number): number {
  return new Date(time).setHours(0, 0, 0, 0);
}

/** "Today · Mar 10", "Yesterday · Mar 9", "Mar 8". */
export function formatActivityDayTitle(
  time: number | undefined,
  now = Date.now(),
  t: Translate = inEnglish,
): string {
  if (!time) return t('portfolio.activity.noDate', 'Date unavailable');
  const date = formatShortDate(time) ?? '';
  // A day can have 23 or 25 hours.
  const age = Math.round((startOfDay(now) - startOfDay(time)) / DAY_MS);
  if (age === 0) return t('portfolio.activity.today', 'Today · {{date}}', { date });
  return age === 1 ? t('portfolio.activity.yesterday', 'Yesterday · {{date}}', { date }) : date;
}

export interface ActivityDayGroup {
  /** The start of the day, or "none" where the time is not known. */
  key: string;
  title: string;
  entries: HistoryEntry[];
}

/** Only neighbours share a day's group, so the entries come sorted by time. */
export function groupActivityByDay(
  entries: readonly HistoryEntry[],
  now = Date.now(),
  t?: Translate,
): ActivityDayGroup[] {
  const groups: ActivityDayGroup[] = [];
  for (const entry of entries) {
    const { timestamp } = entry;
    const key = timestamp ? String(startOfDay(timestamp)) : 'none';
    const latest = groups.at(-1);
    if (latest?.key === key) latest.entries.push(entry);
    else groups.push({ key, title: formatActivityDayTitle(timestamp, now, t), entries: [entry] });
  }
  return groups;
}

export function getMonthStart(time: number): number {
  const date = new Date(time);
  return new Date(date.getFullYear(), date.getMonth()).getTime();
}

/** "December". */
export const formatMonthLabel = (time: number): string => formatDateAs(time, { month: 'long' });

/** The same, with its year unless that is this one: "December 2025". */
export const formatMonthOfYear = (time: number): string =>
  new Date(time).getFullYear() === new Date().getFullYear()
    ? formatMonthLabel(time)
    : formatDateAs(time, { month: 'long', year: 'numeric' });

/** The months in which something happened, the latest first. */
export function getActivityMonths(entries: readonly HistoryEntry[]): number[] {
  const months = new Set(entries.flatMap(({ timestamp }) => (timestamp ? getMonthStart(timestamp) : [])));
  return [...months].sort((one, other) => other - one);
}

/** What the month's closed positions brought, those included that a sale or payout tells in the list. */
export function getMonthRealizedPnl(
  entries: readonly HistoryEntry[],
  monthStart: number,
): { pnl: number; count: number } {
  const start = new Date(monthStart);
  const end = new Date(start.getFullYear(), start.getMonth() + 1).getTime();
  const results = entries.flatMap(({ kind, pnl, timestamp }) =>
    kind === 'result' && timestamp >= monthStart && timestamp < end ? (finite(pnl) ?? []) : [],
  );
  return { pnl: results.reduce((sum, pnl) => sum + pnl, 0), count: results.length };
}
