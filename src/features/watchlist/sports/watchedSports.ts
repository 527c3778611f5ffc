import type { Href } from 'expo-router';
import { segment } from '@/core/backendPaths';
import { getReadState } from '@/core/query/readState';
import { useSportsDiscovery, useUpcomingGames } from '@/core/sports/data/sportsQueries';
import { usePrefetchSportsGame } from '@/core/sports/data/useGame';
import type { HubGame } from '@/core/sports/hubGame';
import { useSportsScoresWS } from '@/core/sports/live/useSportsScoresWS';
import { useSportsBookmarks } from '@/features/sports/useSportsBookmarks';
import { getSportsWatchlistGameId } from '@/features/sports/watchedGames';
import { useSimpleNavigationGuard } from '@/frame/navigationGuard';
import { getPredictionSportsGameRoute } from '@/frame/routes/predictionRoutes';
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
  /** Given when scores and times could not be read. */
  retry?: () => void;
}

/** The games with their scores, and the ways to them. Asks, and follows the saved games' scores, only while `isActive`. */
export function useWatchedSports(isActive: boolean): WatchedSports {
  const { push, navigate } = useSimpleNavigationGuard();
  const prefetchGame = usePrefetchSportsGame();
  const { bookmarks } = useSportsBookmarks();
  const discoveryRead = useSportsDiscovery(false, isActive);
  const upcomingRead = useUpcomingGames(isActive);
  const { data: discovery } = discoveryRead;
  const { data: upcoming } = upcomingRead;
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
    ...(getReadState([discoveryRead, upcomingRead]) === 'failed' && {
      retry() {
        for (const read of [discoveryRead, upcomingRead]) if (read.isError) void read.refetch();
      },
    }),
  };
}
