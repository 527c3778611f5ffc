import { t } from '@/ui/language';
import { nearDay } from './gameDates';
import type { HubGame } from './hubGame';

/** In the order in which the groups first appear. */
function groupBy<Item>(items: readonly Item[], nameOf: (item: Item) => string): Map<string, Item[]> {
  const groups = new Map<string, Item[]>();
  for (const item of items) {
    const name = nameOf(item);
    const group = groups.get(name);
    if (group) group.push(item);
    else groups.set(name, [item]);
  }
  return groups;
}

export const groupGamesByLeague = <Game extends Pick<HubGame, 'league'>>(games: readonly Game[]) =>
  groupBy(games, ({ league }) => league);

/** By the day on which they start: "Today", "Tomorrow", "Friday, Dec 19". */
export function groupGamesByDate<Game extends Pick<HubGame, 'gameTime'>>(games: readonly Game[]) {
  const now = new Date();
  return groupBy(games, ({ gameTime }) => {
    const start = new Date(gameTime);
    const day = nearDay(start, now);
    if (day === 0) return t('sports.today', 'Today');
    if (day === 1) return t('sports.tomorrow', 'Tomorrow');
    return start.toLocaleDateString('en-US', { weekday: 'long', month: 'short', day: 'numeric' });
  });
}
