import type { Href } from 'expo-router';
import type { ReactElement } from 'react';
import { segment } from '@/core/backendPaths';
import { useLiveGames, useSportsDiscovery } from '@/core/sports/data/sportsQueries';
import { getLeagueDisplay } from '@/core/sports/leagues';
import { excludeRetiredSportsEntities, excludeRetiredSportsGames } from '@/core/sports/retiredLeagues';
import { sportsSavedAt } from '@/core/sports/savedCopy';
import { sortGamesByVolume } from '@/features/sports/hub/hubList';
import { useSimpleNavigationGuard } from '@/frame/navigationGuard';
import { ExploreLiveGame } from './ExploreLiveGame';

/** A game that is being played. */
export interface ExploreGame {
  id: string;
  /** The league or esports title that it belongs to. */
  leagueSlug: string;
  /** Its card, with live scores and prices. */
  card: ReactElement;
}

export interface ExploreLeague {
  id: string;
  slug: string;
  name: string;
  image?: string;
  marketCount: number;
  open: () => void;
}

export interface ExploreSports {
  games: readonly ExploreGame[];
  leagues: readonly ExploreLeague[];
}

/** Live games and leagues for the category pages. Asks only while `isActive`. */
export function useExploreSports(isActive: boolean): ExploreSports {
  const { push } = useSimpleNavigationGuard();
  const { data: live } = useLiveGames(isActive);
  const { data: discovery } = useSportsDiscovery(false, isActive, false);
  // In the device's copy games may be live that are long over.
  const games = live && !sportsSavedAt(live) ? excludeRetiredSportsGames(live.games) : [];
  return {
    games: sortGamesByVolume(games).map((game) => ({
      id: game.gameId,
      leagueSlug: game.league,
      card: <ExploreLiveGame game={game} isActive={isActive} />,
    })),
    leagues: excludeRetiredSportsEntities(discovery?.leagues ?? []).map(
      ({ id, name, image, marketCount }) => ({
        id,
        slug: id,
        name: getLeagueDisplay(id, { name }).name,
        image,
        marketCount: marketCount ?? 0,
        open: () => push(`/sports/league/${segment(id)}` as Href),
      }),
    ),
  };
}
