import { isTennisScore } from '@/core/sports/gameTexts';
import type { HubGame, SportsMarket } from '@/core/sports/hubGame';
import { containsWords } from '@/core/words';
import type { TerminalMarketListItem } from '../sections';

/** Markets on one final score each. */

export interface Scoreline {
  home: number;
  away: number;
}

const isExactScoreMarket = ({ sportsMarketType, question }: SportsMarket): boolean =>
  containsWords(sportsMarketType, 'exact score') || containsWords(question, 'exact score');

export const isExactScoreItem = (item: TerminalMarketListItem): boolean =>
  item.type === 'market' && isExactScoreMarket(item.market);

/** The score that a question names, as "2-1" or "2 – 1". The market for any other score names none. */
export function readScoreline({ question }: Pick<SportsMarket, 'question'>): Scoreline | undefined {
  const [, home, away] = /(\d+)\s*[-–]\s*(\d+)/.exec(question ?? '') ?? [];
  return home && away ? { home: Number(home), away: Number(away) } : undefined;
}

export const isSameScore = (one: Scoreline | undefined, other: Partial<Scoreline>): boolean =>
  one !== undefined && one.home === other.home && one.away === other.away;

export const formatScoreline = ({ home, away }: Scoreline): string => `${home}-${away}`;

/** Where the picker starts: at the score of now, at 0-0, or at the lowest score that is offered. */
export function getInitialExactScore(
  markets: readonly SportsMarket[],
  { score }: Pick<HubGame, 'score'>,
): Scoreline | undefined {
  const offered = markets.flatMap((market) => readScoreline(market) ?? []);
  const find = (wanted: Partial<Scoreline>) => offered.find((scoreline) => isSameScore(scoreline, wanted));
  const current = score && !isTennisScore(score) ? find(score) : undefined;
  const lowest = [...offered].sort(
    (one, other) =>
      one.home + one.away - (other.home + other.away) || one.home - other.home || one.away - other.away,
  );
  return current ?? find({ home: 0, away: 0 }) ?? lowest[0];
}
