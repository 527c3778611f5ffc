import type { ExchangeOrderbook } from '@/core/hyperliquid/catalog/adaptMarketData';
import { aHip4Event } from '@/core/hyperliquid/catalog/hip4Event.fixture';
import { getHip4PriceMarket, type Hip4PriceMarket } from '../prices/priceMarket';
import { formatBookSize } from './book/bookSize';
import { getDepthWidths } from './book/DepthBars';
import { getBookDepth, getSpread, MOST_LEVELS, normalizeLevels, toSideBook } from './bookLevels';
import {
  formatCompactDollars,
  formatDayChange,
  formatEventPrice,
  formatProbability,
  getOutcomeLabel,
} from './eventTexts';
import { formatTimeToExpiry, isUrgent } from './hero/expiryText';
import { isNoticeable } from './hero/PriceFlash';
import { buildOddsSeries, mirrorSeries, toOddsPoints } from './odds/oddsSeries';
import { pickAssetMarkets } from './overview/Hip4CurrentAssetRail';
import { formatDistance, getUnderlyingName } from './overview/overviewRanges';
import { getPageLayout, listOutcomes, selectMarket } from './pageLayout';
import { findHip4RouteEvent, parseHip4RouteOutcomeId, parseHip4RouteSide } from './routeEvent';
import { getRulesText } from './rulesText';
import { describeOutcomeResult, describeResult, findClosure, getSettledPrices } from './settlement';

test.each([
  [['12', '13'], 12],
  ['7.0', 7],
  [' 7 ', 7],
  ['  ', null],
  [[], null],
  [undefined, null],
  ['-1', null],
  ['1.5', null],
  ['abc', null],
  [String(2 ** 53), null],
])('the outcome in an address %j is %p', (value, outcomeId) => {
  expect(parseHip4RouteOutcomeId(value)).toBe(outcomeId);
});

test('an outcome is found in whatever event lists it, an event by its own id or that of a market', () => {
  const events = [
    aHip4Event({ providerEventId: 'question-2', markets: [{}, {}] }),
    aHip4Event({ providerEventId: 'outcome-9', markets: [{ outcomeId: 9 }] }),
  ];
  const find = (eventId: string, outcomeId: number | null) =>
    findHip4RouteEvent(events, eventId, outcomeId)?.id;
  expect([find('question-2', 6), find('question-2', 9), find('gone', 9)]).toEqual([
    'question-2',
    'outcome-9',
    'outcome-9',
  ]);
  expect([find('question-2', 99), find('gone', null), findHip4RouteEvent(undefined, 'x', 1)]).toEqual([
    undefined,
    undefined,
    null,
  ]);
  expect(find('hyperliquid:outcome-6', null)).toBe('question-2');
  expect([parseHip4RouteSide(['NO', 'YES']), parseHip4RouteSide('no')]).toEqual(['NO', null]);
});

describe('a book', () => {
  test('has the levels that can be traded with, each with all before it', () => {
    const levels = [
      { px: '0.42', sz: '100' },
      null,
      { px: '0', sz: '50' },
      { px: 'x', sz: '5' },
      { price: 0.4, size: 20 },
    ];
    expect(normalizeLevels(levels)).toEqual([
      { price: 0.42, size: 100, total: 100 },
      { price: 0.4, size: 20, total: 120 },
    ]);
    const many = Array.from({ length: 60 }, (_, index) => ({ px: '0.5', sz: index % 2 ? '1' : '0' }));
    expect(normalizeLevels(many)).toHaveLength(MOST_LEVELS);
    expect(normalizeLevels({ px: '1' })).toEqual([]);
  });

  test('is as deep as the dollars that wait on both sides', () => {
    const book = (bid: string, ask: string) =>
      toSideBook({
        levels: [[{ px: bid, sz: '10' }], [{ px: ask, sz: '5' }]],
      } as unknown as ExchangeOrderbook);
    const [yes, no] = [book('0.4', '0.45'), book('0.55', '0.6')];
    expect(getBookDepth(yes, no)).toBeCloseTo(9.5);
    expect(getSpread(yes)).toBeCloseTo(0.05);
    expect(getSpread(toSideBook(undefined))).toBeUndefined();
  });

  test('draws a bar for every row, the longest for the most', () => {
    const levels = (...totals: number[]) => totals.map((total) => ({ price: 0.5, size: 1, total }));
    const widths = getDepthWidths(levels(10, 20, 30), levels(60), 3);
    expect(widths.map(({ yes }) => Math.round(yes * 10) / 10)).toEqual([16.7, 33.3, 50]);
    expect(widths.map(({ no }) => no)).toEqual([100, 16, 16]);
    expect(getDepthWidths([], [], 2)).toMatchObject([
      { yes: 16, no: 16 },
      { yes: 16, no: 16 },
    ]);
  });

  test.each([
    [999.6, '1000'],
    [1000, '1.0K'],
    [1_000_000, '1.0M'],
    [2.5, '2.50'],
    [0.5, '0.5000'],
    [undefined, '--'],
  ])('%p shares are %p', (size, text) => expect(formatBookSize(size)).toBe(text));
});

test('figures, also those that a saved record has lost', () => {
  expect([0.425, 1, null, Number.NaN].map(formatEventPrice)).toEqual(['42.5¢', '100.0¢', '--', '--']);
  expect([2_500_000, 1500, 950, null].map(formatCompactDollars)).toEqual(['$2.5M', '$1.5K', '$950', '--']);
  expect([0.05, 0, -0.012, undefined].map(formatDayChange)).toEqual(['+5.0%', '0.0%', '−1.2%', '--']);
  expect([0.436, null].map(formatProbability)).toEqual(['44%', '--']);
});

test.each([
  ['90 to 95', '$90–$95'],
  ['Below 117,000', 'Below $117,000'],
  ['119000 to 123000.5', '$119,000–$123,000.5'],
  ['0.5 TO 1.25', '$0.5–$1.25'],
  ['Up 15%', 'Up 15%'],
])('the price range %p reads %p, and any other outcome keeps its name', (name, label) => {
  const priceBucket = { underlying: 'BTC', priceThresholds: ['1'], expiry: '', period: null };
  expect(getOutcomeLabel({ priceBucket }, name)).toBe(label);
  expect(getOutcomeLabel({ priceBucket: null }, name)).toBe(name);
  expect(getOutcomeLabel({ priceBucket: null }, 'Lakers to win by 10')).toBe('Lakers to win by 10');
});

test.each([
  [90_061_000, '1d 1h', '1d 1h 1m'],
  [3_725_000, '1h 2m', '1h 2m 5s'],
  [7_200_000, '2h 0m', '2h 0m 0s'],
  [65_000, '1m 5s', '1m 5s'],
  [9000, '0m 9s', '0m 9s'],
  [0, 'Expired', 'Expired'],
  [Number.NaN, '--', '--'],
])('%p ms are %p, or %p', (left, compact, long) => {
  expect([formatTimeToExpiry(left), formatTimeToExpiry(left, true)]).toEqual([compact, long]);
});

test('the last five minutes are urgent, and only a real move flashes', () => {
  expect([300_000, 299_000, 0].map(isUrgent)).toEqual([false, true, false]);
  const moves: [number | undefined, number][] = [
    [undefined, 100],
    [100, 100.05],
    [100.05, 100.2],
    [0, 5],
    [5, 0],
  ];
  expect(moves.map(([last, value]) => isNoticeable(last, value, 0.001))).toEqual([
    false,
    false,
    true,
    false,
    true,
  ]);
});

describe('the odds', () => {
  const market = { outcomeId: 5, yesPrice: 0.3 };
  const build = (points: { time: number; value: number }[], livePrice: number) =>
    buildOddsSeries([{ market, label: 'A', points, livePrice }], 9000)[0];
  const points = [
    { time: 1, value: 0.2 },
    { time: 2, value: 0.25 },
  ];

  test('end in the live price, else in the last known one', () => {
    expect(build(points, 0.4)).toMatchObject({ data: points, value: 0.4, valueLabel: '40%' });
    expect(build(points, Number.NaN)).toMatchObject({ value: 0.25 });
    expect(build([], 0)?.data).toEqual([
      { time: 7200, value: 0.3 },
      { time: 9000, value: 0.3 },
    ]);
    const line = build(points, 0.4);
    expect(line && mirrorSeries(line, 5, 'No', 'red')).toMatchObject({
      id: 'outcome-5-no',
      value: 0.6,
      data: [{ value: 0.8 }, { value: 0.75 }],
    });
  });

  test('leave out candles that are none', () => {
    const candle = (T: number, c: string) => ({ T, c }) as Parameters<typeof toOddsPoints>[0][number];
    expect(toOddsPoints([candle(1000, '0.5'), candle(2000, 'x'), candle(9e6, '1')], 60)).toEqual([
      { time: 1, value: 0.5 },
      { time: 60, value: 1 },
    ]);
  });
});

const price = (underlying: string, threshold: string) =>
  ({
    kind: 'binary_at_time',
    source: 'legacy',
    underlying,
    threshold,
    deadline: null,
    period: null,
    twapSeconds: null,
    priceDescription: null,
  }) as const;

test('the rail has one market for each asset of a kind, the next to end, and this one', () => {
  const ask = (id: number, underlying: string) =>
    getHip4PriceMarket(
      aHip4Event({
        providerEventId: `outcome-${id}`,
        markets: [{ outcomeId: id, payoff: price(underlying, '5') }],
      }),
    ) as Hip4PriceMarket;
  const [btc, eth, laterEth, gold] = [ask(1, 'BTC'), ask(2, 'ETH'), ask(3, 'ETH'), ask(4, 'xyz:GOLD')];
  const idsFor = (current: Hip4PriceMarket) =>
    pickAssetMarkets([btc, eth, laterEth, gold], current).map(({ event }) => event.id);
  expect(idsFor(btc)).toEqual(['outcome-1', 'outcome-2']);
  expect(idsFor(laterEth)).toEqual(['outcome-1', 'outcome-3']);
  expect(idsFor(gold)).toEqual(['outcome-4']);
  expect(['xyz:GOLD', 'btc', 'FOO'].map(getUnderlyingName)).toEqual(['Gold', 'Bitcoin', 'FOO']);
  expect(formatDistance(3848.3, 3860)).toBe('−$11.70 (−0.3%)');
});

describe('the page', () => {
  const chances = (...prices: string[]) => prices.map((yes) => ({ prices: [yes, '0.5'] as const }));

  test('is about the chosen outcome, wherever a fresh catalogue lists it, and else about the likeliest', () => {
    const event = aHip4Event({ markets: chances('0.2', '0.3', '0.5') });
    const turned = { ...event, markets: [...event.markets].reverse() };
    expect([selectMarket(event, 6), selectMarket(turned, 6)].map((one) => one?.outcomeId)).toEqual([6, 6]);
    expect([selectMarket(event, null), selectMarket(event, 99)].map((one) => one?.outcomeId)).toEqual([7, 7]);
    const settled = { ...event, settledOutcomeIds: [7] };
    expect(listOutcomes(settled).map(({ outcomeId }) => outcomeId)).toEqual([6, 5, 7]);
  });

  test('ranks an outcome by its other side where only that has a price', () => {
    const prices = [['0.4', '0.6'] as const, [null, null] as const, [null, '0.3'] as const];
    const event = aHip4Event({ markets: prices.map((pair) => ({ prices: pair })) });
    expect(listOutcomes(event).map(({ outcomeId }) => outcomeId)).toEqual([7, 5, 6]);
  });

  test.each([
    ['a question', { markets: [{}, {}] }, { isSeveral: true, hasOdds: true, hasOverview: false }],
    [
      'a price at the end',
      { markets: [{ payoff: price('BTC', '5') }] },
      { hasOverview: true, hasOdds: false },
    ],
    ['anything else', {}, { isSeveral: false, hasOdds: true, hasLiveLine: false }],
  ])('of %s', (_, fields, layout) => {
    expect(getPageLayout(aHip4Event(fields))).toMatchObject(layout);
  });

  test('tells the rule in words, whatever the description is made of', () => {
    const rule = (description: string, markets = [{}]) => {
      const event = aHip4Event({ description, markets });
      return getRulesText(event, event.markets[0]);
    };
    expect(rule('The jury decides. metadata=category:culture|x:1')).toBe('The jury decides.');
    expect(rule('class:priceBinary|underlying:BTC', [{ payoff: price('BTC', '5') }])).toMatch(
      /^Yes pays \$1 if BTC is above \$5 on /,
    );
    expect(rule('', [{ payoff: price('DOGE', '0.00012345') }])).toMatch(/is above \$0\.00012345 on /);
    expect(rule('')).toBe('Hyperliquid settles this market by its own rules.');
  });
});

describe('a decided outcome', () => {
  const settle = (fraction: string | null) =>
    aHip4Event({ markets: [{ fraction, prices: ['0.97', '0.03'] }] }).markets[0];

  test.each([
    ['1', 'Yes won', 'Came true', { yes: 1, no: 0 }],
    ['0', 'No won', 'Ruled out', { yes: 0, no: 1 }],
    ['0.5', 'Yes paid 50.0¢, No 50.0¢', 'Yes paid 50.0¢, No 50.0¢', { yes: 0.5, no: 0.5 }],
    [null, 'Settled', 'Settled', undefined],
  ])('that pays YES %p', (fraction, result, amongSeveral, prices) => {
    const market = settle(fraction);
    if (!market) throw new Error('The event has a market');
    expect([describeResult(market), describeOutcomeResult(market)]).toEqual([result, amongSeveral]);
    expect(getSettledPrices(market)).toEqual(prices);
  });

  test('and one out of time never trade again; an empty book may fill', () => {
    const event = aHip4Event({ endTime: '2030-01-01T00:00:00Z' });
    const [market] = event.markets;
    expect(findClosure(event, market, Date.parse('2029-01-01'))).toBeUndefined();
    expect(findClosure(event, market, Date.parse('2030-01-01'))).toBe('expired');
    expect(findClosure({ ...event, settledOutcomeIds: [5] }, market, 0)).toBe('settled');
  });
});
