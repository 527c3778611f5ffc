import type { ComboReadyItem, SportEntry } from './data/sportsViews';
import type { HubGame } from './hubGame';

/**
 * Leagues that are over and still come from the backend. What has nothing to leave out stays the same list, so that
 * the lists drawn from it rest.
 */
const RETIRED: ReadonlySet<string> = new Set(['fifwc']);

type Id = string | number | null | undefined;

export const isRetiredSportsLeague = (id: Id): boolean =>
  RETIRED.has(
    String(id ?? '')
      .trim()
      .toLowerCase(),
  );

function exclude<Item>(items: readonly Item[], idOf: (item: Item) => Id): readonly Item[] {
  const isKept = (item: Item) => !isRetiredSportsLeague(idOf(item));
  return items.every(isKept) ? items : items.filter(isKept);
}

export const excludeRetiredSportsGames = (games: readonly HubGame[]): readonly HubGame[] =>
  exclude(games, ({ league }) => league);

export const excludeRetiredSportsEntities = <Item extends { id?: Id }>(
  items: readonly Item[],
): readonly Item[] => exclude(items, ({ id }) => id);

/** Also out of the leagues of each sport. */
export function excludeRetiredSportsCatalog(sports: readonly SportEntry[]): readonly SportEntry[] {
  const kept = excludeRetiredSportsEntities(sports);
  const trimmed = kept.map((sport) => {
    const leagues = exclude(sport.leagues, (id) => id);
    return leagues === sport.leagues ? sport : { ...sport, leagues };
  });
  return trimmed.every((sport, index) => sport === kept[index]) ? kept : trimmed;
}

export const excludeRetiredComboReadyItems = (items: readonly ComboReadyItem[]): readonly ComboReadyItem[] =>
  exclude(items, (item) => (item.type === 'game' ? item.game.league : item.event.leagueId));
