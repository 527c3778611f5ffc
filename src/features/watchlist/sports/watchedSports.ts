import type { Href } from 'expo-router';
import { segment } from '@/core/backendPaths';
import { getPredictionSportsGameRoute } from '@/features/market/routes/predictionRoutes';
import { useSportsDiscovery, useUpcomingGames } from '@/features/sports/data/sportsQueries';
import { usePrefetchSportsGame } from '@/features/sports/data/useGame';
import type { HubGame } from '@/features/sports/hubGame';
import { useSportsScoresWS } from '@/features/sports/live/useSportsScoresWS';
import { useSportsBookmarks } from '@/features/sports/useSportsBookmarks';
import { getSportsWatchlistGameId } from '@/features/sports/watchedGames';
import { useSimpleNavigationGuard } from '@/frame/navigationGuard';
import { GLOBAL_DESTINATION_ROUTES } from '@/frame/tabs/destinations';

export interface SportsLeague {
  name?: string;
  image?: string;
  /** The id of its sport. */
  sport?: string;
}

export interface GameLists {
  liveGames?: readonly HubGame[];
  competitiveGames?: readonly HubGame[];
  upcomingGames?: readonly HubGame[];
}

interface WatchedSports {
  discovery?: GameLists;
  upcomingGames?: readonly HubGame[];
  /** By league key. */
  leagues: ReadonlyMap<string, SportsLeague>;
  openGame: (gameId: string) => void;
  openLeague: (leagueId: string) => void;
  openSports: () => void;
}

/** The games with their scores, and the ways to them. Asks, and follows the saved games' scores, only while `isActive`. */
export function useWatchedSports(isActive: boolean): WatchedSports {
  const { push, navigate } = useSimpleNavigationGuard();
  const prefetchGame = usePrefetchSportsGame();
  const { bookmarks } = useSportsBookmarks();
  const { data: discovery } = useSportsDiscovery(false, isActive);
  const { data: upcoming } = useUpcomingGames(isActive);
  const gameIds = bookmarks.map(getSportsWatchlistGameId);
  useSportsScoresWS({ gameIds, enabled: isActive && gameIds.length > 0 });
  return {
    discovery,
    upcomingGames: upcoming?.games,
    leagues: new Map(discovery?.leagues.map((league) => [league.id, league])),
    openGame(gameId) {
      prefetchGame(gameId);
      push(getPredictionSportsGameRoute(gameId) as Href);
    },
    openLeague: (leagueId) => push(`/sports/league/${segment(leagueId)}` as Href),
    openSports: () => navigate(GLOBAL_DESTINATION_ROUTES.sports),
  };
}
