import type { SportsPagePayload } from '@/core/sports/data/sportsViews';
import { getSportsGameState } from '@/core/sports/gameState';
import type { HubGame } from '@/core/sports/hubGame';
import { formatSportsPageDate } from '../../gameDates';
import { isStillToCome } from '../pages/hubData';
import type { SportsHubListItem } from './hubRows';
import { buildStartingSoonItems, gameRows } from './hubSections';

/** The pages of a sport or a league, as far as they are loaded, in the order that the server gives them. */
export function buildSportsPageItems(pages: readonly SportsPagePayload[]): SportsHubListItem[] {
  const { live, soon, dates } = placeGames(pages);
  const rows: SportsHubListItem[] = [];
  if (live.length > 0) {
    rows.push({ type: 'live_section_header', count: live.length }, ...gameRows('live_game', live));
  }
  rows.push(...buildStartingSoonItems(soon));
  const upcoming = [...dates.values()].flat().length;
  if (upcoming > 0) rows.push({ type: 'upcoming_section_header', count: upcoming });
  for (const date of upcoming > 0 ? [...dates.keys()].sort() : []) {
    const games = dates.get(date) ?? [];
    rows.push(
      {
        type: 'upcoming_time_header',
        groupKey: date,
        label: formatSportsPageDate(date),
        count: games.length,
      },
      ...gameRows('upcoming_game', games),
    );
  }
  return rows.length > 0 ? rows : [{ type: 'empty_state', variant: 'sport' }];
}

/**
 * Each game stands where it comes first, by its latest record. Live scores may have begun or ended one since the page
 * was sent.
 */
function placeGames(pages: readonly SportsPagePayload[]) {
  const games = new Map(pages.flatMap(({ gamesById }) => Object.entries(gamesById)));
  const take = (ids: readonly string[]): HubGame[] =>
    ids.flatMap((id) => {
      const game = games.get(id);
      games.delete(id);
      return game ?? [];
    });

  const live: HubGame[] = [];
  const takeUnbegun = (ids: readonly string[]): HubGame[] => {
    const listed = take(ids);
    live.push(...listed.filter((game) => getSportsGameState(game) === 'live'));
    return listed.filter(isStillToCome);
  };
  const soon: HubGame[] = [];
  const dates = new Map<string, HubGame[]>();
  for (const { sections } of pages) {
    live.push(...take(sections.live).filter((game) => getSportsGameState(game) === 'live'));
    soon.push(...takeUnbegun(sections.soon));
    for (const [date, ids] of Object.entries(sections.dates)) {
      dates.set(date, [...(dates.get(date) ?? []), ...takeUnbegun(ids)]);
    }
  }
  return { live, soon, dates };
}
