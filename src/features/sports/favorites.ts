import * as v from 'valibot';
import { validItems } from '@/core/schemas';
import { createDeviceStore } from '@/core/stores/createStore';

interface SportsFavorites {
  /** In the order in which they were followed. */
  favoriteTeamIds: readonly string[];
  favoriteLeagueIds: readonly string[];
  toggleTeam(id: string | number): void;
  toggleLeague(id: string | number): void;
}

/** The backend sends ids as texts and as numbers. */
const Ids = validItems(v.pipe(v.union([v.string(), v.number()]), v.transform(String)));

function toggle(ids: readonly string[], id: string | number): readonly string[] {
  const others = ids.filter((known) => known !== String(id));
  return others.length < ids.length ? others : [...ids, String(id)];
}

/** The teams and leagues that are followed on this device, whoever is signed in. */
export const useSportsFavoritesStore = createDeviceStore<SportsFavorites>(
  (set) => ({
    favoriteTeamIds: [],
    favoriteLeagueIds: [],
    toggleTeam: (id) => set(({ favoriteTeamIds }) => ({ favoriteTeamIds: toggle(favoriteTeamIds, id) })),
    toggleLeague: (id) =>
      set(({ favoriteLeagueIds }) => ({ favoriteLeagueIds: toggle(favoriteLeagueIds, id) })),
  }),
  {
    name: 'sports-favorites',
    version: 0,
    followsTabs: true,
    pick: ({ favoriteTeamIds, favoriteLeagueIds }) => ({ favoriteTeamIds, favoriteLeagueIds }),
    schema: v.object({ favoriteTeamIds: Ids, favoriteLeagueIds: Ids }),
  },
);
