import {
  formatPriceCentsWhole,
  formatShareCount,
  formatSignedPercent,
  formatSignedUsd,
  formatUsd,
} from '@/core/figures';
import type { PredictionOrder } from '@/core/markets/account/openOrders';
import { formatComboMultiplier, formatCountdown, formatShortDate } from '@/core/positions/positionTexts';
import type { ComboPositionLeg, PredictionPosition } from '@/core/positions/predictionPosition';
import { setAppLanguage } from '@/ui/language';
import {
  describeLinkedOrders,
  describeOrder,
  getExpiringOrders,
  linkOrdersToPositions,
  orderMatchesPosition,
} from './linkedOrders';
import {
  getComboLegProgress,
  getMoveInCents,
  getPaysIfWin,
  getPositionSettlement,
  groupScoreboardPositions,
  isCollectablePosition,
  isWinningSettledPosition,
  type ScoreboardOptions,
} from './positionGroups';

const NOW = Date.UTC(2026, 4, 5);
const HOUR = 3_600_000;
const at = (hours: number, plusMs = 0) => new Date(NOW + hours * HOUR + plusMs).toISOString();

const position = (fields: Partial<PredictionPosition>) =>
  ({ platform: 'polymarket', status: 'open', potentialPayout: 1, ...fields }) as PredictionPosition;
const combo = (comboLegs: ComboPositionLeg[], fields: Partial<PredictionPosition> = {}) =>
  position({ isCombo: true, comboLegs, ...fields });

describe('positions are grouped', () => {
  const positions = [
    position({ id: 'undated', potentialPayout: 9 }),
    position({ id: 'next week', placedAt: at(24 * 7), potentialPayout: 2 }),
    position({ id: 'in a day', placedAt: at(24) }),
    position({ id: 'just later', placedAt: at(24, 1), potentialPayout: 5 }),
    position({ id: 'past', placedAt: at(-3) }),
    combo([{ status: 'RESOLVED_WIN', endDate: at(1) }], { id: 'decided combo' }),
    combo([{ status: 'OPEN', endDate: at(2) }, { endDate: at(5) }, { endDate: 'soon' }], {
      id: 'running combo',
    }),
    position({ id: 'lost', status: 'resolved', potentialPayout: 0.01 }),
    position({ id: 'won', status: 'pending_redemption', potentialPayout: 0.02 }),
    position({ id: 'won more', status: 'resolved', potentialPayout: 8 }),
  ];
  const group = (options: ScoreboardOptions) =>
    groupScoreboardPositions(positions, { now: NOW, ...options }).map(({ key, positions: own }) => [
      key,
      own.map(({ id }) => id),
    ]);
  const others = [
    ['resolving', ['past', 'running combo', 'in a day']],
    ['settled', ['won more', 'won', 'lost']],
  ];

  test.each<[ScoreboardOptions, string[]]>([
    [{}, ['just later', 'next week', 'undated', 'decided combo']],
    [{ liveSort: 'value' }, ['undated', 'just later', 'next week', 'decided combo']],
    [
      { liveSort: 'value', valueFor: ({ potentialPayout }) => -potentialPayout },
      ['decided combo', 'next week', 'just later', 'undated'],
    ],
  ])('with %j', (options, live) => {
    expect(group(options)).toEqual([['live', live], ...others]);
  });

  test('without empty groups', () => expect(groupScoreboardPositions([])).toEqual([]));
});

test.each<[string, Partial<PredictionPosition>, [string | undefined, boolean, boolean]]>([
  ['a winner', {}, ['won', true, true]],
  ['a cent', { potentialPayout: 0.01 }, ['lost', false, false]],
  [
    'one that can not be redeemed yet',
    { status: 'pending_redemption', redeemable: false },
    ['won', false, false],
  ],
  ['an open one', { status: 'open', redeemable: false }, [undefined, false, false]],
  ['one whose payout is not known', { valueUnavailable: true }, ['won', false, false]],
  ['one without a market', { conditionId: '' }, ['won', false, true]],
  ['a lost combo', { isCombo: true, comboStatus: 'RESOLVED_LOSS' }, ['lost', false, true]],
  [
    "a linked account's",
    { predictionAccount: { kind: 'linked', canRedeem: true } as never },
    ['won', false, true],
  ],
  [
    'one that is redeemed elsewhere',
    { predictionAccount: { kind: 'managed', canRedeem: false } as never },
    ['won', false, false],
  ],
])('%s is won, collectable and a winner: %j', (_, fields, expected) => {
  const settled = position({
    status: 'resolved',
    redeemable: true,
    conditionId: '0xc',
    potentialPayout: 5,
    ...fields,
  });
  expect([
    getPositionSettlement(settled),
    isCollectablePosition(settled),
    isWinningSettledPosition(settled),
  ]).toEqual(expected);
});

test('what a win pays, and how far a price has moved', () => {
  expect(getPaysIfWin(position({ size: 12 }))).toBe(12);
  expect(getPaysIfWin(position({ size: 0 }))).toBeUndefined();
  expect(getPaysIfWin(combo([], { size: 12, comboPotentialPayout: 40 }))).toBe(40);
  expect(getPaysIfWin(combo([], { size: 12 }))).toBeUndefined();
  expect([getMoveInCents(0.57, 0.5), getMoveInCents(0.5, 0), getMoveInCents(undefined, 0.5)]).toEqual([
    7,
    undefined,
    undefined,
  ]);
});

test('a combo that lists fewer legs than it has counts the others as open', () => {
  const comboLegs = ['RESOLVED_WIN', 'RESOLVED_LOSS', 'RESOLVED_VOID'].map((status) => ({ status }));
  expect(getComboLegProgress({ comboLegs, comboLegsTotal: 5 })).toEqual({
    total: 5,
    won: 1,
    lost: 1,
    open: 3,
    segments: ['won', 'lost', 'open', 'open', 'open'],
  });
  expect(getComboLegProgress({}).total).toBe(0);
});

const order = (fields: Partial<PredictionOrder>) =>
  ({
    platform: 'polymarket',
    marketId: 'polymarket:0xC1',
    side: 'buy',
    outcome: 'Yes',
    status: 'open',
    size: 100,
    filledSize: 40,
    price: 0.42,
    ...fields,
  }) as PredictionOrder;

describe('an order belongs to the position that it trades', () => {
  const own = position({ id: 'own', conditionId: '0xc1', outcomeLabel: ' yes', outcomeIndex: 0 });
  const hip4 = position({
    platform: 'hyperliquid',
    marketId: 'e',
    outcomeLabel: 'Yes',
    hip4OutcomeId: 7,
    hip4OutcomeSide: 'YES',
  });
  const hip4Order = {
    platform: 'hyperliquid',
    marketId: 'e',
    hip4OutcomeId: 7,
    hip4OutcomeSide: 'YES',
  } as const;

  test.each<[string, Partial<PredictionOrder>, PredictionPosition, boolean]>([
    ['by the name of its outcome', {}, own, true],
    ['by its number, whatever the name', { outcomeIndex: 1 }, own, false],
    ['not without a name', { outcome: undefined }, { ...own, outcomeLabel: undefined as never }, false],
    ['not in another market', { marketId: 'polymarket:0xc2' }, own, false],
    ['not to a combo', {}, { ...own, isCombo: true }, false],
    ['not without a market', { marketId: 'polymarket:' }, { ...own, conditionId: undefined }, false],
    ['on Hyperliquid by outcome and side', hip4Order, hip4, true],
    ['not on another outcome of the same question', { ...hip4Order, hip4OutcomeId: 8 }, hip4, false],
    ['not on the other side', { ...hip4Order, hip4OutcomeSide: 'NO' }, hip4, false],
    ['not by a missing outcome', { platform: 'hyperliquid' }, position({ platform: 'hyperliquid' }), false],
  ])('%s', (_, fields, held, expected) => expect(orderMatchesPosition(order(fields), held)).toBe(expected));

  test('as long as both are open', () => {
    const orders = [
      order({ id: 'pending', status: 'pending' }),
      order({ id: 'filled', status: 'filled' }),
      order({ id: 'other', outcomeIndex: 1 }),
      order({ id: 'second' }),
    ];
    const idsOf = (some: PredictionOrder[] = []) => some.map(({ id }) => id);
    const links = linkOrdersToPositions([{ ...own, id: 'over', status: 'resolved' }, own], orders);
    expect([[...links.byPosition.keys()], idsOf(links.byPosition.get('own')), idsOf(links.unlinked)]).toEqual(
      [['own'], ['pending', 'second'], ['other']],
    );
  });
});

test('the open orders that end soon, the first to end first', () => {
  const orders = [24, 2, 0, 25].map((hours) => order({ id: `${hours}`, expiresAt: at(hours) }));
  const others = [order({}), order({ expiresAt: at(1), status: 'pending' })];
  expect(getExpiringOrders([...orders, ...others], NOW)).toEqual([
    { order: orders[1], expiresAt: NOW + 2 * HOUR },
    { order: orders[0], expiresAt: NOW + 24 * HOUR },
  ]);
});

test('orders in words', () => {
  expect(describeOrder(order({}))).toBe('Buy 60 Yes at 42¢');
  expect(describeOrder(order({ side: 'sell', filledSize: 140, outcome: '' }))).toBe('Sell 0 at 42¢');
  expect(describeOrder(order({ side: '', size: Number.NaN, price: Number.NaN }))).toBe('Order — Yes at —');
  expect(describeLinkedOrders([order({})], true)).toBe('1 open order · Buy •••• Yes at 42¢');
  expect([[], [order({})], [order({}), order({})]].map((orders) => describeLinkedOrders(orders))).toEqual([
    undefined,
    '1 open order · Buy 60 Yes at 42¢',
    '2 open orders · Buy 60 Yes at 42¢',
  ]);
});

test('an order names its outcome in the person’s language', async () => {
  await setAppLanguage('es');
  expect(describeOrder(order({}))).toBe('Comprar 60 Sí a 42¢');
  await setAppLanguage('en');
});

test.each<[string, unknown[], unknown[]]>([
  [
    'signed money',
    [1234.5, -1234.5, -0.004, undefined].map((one) => formatSignedUsd(one)),
    ['+$1,234.50', '−$1,234.50', '$0.00', '$0.00'],
  ],
  ['money', [formatUsd(-3.2), formatUsd(null)], ['−$3.20', '—']],
  [
    'percent',
    [
      formatSignedPercent(12.34),
      formatSignedPercent(-4),
      formatSignedPercent(-0.04),
      formatSignedPercent(0.4, 0),
      formatSignedPercent(Number.NaN),
    ],
    ['+12.3%', '−4.0%', '0.0%', '0%', undefined],
  ],
  [
    'prices and shares',
    [
      formatPriceCentsWhole(0.456),
      formatPriceCentsWhole(null),
      formatShareCount(1234.567),
      formatShareCount(undefined),
    ],
    ['46¢', '—', '1,234.57', '—'],
  ],
  [
    'time left',
    [0, 30_000, 119_999, HOUR, 23 * HOUR + 5 * 60_000, 24 * HOUR, undefined].map(formatCountdown),
    [undefined, '1m', '1m', '1h 0m', '23h 5m', '1d 0h', undefined],
  ],
  [
    'dates',
    [formatShortDate(new Date(2026, 0, 5, 12).getTime()), formatShortDate(undefined)],
    ['Jan 5', undefined],
  ],
  ['multipliers', [3.25, 9.999, 10, 0].map(formatComboMultiplier), ['3.25x', '10.00x', '10.0x', undefined]],
])('%s in words', (_, texts, expected) => expect(texts).toEqual(expected));
