import {
  getPositionMatchup,
  getPositionPresentation,
  positionMoney,
  positionShares,
  shouldDisplayComboPosition,
} from './presentation';

const held = { size: 10, stake: 5, potentialPayout: 6, curPrice: 0.6 };

test.each<[string, object, number | undefined, object]>([
  ['a live price', held, 0.7, { value: 7, pnl: 2, pnlPercent: 40 }],
  ['a live price of 0', held, 0, { value: 0, pnl: -5, pnlPercent: -100 }],
  ['no number as live price', held, Number.NaN, { price: 0.6, value: 6 }],
  ['no price', { ...held, curPrice: undefined }, undefined, { price: undefined, value: 6 }],
  [
    'no price and a guessed value',
    { ...held, curPrice: undefined, valueUnavailable: true },
    undefined,
    { cost: 5, value: undefined, pnl: undefined, pnlPercent: undefined },
  ],
  [
    'a guessed cost',
    { ...held, costUnavailable: true },
    undefined,
    { cost: undefined, value: 6, pnl: undefined, pnlPercent: undefined },
  ],
  ['a cost of 0', { ...held, stake: 0 }, 0.3, { pnl: 3, pnlPercent: undefined }],
])('with %s', (_, position, livePrice, expected) => {
  const figures = getPositionPresentation(position as typeof held, livePrice);
  const rounded = Object.entries(figures).map(([name, figure]) => [
    name,
    figure && Number(figure.toFixed(6)),
  ]);
  expect(Object.fromEntries(rounded)).toMatchObject(expected);
});

test('what is missing is a dash, never 0', () => {
  expect([positionMoney(undefined), positionMoney(0), positionMoney(1234.5)]).toEqual([
    '—',
    '$0.00',
    '$1,234.50',
  ]);
  expect([positionShares(null), positionShares(12.5), positionShares(1234.56789)]).toEqual([
    '—',
    '12.5',
    '1,234.5679',
  ]);
});

test.each([
  ['Spring Open WTA: Ada Lind vs Mia Berg', false, ['Ada Lind', 'Mia Berg', 'Spring Open · WTA', 'WTA']],
  ['atp: Lind VS. Berg', false, ['Lind', 'Berg', 'atp', 'ATP']],
  ['League: Halden vs. Estara', true, ['Halden', 'Estara', 'League', undefined]],
  ['League: Halden vs. Estara', false, ['League: Halden vs. Estara']],
  ['Halden vs Estara', true, ['Halden vs Estara']],
  ['Cup: will Halden beat Estara vs the odds?', true, ['Cup: will Halden beat Estara vs the odds?']],
])(
  '"%s" (sports: %s) is split into its sides only where it is a game',
  (question, isSportsMarket, expected) => {
    const { title, opponent, eventLabel, league } = getPositionMatchup({ question, isSportsMarket });
    expect([title, opponent, eventLabel, league]).toEqual([...expected, ...Array(4 - expected.length)]);
  },
);

test.each([
  ['PARTIAL', '0.005', true],
  ['OPEN', 0.004, false],
  ['open', 5, false],
  ['RESOLVED_WIN', 5, true],
  ['RESOLVED_WIN', 0, false],
  ['RESOLVED_PARTIAL', 5, true],
  ['RESOLVED_LOSS', 5, false],
  ['OPEN', 'many', true],
  [null, null, true],
])('a combo that is %s with %s shares is listed: %s', (status, sharesBalance, expected) => {
  expect(shouldDisplayComboPosition({ status, sharesBalance })).toBe(expected);
});
