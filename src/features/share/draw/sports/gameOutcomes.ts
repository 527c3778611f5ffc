import type { SportsTeam } from '@/features/sports/hubGame';
import type { ShareCardOutcome, ShareCardSports } from '../../cards/shareCard';
import { getSportsTeamColor } from '../../teamColors';

type Game = Pick<ShareCardSports, 'homeTeam' | 'awayTeam'>;

const DRAW_COLOR = '#85878C';
/** Of a team whose colour nobody knows. */
const HOME_FALLBACK = '#B6F36B';
const AWAY_FALLBACK = '#6BA8FF';

const plain = (text: string) => text.trim().toLowerCase();

/** The home team first, then the draw, then the away team, as everywhere in sports. */
export function sortGameOutcomes(
  outcomes: readonly ShareCardOutcome[],
  { homeTeam, awayTeam }: Game,
): ShareCardOutcome[] {
  const places = [plain(homeTeam.name), 'draw', plain(awayTeam.name)];
  const rank = ({ label }: ShareCardOutcome) => {
    const place = places.findIndex((name) => plain(label).includes(name));
    return place < 0 ? places.length : place;
  };
  return [...outcomes].sort((one, other) => rank(one) - rank(other) || other.probability - one.probability);
}

export function outcomeColor(label: string, index: number, count: number, sports: Game): string {
  const { home, away } = getSideColors(sports);
  const text = plain(label);
  if (text.includes(plain(sports.homeTeam.name))) return home;
  if (text.includes(plain(sports.awayTeam.name))) return away;
  if (text.includes('draw')) return DRAW_COLOR;
  if (index === 0) return home;
  return index === count - 1 ? away : DRAW_COLOR;
}

export const getSideColors = ({ homeTeam, awayTeam }: Game) => ({
  home: getTeamColor(homeTeam, HOME_FALLBACK),
  away: getTeamColor(awayTeam, AWAY_FALLBACK),
});

/** The feed often leaves out the "#". */
function getTeamColor(team: SportsTeam, fallback: string): string {
  const [, digits] = /^#?([0-9a-f]{3}|[0-9a-f]{6})$/i.exec(team.color?.trim() ?? '') ?? [];
  return digits ? `#${digits}` : getSportsTeamColor(team, fallback);
}

/** "Arsenal vs. Chelsea" says no more than the crests above it. */
export function isOnlyTeams(title: string, { homeTeam, awayTeam }: Game): boolean {
  const names = [homeTeam.name, awayTeam.name];
  const rest = names.reduce((text, name) => text.replace(name, ''), title);
  return names.every((name) => title.includes(name)) && /^\W*(?:vs?|at)?\W*$/i.test(rest);
}
