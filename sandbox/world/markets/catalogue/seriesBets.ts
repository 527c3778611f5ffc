/*
 * Turns a fixture into the flat list of markets offered on a tennis match or an esports series
 * besides its winner. Both lists start with lines on the whole match, -1.5 for each side and 2.5
 * in total, and go on with the first two sets or maps. The tennis markets leave as the shared
 * builders make them, while the esports ones pass through `about`, which adds what each market is
 * about.
 */
import { ask, type Fixture, type GameMarket, SIDES, spread, titleOf, total, winner } from './gameMarkets.ts';
import type { EsportsPlan } from './worldModel.ts';

/** A match ends when one side has won two sets or maps, so the third may never be played. */
const SURE_PARTS = [1, 2];

/** What there is to bet on in a tennis match besides its winner. */
export function tennisBets(fixture: Fixture): GameMarket[] {
  return [
    ...SIDES.map((side) => spread(fixture, side, -1.5, { marketType: 'tennis_set_handicap', unit: ' sets' })),
    total(fixture, 2.5, { marketType: 'tennis_total_sets', unit: ' sets' }),
    ...SURE_PARTS.flatMap((part) => {
      const type = part === 1 ? 'tennis_first_set' : 'tennis_set';
      const period = `Set ${part} `;
      // A set that goes to a tiebreak ends 7-6, which is 13 games, while 7-5 makes 12 and 6-4
      // makes 10, so the sum alone tells.
      return [
        winner(fixture, { marketType: `${type}_winner`, period, part }),
        ...[8.5, 9.5, 10.5].map((line) =>
          total(fixture, line, { marketType: `${type}_totals`, period, part, unit: ' games' }),
        ),
        ask(
          `${type}_tiebreak`,
          `Set ${part} Tiebreak`,
          `${titleOf(fixture)}: Set ${part} Tiebreak`,
          (home, away) => home + away === 13,
          part,
        ),
      ];
    }),
  ];
}

/**
 * The spreads go by place in `SIDES`: for kills the first side gets -4.5 and the second -8.5.
 */
const USUAL_LINES = {
  kills: { spreads: [-4.5, -8.5], totals: [30.5, 34.5] },
  rounds: { spreads: [-2.5, -5.5], totals: [19.5, 21.5] },
};

/** What there is to bet on in an esports series besides its winner: the series itself, and each map. */
export function esportsBets(fixture: Fixture): GameMarket[] {
  const { name, unit } = fixture.league.parts ?? {};
  // `USUAL_LINES` has no entry for games, so a league that counts them must stop here, or reading
  // `lines.spreads` below would throw.
  if (!name || !unit || unit === 'games') return [];
  const kind = name === 'Map' ? 'map' : 'game';
  const about = (
    market: GameMarket,
    family: EsportsPlan['family'],
    counted: string,
    number: number | null = null,
  ): GameMarket => {
    // Part 2 of a league with maps gives `{ kind: 'map', number: 2 }`; without a number the scope
    // is the whole series.
    const scope = { kind: number === null ? ('series' as const) : kind, number } as const;
    return { ...market, esports: { scope, family, line: market.sports?.line ?? null, unit: counted } };
  };
  return [
    ...SIDES.map((side) =>
      about(
        spread(fixture, side, -1.5, { marketType: 'esports_spreads', unit: ` ${kind}s` }),
        'handicap',
        `${kind}s`,
      ),
    ),
    about(total(fixture, 2.5, { marketType: 'esports_totals', unit: ` ${kind}s` }), 'total', `${kind}s`),
    ...SURE_PARTS.flatMap((part) => {
      const shared = { period: `${name} ${part} `, part };
      const counted = { ...shared, unit: ` ${unit}` };
      const lines = USUAL_LINES[unit];
      return [
        about(winner(fixture, { marketType: `esports_${kind}_winner`, ...shared }), 'winner', unit, part),
        ...SIDES.map((side, index) =>
          about(
            spread(fixture, side, lines.spreads[index] ?? -2.5, {
              marketType: 'esports_spreads',
              ...counted,
            }),
            'handicap',
            unit,
            part,
          ),
        ),
        ...lines.totals.map((line) =>
          about(total(fixture, line, { marketType: 'esports_totals', ...counted }), 'total', unit, part),
        ),
      ];
    }),
  ];
}
