import {
  type Fixture,
  type GameMarket,
  half,
  playersOf,
  SIDES,
  type Side,
  spread,
  total,
} from './gameMarkets.ts';

/** The part that a team's two best players have in its points, and what is counted of it. */
const PLAYER_PARTS = [
  { type: 'points', name: 'Points', shares: [0.24, 0.17] },
  { type: 'assists', name: 'Assists', shares: [0.07, 0.045] },
];

const usualPoints = ({ league, ...teams }: Fixture, side: Side) => league.usualPoints * teams[side].strength;

/** The lines that the venue puts first. */
export function mainLines(fixture: Fixture) {
  const [home, away] = [usualPoints(fixture, 'home') * 1.03, usualPoints(fixture, 'away')];
  return { spread: -half(Math.abs(home - away)), total: half(home + away) };
}

/** What there is to bet on in a basketball game besides its winner and the main lines. */
export function basketballBets(fixture: Fixture): GameMarket[] {
  const main = mainLines(fixture);
  const firstHalf = { period: '1st Half ', part: 1 };
  return [
    ...SIDES.flatMap((side) =>
      [-1.5, -4.5, -7.5]
        .filter((line) => side === 'away' || line !== main.spread)
        .map((line) => spread(fixture, side, line, { marketType: 'spreads' })),
    ),
    ...[-10, -5, 5, 10].map((more) => total(fixture, main.total + more, { marketType: 'totals' })),
    ...SIDES.flatMap((of) =>
      [-4, 4].map((more) =>
        total(fixture, half(usualPoints(fixture, of) + more), { marketType: 'team_totals', of }),
      ),
    ),
    ...SIDES.map((side) => spread(fixture, side, -2.5, { marketType: 'first_half_spreads', ...firstHalf })),
    ...[-4, 4].map((more) =>
      total(fixture, half(main.total / 2 + more), { marketType: 'first_half_totals', ...firstHalf }),
    ),
    ...PLAYER_PARTS.flatMap((part) =>
      SIDES.flatMap((side) =>
        playersOf(fixture[side]).map((player, index): GameMarket => {
          const share = part.shares[index] ?? 0.1;
          const line = half(usualPoints(fixture, side) * share);
          return {
            question: `${player}: ${part.name} O/U ${line}`,
            groupItemTitle: `${player} ${part.name} O/U ${line}`,
            outcomes: ['Over', 'Under'],
            sports: { marketType: part.type, line },
            isWon: (home, away) => (side === 'home' ? home : away) * share > line,
          };
        }),
      ),
    ),
  ];
}
