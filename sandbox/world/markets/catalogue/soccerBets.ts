/*
 * Builds the markets on a soccer game besides its winner, in three separate lists: the main bets,
 * the exact scores and the result at halftime. A market pairs its words with a test on the home
 * and the away score, which tells whether its first outcome comes true. Bets on one half carry its
 * part number, 1 or 2, so that the score of that half counts and not the whole game's.
 */
import {
  ask,
  type Fixture,
  type GameMarket,
  playersOf,
  SIDES,
  type Side,
  spread,
  titleOf,
  total,
} from './gameMarkets.ts';

/** Scores up to this many goals a side have a market of their own; one more stands for all others. */
const LISTED_GOALS = 3;

/** What there is to bet on in a soccer game besides who wins. */
export function soccerBets(fixture: Fixture): GameMarket[] {
  const { home, away } = fixture;
  // All lines of one side come before those of the other.
  const eachSide = (lines: readonly number[], bet: (side: Side, line: number) => GameMarket) =>
    SIDES.flatMap((side) => lines.map((line) => bet(side, line)));
  const firstHalf = { period: '1st Half ', part: 1 };
  const secondHalf = { period: '2nd Half ', part: 2 };
  // The double chances are not exclusive, as two of the three come true at any score: at 1-1 the
  // first two, at 2-0 the first and the last.
  return [
    ...[2.5, 1.5, 3.5, 4.5].map((line) => total(fixture, line, { marketType: 'totals' })),
    ...eachSide([-1.5, -2.5], (side, line) => spread(fixture, side, line, { marketType: 'spreads' })),
    ...eachSide([0.5, 1.5, 2.5, 3.5, 4.5], (of, line) =>
      total(fixture, line, { marketType: 'soccer_team_totals', of }),
    ),
    ask(
      'both_teams_to_score',
      'Both Teams to Score',
      `${titleOf(fixture)}: Both Teams to Score`,
      (own, other) => own > 0 && other > 0,
    ),
    ...(
      [
        [`${home.name} or draw`, (own, other) => own >= other],
        [`${away.name} or draw`, (own, other) => own <= other],
        [`${home.name} or ${away.name}`, (own, other) => own !== other],
      ] satisfies [string, GameMarket['isWon']][]
    ).map(([name, isWon]) => ask('double_chance', name, `Double Chance: ${name}`, isWon)),
    ...[0.5, 1.5].map((line) => total(fixture, line, { marketType: 'first_half_totals', ...firstHalf })),
    ...eachSide([-0.5], (side, line) =>
      spread(fixture, side, line, { marketType: 'first_half_spreads', ...firstHalf }),
    ),
    ...eachSide([0.5], (of, line) =>
      total(fixture, line, { marketType: 'soccer_first_half_team_totals', of, ...firstHalf }),
    ),
    ...[0.5, 1.5].map((line) => total(fixture, line, { marketType: 'second_half_totals', ...secondHalf })),
    ...eachSide([0.5], (of, line) =>
      total(fixture, line, { marketType: 'soccer_second_half_team_totals', of, ...secondHalf }),
    ),
    ...SIDES.flatMap((side) =>
      playersOf(fixture[side]).map((player, index) =>
        // The better scorer is behind the second goal of his side, the other behind the third.
        ask('soccer_anytime_goalscorer', player, `${player}: Anytime Goalscorer`, (own, other) => {
          // The test gets the home score first for players of both sides, so the side has to pick
          // the score. At 2-0 the first home player has scored and the second has not; at 1-0
          // neither has.
          return (side === 'home' ? own : other) >= index + 2;
        }),
      ),
    ),
  ];
}

/** One market for each of the usual scores, and one for any other. */
export function exactScores({ home, away }: Fixture): GameMarket[] {
  const goals = Array.from({ length: LISTED_GOALS + 1 }, (_, index) => index);
  const scores = goals.flatMap((own) => goals.map((other) => [own, other] as const));
  // The goals 0 to 3 make 16 listed scores. 3-3 still has its own market, while 4-0 has a highest
  // score of 4 and goes to the last one, so exactly one market wins at any score.
  return [
    ...scores.map(([own, other]) =>
      ask(
        'soccer_exact_score',
        `${own}-${other}`,
        `Exact Score: ${home.name} ${own} - ${other} ${away.name}`,
        (...score) => score[0] === own && score[1] === other,
      ),
    ),
    ask(
      'soccer_exact_score',
      'Any Other Score',
      'Exact Score: Any Other Score',
      (...score) => Math.max(...score) > LISTED_GOALS,
    ),
  ];
}

/**
 * Exactly one of the three comes true. The 1 given to `ask` is the part, which makes the first
 * half's score count.
 */
export function halftimeResults({ home, away }: Fixture): GameMarket[] {
  const result = (name: string, isWon: GameMarket['isWon']) =>
    ask('soccer_halftime_result', name, `${name} at halftime?`, isWon, 1);
  return [
    result(`${home.name} leads`, (own, other) => own > other),
    result('Draw', (own, other) => own === other),
    result(`${away.name} leads`, (own, other) => own < other),
  ];
}
