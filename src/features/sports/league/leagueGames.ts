import { getSportsGameState } from '@/core/sports/gameState';
import type { HubGame } from '@/core/sports/hubGame';
import { dedupeSportsFixtures, getGameVolume, getSportsFixtureKey } from '../hub/hubList';
import { isStillToCome } from '../hub/pages/hubData';

interface LeagueGames {
  liveGames: readonly HubGame[];
  upcomingGames: readonly HubGame[];
  gameCount: number;
  totalVolume: number;
}

const isLive = (game: HubGame): boolean => getSportsGameState(game) === 'live';

/**
 * A league's games where they belong now. `onNow` are the live games of all leagues: they are asked for more often than
 * the league itself, and know first which of its games have begun.
 */
export function gatherLeagueGames(
  leagueId: string,
  games: readonly HubGame[],
  onNow: readonly HubGame[] = [],
): LeagueGames {
  const isOwn = ({ league }: HubGame) => league.toLowerCase() === leagueId.toLowerCase();
  const liveGames = dedupeSportsFixtures([...onNow.filter(isOwn), ...games].filter(isLive));
  const begun = new Set(liveGames.map(getSportsFixtureKey));
  const upcomingGames = dedupeSportsFixtures(
    games.filter((game) => isStillToCome(game) && !begun.has(getSportsFixtureKey(game))),
  );
  const all = [...liveGames, ...upcomingGames];
  const totalVolume = all.reduce((sum, game) => sum + getGameVolume(game), 0);
  return { liveGames, upcomingGames, gameCount: all.length, totalVolume };
}
