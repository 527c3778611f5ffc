import { aHip4Event } from '@/core/hyperliquid/catalog/hip4Event.fixture';
import { getPriceSourceFromResolution } from '@/core/rounds/assetMetadata';
import { describeTargets } from './Hip4PriceCard';
import { buildHip4Bookmark, getHip4BookmarkRoute } from './hip4Bookmarks';
import { filterPriceMarkets, getAssetOptions, NO_PRICE_FILTERS } from './priceFilters';
import {
  getHip4AssetGroup,
  getHip4PeriodOptions,
  getHip4PriceMarket,
  getHip4SparklinePoints,
  parseHip4OutcomePrice,
  selectHip4MarkPrice,
  selectHip4PriceMarkets,
} from './priceMarket';
import { buildMarketSparklinePath } from './sparklinePath';

type EventFields = NonNullable<Parameters<typeof aHip4Event>[0]>;

const rule = { source: 'template', deadline: null, twapSeconds: null, priceDescription: null } as const;
const above = (threshold: string, underlying = 'BTC', period: string | null = null) =>
  ({ ...rule, kind: 'binary_at_time', underlying, threshold, period }) as const;
const touch = (target: string) => ({ ...rule, kind: 'binary_touch', underlying: 'ETH', target }) as const;
const between = (low: string, high: string) =>
  ({ ...rule, kind: 'scalar', underlying: 'xyz:GOLD', low, high }) as const;
const named = { source: 'legacy', kind: 'categorical', selectionLabel: 'Below' } as const;
const bucket = (thresholds: string, expiry = '20300101-0600') =>
  `class:priceBucket|underlying:SOL|expiry:${expiry}|priceThresholds:${thresholds}`;

const aPriceEvent = (payoff: ReturnType<typeof above>, fields: EventFields = {}) =>
  aHip4Event({ markets: [{ payoff }], ...fields });

describe('an event as a price market', () => {
  test.each<[string, EventFields, unknown[] | undefined]>([
    ['a level at the end', { markets: [{ payoff: above('90000.5') }] }, ['at-expiry', 'BTC', [90000.5]]],
    ['a touch', { markets: [{ payoff: touch('5000') }] }, ['touch', 'ETH', [5000]]],
    ['a scale', { markets: [{ payoff: between('3800', '3900') }] }, ['range', 'xyz:GOLD', [3800, 3900]]],
    [
      'price ranges',
      { markets: [{ payoff: named }, { payoff: named }], description: bucket('90, 100,110') },
      ['range', 'SOL', [90, 100, 110]],
    ],
    ['a winner', {}, undefined],
    ['a question by names', { markets: [{ payoff: named }, { payoff: named }] }, undefined],
    ['a scale without a width', { markets: [{ payoff: between('3900', '3900') }] }, undefined],
    ['a falling scale', { markets: [{ payoff: between('3900', '3800') }] }, undefined],
    ['an unreadable asset', { markets: [{ payoff: above('9', 'a:b:c') }] }, undefined],
    ['an unreadable end', { markets: [{ payoff: above('9') }], endTime: 'soon' }, undefined],
    ...['0', '9e4', '-1', '90,000', ' 9', ''].map((threshold): [string, EventFields, undefined] => [
      `the level "${threshold}"`,
      { markets: [{ payoff: above(threshold) }] },
      undefined,
    ]),
  ])('%s', (_, fields, expected) => {
    const market = getHip4PriceMarket(aHip4Event(fields));
    expect(market ? [market.kind, market.underlying, market.targets] : undefined).toEqual(expected);
  });

  test('it ends when the event does, and when that is not known with its ranges', () => {
    const ends = (endTime: string | null) => {
      const fields = { markets: [{ payoff: named }, {}], description: bucket('1,2'), endTime };
      return getHip4PriceMarket(aHip4Event(fields))?.endTime;
    };
    expect(ends('2029-05-05T00:00:00Z')).toBe(Date.UTC(2029, 4, 5));
    expect(ends(null)).toBe(Date.UTC(2030, 0, 1, 6));
    expect(ends('soon')).toBeUndefined();
  });

  test('the running ones are listed, the next to end first', () => {
    const now = Date.UTC(2029, 0, 1);
    const event = (outcome: number, endTime: string, fraction?: string) =>
      aHip4Event({
        providerEventId: `outcome-${outcome}`,
        endTime,
        markets: [{ outcomeId: outcome, payoff: above('9'), fraction }],
      });
    const events = [
      event(9, '2029-01-03T00:00:00Z'),
      event(12, '2029-01-03T00:00:00Z'),
      event(5, '2029-01-02T00:00:00Z'),
      event(6, '2029-01-01T00:00:00Z'),
      event(7, '2029-01-02T00:00:00Z', '1'),
    ];
    expect(selectHip4PriceMarkets(events, now).map((market) => market.event.id)).toEqual([
      'outcome-5',
      'outcome-12',
      'outcome-9',
    ]);
  });
});

describe('the filters', () => {
  const markets = selectHip4PriceMarkets([
    aPriceEvent(above('1', 'BTC', '1d'), { providerEventId: 'outcome-5' }),
    aPriceEvent(above('2', 'xyz:GOLD', '1w'), { providerEventId: 'outcome-5', endTime: '2030-01-02T00:00Z' }),
    aHip4Event({ markets: [{ payoff: touch('3') }], endTime: '2030-01-03T00:00:00Z' }),
    aPriceEvent(above('4', 'XYZ100', '1d'), { endTime: '2030-01-04T00:00:00Z' }),
  ]);
  const listed = (filters: object) =>
    filterPriceMarkets(markets, { ...NO_PRICE_FILTERS, ...filters }).map(({ targets }) => targets[0]);

  test('offer what there is', () => {
    expect(getHip4PeriodOptions(markets).map(({ label }) => label)).toEqual(['All', 'Daily', '1w']);
    expect(getAssetOptions(markets).map(({ label }) => label)).toEqual([
      'All assets',
      'Crypto',
      'Stocks & indices',
      'Commodities',
      'BTC',
      'GOLD',
      'ETH',
      'XYZ100',
    ]);
  });

  test.each([
    [{}, [1, 2, 3, 4]],
    [{ asset: 'crypto' }, [1, 3]],
    [{ asset: 'xyz:GOLD' }, [2]],
    [{ asset: 'DOGE' }, []],
    [{ kind: 'touch' }, [3]],
    [{ period: '1d', asset: 'stocks' }, [4]],
    [{ period: '4h' }, [1, 2, 3, 4]],
  ])('%j', (filters, expected) => {
    expect(listed(filters)).toEqual(expected);
  });

  test.each([
    ['dex:gold', 'commodities'],
    ['SP500', 'stocks'],
    ['NDX', 'stocks'],
    ['CL', 'commodities'],
    ['EURUSD', 'other'],
    ['WIF', 'other'],
  ])('%s is among %s', (underlying, group) => {
    expect(getHip4AssetGroup(underlying)).toBe(group);
  });
});

test.each([
  [[119_000], '$119,000'],
  [[0.2315], '$0.2315'],
  [[3800, 3850, 4000], '$3,800–$4,000'],
  [[117_500, 120_000], '$117.5K–$120K'],
  [[117_505, 120_000], '$117,505–$120,000'],
])('the targets %j read %s', (targets, text) => {
  expect(describeTargets(targets)).toBe(text);
});

describe('prices', () => {
  test('a chance is a number from 0 to 1, or its text', () => {
    const good = [0.42, '0.42', 0, '1', '0'];
    expect(good.map(parseHip4OutcomePrice)).toEqual([0.42, 0.42, 0, 1, 0]);
    for (const bad of ['1.5', '-0.1', '.5', '', null, undefined, 1.01, Number.NaN, true]) {
      expect(parseHip4OutcomePrice(bad)).toBeNaN();
    }
  });

  test('a mark price is found however the dex is spelled, and only when it is one', () => {
    const contexts = { 'XYZ:GOLD': { markPx: 3870 }, ETH: { markPx: 0 }, SOL: {} };
    const marks = [' xyz:GOLD ', 'ETH', 'SOL', 'BTC', '', null].map((symbol) =>
      selectHip4MarkPrice(contexts, symbol),
    );
    expect(marks).toEqual([3870, null, null, null, null, null]);
  });

  test('a sparkline has the latest closes of its own market', () => {
    const candle = { s: 'xyz:GOLD', i: '1m', t: 3, c: '30' };
    const candles = [
      candle,
      { ...candle, t: 1, c: '10' },
      { ...candle, t: 2, c: 20 },
      { ...candle, t: 4, c: '0' },
      { ...candle, s: 'BTC' },
      { ...candle, i: '1h' },
    ];
    expect(getHip4SparklinePoints(candles, 'XYZ:gold', '1m', 2)).toEqual([
      { timestampMs: 2, price: 20 },
      { timestampMs: 3, price: 30 },
    ]);
    expect(getHip4SparklinePoints(undefined, 'BTC')).toEqual([]);
  });

  test.each([
    [[60_000, 2, 0, 1], 'M 0.0 24.0 L 72.0 0.0'],
    [[0, 5, 9, 5], 'M 0.0 12.0 L 72.0 12.0'],
    [[0, 5], null],
    [[7, 5, 7, 6], null],
    [[0, 0, 1, -1], null],
  ])('the line through %j', (numbers, expected) => {
    const points = numbers.flatMap((timestampMs, index) =>
      index % 2 === 0 ? [{ timestampMs, price: numbers[index + 1] ?? 0 }] : [],
    );
    expect(buildMarketSparklinePath(points, 72, 24)).toBe(expected);
  });

  test.each([
    ['https://DATA.chain.link/streams/btc-usd', 'chainlink'],
    ['https://www.binance.com/en/trade/BTC_USDT', 'binance'],
    ['https://example.com', undefined],
    [null, undefined],
  ])('%s is decided by %s', (address, source) => {
    expect(getPriceSourceFromResolution(address)).toBe(source);
  });
});

test('a bookmark leads back to the event and its first open outcome', () => {
  const event = aHip4Event({ markets: [{ payoff: named, fraction: '0' }, {}], description: bucket('1,2') });
  const market = getHip4PriceMarket(event);
  const bookmark = market && buildHip4Bookmark(market, 'sol.svg');
  expect(bookmark).toEqual({
    id: 'hyperliquid:question-2',
    type: 'market',
    source: 'prediction',
    slug: 'question-2',
    title: 'Winner',
    subtitle: 'Hyperliquid',
    imageUrl: 'sol.svg',
    meta: { hip4EventId: 'question-2', hip4OutcomeId: 6 },
  });
  const route = (hip4EventId: string, hip4OutcomeId?: number) =>
    getHip4BookmarkRoute({ meta: { hip4EventId, hip4OutcomeId } })?.params;
  expect(route('question-2', 6)).toEqual({ eventId: 'question-2', outcomeId: '6' });
  expect(route('question-7', -1)).toEqual({ eventId: 'question-7' });
  expect(route('question-7/../x')).toBeUndefined();
  expect(getHip4BookmarkRoute({})).toBeNull();
});
