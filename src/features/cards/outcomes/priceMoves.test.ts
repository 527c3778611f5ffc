import {
  formatCompactOutcomeChange,
  getOutcomeMoveLine,
  getOutcomePriceChanges,
  type MarketChange,
  withLiveMoves,
} from './priceMoves';

const changes = (markets: MarketChange[], outcomes: object[], fallback?: MarketChange) => [
  ...getOutcomePriceChanges(
    markets,
    outcomes.map((outcome, place) => ({ id: String(place), ...outcome })),
    fallback,
  ).values(),
];
const market = { id: 'm', conditionId: '0xc', oneDayPriceChange: 0.04 };

test("a change belongs to the market's first outcome, wherever the card shows it", () => {
  expect(changes([market], [{ marketId: 'm' }, { conditionId: '0xc' }])).toEqual([0.04, -0.04]);
  const sorted = [
    { marketId: 'm', outcomeIndex: 1 },
    { marketId: 'm', outcomeIndex: 0 },
  ];
  expect(changes([market], sorted)).toEqual([-0.04, 0.04]);
  expect(changes([market], [{ marketId: 'm' }, { marketId: 'm' }, { marketId: 'm' }])).toEqual([
    0.04,
    null,
    null,
  ]);
});

test('the fallback market stands in only where there is no other', () => {
  expect(changes([market], [{ marketId: 'x' }], { oneDayPriceChange: 0.1 })).toEqual([0.1]);
  expect(changes([market, { id: 'n' }], [{ marketId: 'x' }, { marketId: 'n' }], market)).toEqual([
    null,
    null,
  ]);
});

test('moves are told in whole cents', () => {
  const line = (change: unknown) =>
    getOutcomeMoveLine(change as number, { suffix: 'today', flatLabel: '— flat' })?.text;
  expect([0.031, -0.12, 0.005, -0.005, null].map(line)).toEqual([
    '▲ 3¢ today',
    '▼ 12¢ today',
    '▲ 1¢ today',
    '— flat',
    undefined,
  ]);
  expect([-0.12, 0.004].map(formatCompactOutcomeChange)).toEqual([{ label: '▼12', tone: 'down' }, null]);
});

test('a live fall turns the day’s rise round, and an unknown move stays unknown', () => {
  const changes = new Map(Object.entries({ yes: 0.0625, other: null }));
  const pricedAt = (probability: number) => ['yes', 'other'].map((id) => ({ id, probability }));
  const moved = withLiveMoves(changes, pricedAt(0.5), pricedAt(0.25));
  expect(Object.fromEntries(moved)).toEqual({ yes: -0.1875, other: null });
});
