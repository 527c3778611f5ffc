import type { HubGame } from '@/core/sports/hubGame';
import { getLeagueDisplay, isSoccerLeague } from '@/core/sports/leagues';
import type { ShareCardSports } from '../../cards/shareCard';

type SharedGame = Pick<HubGame, 'gameId' | 'league' | 'leagueIcon' | 'gameTime' | 'homeTeam' | 'awayTeam'>;

const AMERICAN_FOOTBALL: ReadonlySet<string> = new Set(['nfl', 'ncaaf', 'cfb']);

/** What a card tells of a game; nothing while either team is unknown. */
export function getShareCardSports(game: SharedGame | null | undefined): ShareCardSports | undefined {
  if (!game?.gameId || !game.homeTeam?.name?.trim() || !game.awayTeam?.name?.trim()) return undefined;
  const { gameId, leagueIcon, gameTime, homeTeam, awayTeam } = game;
  const league = getLeagueDisplay(game.league).name;
  return {
    gameId,
    league,
    leagueIcon: leagueIcon || undefined,
    gameTime,
    sportType: getSportType(game.league.toLowerCase(), league.toLowerCase()),
    homeTeam,
    awayTeam,
  };
}

function getSportType(code: string, name: string): ShareCardSports['sportType'] {
  if (AMERICAN_FOOTBALL.has(code) || name.includes('american football')) return 'american-football';
  return isSoccerLeague(code) || name.includes('brasileir') ? 'soccer' : undefined;
}
