import { serverNow } from '@/core/serverClock';
import type { HubGame } from '@/core/sports/hubGame';
import { t } from '@/ui/language';
import { formatSportsPageDate, nearDay } from '../../gameDates';
import { sortGamesByTime } from './fixtures';

/** Upcoming games by when they start: first by the hour, then by the day. */

const HOUR_MS = 3_600_000;
const SOON_HOURS = 3;

export const GROUP_ORDER = ['starting_soon', 'later_today', 'tomorrow'] as const;
type NamedGroup = (typeof GROUP_ORDER)[number];

/** Games after tomorrow are grouped under their day, as "2026-03-05". */
type TimeGroup = NamedGroup | `${number}-${string}`;

export const GROUP_LABELS: Readonly<Record<NamedGroup, () => string>> = {
  starting_soon: () => t('sports.timeGroups.startingSoon', 'Starting Soon'),
  later_today: () => t('sports.timeGroups.laterToday', 'Later Today'),
  tomorrow: () => t('sports.timeGroups.tomorrow', 'Tomorrow'),
};

const isNamed = (group: string): group is NamedGroup => Object.hasOwn(GROUP_LABELS, group);

export const getTimeGroupLabel = (group: TimeGroup): string =>
  isNamed(group) ? GROUP_LABELS[group]() : formatSportsPageDate(group);

/** The day on this device's calendar, as "2026-03-05"; undefined for a date that cannot be read. */
export function getLocalDateKey(date: Date): `${number}-${string}` | undefined {
  if (Number.isNaN(date.getTime())) return undefined;
  const [month, day] = [date.getMonth() + 1, date.getDate()].map((part) => String(part).padStart(2, '0'));
  return `${date.getFullYear()}-${month}-${day}`;
}

export function getTimeGroup(gameTime: string, now = new Date(serverNow())): TimeGroup {
  const start = new Date(gameTime);
  if ((start.getTime() - now.getTime()) / HOUR_MS < SOON_HOURS) return 'starting_soon';
  const day = nearDay(start, now);
  if (day === 0) return 'later_today';
  return day === 1 ? 'tomorrow' : (getLocalDateKey(start) ?? 'tomorrow');
}

/** The groups that have games, in order, with their games by start. */
export function groupGamesByTime(
  games: readonly HubGame[],
  now?: Date,
): { group: TimeGroup; games: HubGame[] }[] {
  const groups = new Map<TimeGroup, HubGame[]>(GROUP_ORDER.map((group) => [group, []]));
  for (const game of sortGamesByTime(games)) {
    const group = getTimeGroup(game.gameTime, now);
    groups.set(group, [...(groups.get(group) ?? []), game]);
  }
  return [...groups].flatMap(([group, members]) => (members.length > 0 ? [{ group, games: members }] : []));
}
