import { hashText } from '../../noise.ts';
import type { League, Team } from './leagueModel.ts';
import type { GameLine, MarketPlan } from './worldModel.ts';

/** Who meets whom, and when. */
export interface Fixture {
  league: League;
  home: Team;
  away: Team;
  startsAt: number;
  gameId: string;
  isRematch: boolean;
}

export type Side = 'home' | 'away';
export const SIDES: readonly Side[] = ['home', 'away'];

/** A question about a game, with the score that answers it. */
export interface GameMarket extends MarketPlan, GameLine {}

interface Kind {
  marketType: string;
  /** "1st Half ", "Set 2 " */
  period?: string;
  part?: number;
  /** What is counted, where that is not the game's own points: " kills". */
  unit?: string;
}

/** Half points, so that no line ends in a draw. */
export const half = (value: number): number => Math.floor(value) + 0.5;

/** What the markets call a side. */
export const nameOf = ({ league, ...teams }: Fixture, side: Side): string =>
  (league.hasNicknames && teams[side].name.split(' ').at(-1)) || teams[side].name;

/** The sides as the league's feed lists them. */
export const sidesOf = ({ league }: Pick<Fixture, 'league'>): readonly [first: Side, second: Side] =>
  league.order === 'away-first' ? ['away', 'home'] : ['home', 'away'];

export const titleOf = (fixture: Fixture): string =>
  sidesOf(fixture)
    .map((side) => nameOf(fixture, side))
    .join(' vs. ');

/** A head start for one side, which is the first outcome. A line below zero must be won by more than that. */
export function spread(fixture: Fixture, side: Side, line: number, kind: Kind): GameMarket {
  const { marketType, period = '', part, unit = '' } = kind;
  const own = nameOf(fixture, side);
  const other = nameOf(fixture, side === 'home' ? 'away' : 'home');
  const shown = `${line > 0 ? '+' : ''}${line}`;
  return {
    question: `${period}Spread: ${own} (${shown}${unit})`,
    groupItemTitle: `${period}${own} ${shown}${unit}`,
    outcomes: [own, other],
    sports: { marketType, line },
    part,
    isWon: (home, away) => (side === 'home' ? home - away : away - home) + line > 0,
  };
}

/** More or less than so many points, of both sides together or of one. */
export function total(fixture: Fixture, line: number, kind: Kind & { of?: Side }): GameMarket {
  const { marketType, period = '', part, unit = '', of } = kind;
  const subject = `${period}${of ? `${fixture[of].name} ` : ''}O/U ${line}${unit}`;
  return {
    question: `${titleOf(fixture)}: ${subject}`,
    groupItemTitle: subject,
    outcomes: ['Over', 'Under'],
    sports: { marketType, line },
    part,
    isWon: (home, away) => (of === 'home' ? home : of === 'away' ? away : home + away) > line,
  };
}

/** Who has more, at the end or in one set or map. */
export function winner(fixture: Fixture, kind: Kind): GameMarket {
  const { marketType, period, part } = kind;
  const [first, second] = sidesOf(fixture);
  return {
    question: period ? `${period}Winner: ${titleOf(fixture)}` : titleOf(fixture),
    groupItemTitle: `${period ?? ''}Winner`,
    outcomes: [nameOf(fixture, first), nameOf(fixture, second)],
    sports: { marketType, line: null },
    part,
    isWon: (home, away) => (first === 'home' ? home > away : away > home),
  };
}

/** A question that is answered by yes or no. */
export const ask = (
  marketType: string,
  groupItemTitle: string,
  question: string,
  isWon: GameLine['isWon'],
  part?: number,
): GameMarket => ({ question, groupItemTitle, sports: { marketType, line: null }, isWon, part });

const FIRST_NAMES = ['Theo', 'Luis', 'Andre', 'Milo', 'Owen', 'Ravi', 'Sami', 'Karl', 'Victor', 'Jon'];
const LAST_NAMES = 'Brekke Castellan Dorn Eastwick Garrow Ibarra Jessen Korda Maddox Penhale Quist'.split(
  ' ',
);

/** A team's two best players. They are invented, and stay with their team. */
export const playersOf = ({ name }: Team): string[] =>
  [0, 1].map((index) => {
    const seed = hashText(`${index}/${name}`);
    return `${FIRST_NAMES[seed % FIRST_NAMES.length]} ${LAST_NAMES[(seed >>> 8) % LAST_NAMES.length]}`;
  });
