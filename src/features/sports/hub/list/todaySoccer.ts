import { serverNow } from '@/core/serverClock';
import type { SportEntry } from '@/core/sports/data/sportsViews';
import type { HubGame } from '@/core/sports/hubGame';
import { CURATED_POPULAR_LEAGUE_IDS } from '../../catalog/competitions';
import { dedupeSportsFixtures, sortGamesByTime } from './fixtures';
import { getLocalDateKey } from './timeGroups';

/** Today's games of the soccer leagues that most people follow, league by league, live ones first. */
export function getTodayMajorSoccerGames({
  sports,
  games,
  now = new Date(serverNow()),
  perLeagueLimit = 3,
}: {
  sports: readonly SportEntry[];
  games: readonly HubGame[];
  now?: Date;
  perLeagueLimit?: number;
}): HubGame[] {
  const soccer = sports.find(({ id }) => String(id).trim().toLowerCase() === 'soccer');
  const today = getLocalDateKey(now);
  if (!soccer || !today) return [];
  const playedToday = dedupeSportsFixtures(games).filter(
    ({ gameTime }) => getLocalDateKey(new Date(gameTime)) === today,
  );
  return CURATED_POPULAR_LEAGUE_IDS.filter((id) => soccer.leagues.includes(id)).flatMap((id) => {
    const played = sortGamesByTime(playedToday.filter(({ league }) => league === id));
    return [...played.filter(({ live }) => live), ...played.filter(({ live }) => !live)].slice(
      0,
      perLeagueLimit,
    );
  });
}
