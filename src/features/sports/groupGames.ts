import { serverNow } from '@/core/serverClock';
import type { HubGame } from '@/core/sports/hubGame';
import { formatDateAs } from '@/platform/formats';
import { getNearDayWord } from './gameDates';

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
  const now = new Date(serverNow());
  return groupBy(games, ({ gameTime }) => {
    const start = new Date(gameTime);
    return (
      getNearDayWord(start, now) ?? formatDateAs(start, { weekday: 'long', month: 'short', day: 'numeric' })
    );
  });
}
