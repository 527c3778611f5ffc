import { isYesNoName } from '@/core/markets/outcomes/marketOutcomes';
import type { SportsTeam } from '@/core/sports/hubGame';
import type { GameResult } from '@/core/sports/moneyline';
import { getSportsTeamColor } from '@/core/sports/teamColors';
import { findBestFit, namesDraw } from '@/core/sports/teamWords';
import type { ShareCardOutcome, ShareCardSports } from '../../cards/shareCard';

type Game = Pick<ShareCardSports, 'homeTeam' | 'awayTeam'>;

const DRAW_COLOR = '#85878C';
/** Of a team whose colour nobody knows. */
const HOME_FALLBACK = '#B6F36B';
const AWAY_FALLBACK = '#6BA8FF';

const RESULTS = ['home', 'draw', 'away'] as const;

/** Whose win the label stands for, also where it has only a part of the name: "Dundee United" is not Dundee. */
function resultOf(label: string, game: Game): GameResult | undefined {
  if (isYesNoName(label)) return undefined;
  return findBestFit(label, game) ?? (namesDraw(label) ? 'draw' : undefined);
}

/** The home team first, then the draw, then the away team, as everywhere in sports. */
export function sortGameOutcomes(outcomes: readonly ShareCardOutcome[], game: Game): ShareCardOutcome[] {
  const rank = ({ label }: ShareCardOutcome) => {
    const result = resultOf(label, game);
    return result ? RESULTS.indexOf(result) : RESULTS.length;
  };
  return [...outcomes].sort((one, other) => rank(one) - rank(other) || other.probability - one.probability);
}

export function outcomeColor(label: string, index: number, count: number, sports: Game): string {
  const { home, away } = getTeamColors(sports);
  const result = resultOf(label, sports);
  if (result) return { home, away, draw: DRAW_COLOR }[result];
  if (index === 0) return home;
  return index === count - 1 ? away : DRAW_COLOR;
}

export const getTeamColors = ({ homeTeam, awayTeam }: Game) => ({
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
