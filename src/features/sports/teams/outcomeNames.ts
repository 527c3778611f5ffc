import { formatTennisSetScore, isTennisGame, isTennisScore } from '@/core/sports/gameTexts';
import type { HubGame, SportsGameScore, SportsSetScore, SportsTeam } from '@/core/sports/hubGame';
import { formatCompactOutcomeChange } from '@/features/cards/outcomes/priceMoves';
import { formatNumber } from '@/platform/formats';
import { getCompactTeamName } from '../markets/quickBet';

/** The short texts on game cards. */

/** A player by the last name. */
export const getCompactPlayerName = (name: string): string => name.trim().split(/\s+/).at(-1) ?? '';

const getShortName = (game: HubGame, { name }: SportsTeam): string =>
  isTennisGame(game) ? getCompactPlayerName(name) : getCompactTeamName(name);

/** What a side is called on cards. Two sides with one short name ("University") keep their full names. */
export function getSportsOutcomeName(game: HubGame, team: SportsTeam): string {
  const [home, away] = [game.homeTeam, game.awayTeam].map((side) => getShortName(game, side).toLowerCase());
  return home === away ? team.name.trim() : getShortName(game, team);
}

const isCompleteSet = ({ home, away }: SportsSetScore): boolean => {
  const most = Math.max(home, away);
  return most >= 7 || (most >= 6 && Math.abs(home - away) >= 2);
};

interface TennisScoreSummary {
  /** Sets won. */
  home: number;
  away: number;
  currentSet: string | null;
}

/** The sets that each player has won, and how the one in play stands; null for a score without sets. */
export function getTennisScoreSummary(score: SportsGameScore | null): TennisScoreSummary | null {
  if (!score?.sets?.length || !isTennisScore(score)) return null;
  const complete = score.sets.filter(isCompleteSet);
  const playing = score.sets.filter((set) => !isCompleteSet(set)).at(-1);
  const home = complete.filter((set) => set.home > set.away).length;
  return {
    home,
    away: complete.length - home,
    currentSet: playing ? formatTennisSetScore(playing) : null,
  };
}

/** "1.3K", "2.5M". */
export function formatCompactCount(value: number): string {
  if (value >= 1_000_000) return `${(value / 1_000_000).toFixed(1)}M`;
  return value >= 1000 ? `${(value / 1000).toFixed(1)}K` : formatNumber(value);
}

export const formatCompactPriceChange = formatCompactOutcomeChange;
