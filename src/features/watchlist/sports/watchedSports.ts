import type { HubGame } from '@/features/sports/hubGame';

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

export interface WatchedSports {
  discovery?: GameLists;
  upcomingGames?: readonly HubGame[];
  /** By league key. */
  leagues: ReadonlyMap<string, SportsLeague>;
  /** What has no screen yet can't be pressed. */
  openGame?: (gameId: string) => void;
  openLeague?: (leagueId: string) => void;
  openSports?: () => void;
}

const NOTHING: WatchedSports = { leagues: new Map() };

/**
 * The games with their scores, and the ways to them. The sports hub will bring them here; until then a saved game shows
 * what was stored of it. Asks, and follows scores, only while `isActive`.
 */
export function useWatchedSports(_isActive: boolean): WatchedSports {
  return NOTHING;
}
