import {
  buildPredictionEventFeedQueryConfig,
  getFeedCacheId,
  type PredictionFeedSource,
} from '@/core/markets/categories/feedSource';
import { aMarket, anEvent } from '@/core/markets/market.fixture';
import { getScrollZone } from '@/frame/tabs/useFeedScroll';
import { holdRowOrder } from '@/ui/lists/useStableRows';
import { dedupePredictionEvents } from './dedupePredictionEvents';
import { gatherFeedEvents } from './feedItems';
import { type ForYouTracking, resolvePredictionForYouPage } from './forYouFeed';
import {
  type Hip4DiscoveryEvent,
  mergeHip4DiscoveryEvents,
  selectHip4DiscoveryEvents,
} from './hip4Discovery';

const ids = (events: readonly { id: string }[] | undefined) => events?.map(({ id }) => id);

test.each<[PredictionFeedSource, string, object]>([
  [{ type: 'system', id: 'popular' }, 'popular', { sort: 'volume24h', limit: 12 }],
  [{ type: 'system', id: 'newest' }, 'newest', { sort: 'newest', limit: 12 }],
  [
    { type: 'system', id: 'expiring-today' },
    'expiring-today',
    {
      sort: 'endDate',
      // Still the day before in New York.
      endDateMin: '2026-03-03T01:00:00.000Z',
      endDateMax: '2026-03-03T23:59:59.999Z',
      limit: 12,
    },
  ],
  [{ type: 'tag', category: 'crypto' }, 'tag.crypto', { sort: 'volume24h', category: 'crypto', limit: 12 }],
  [{ type: 'theme', theme: 'mentions' }, 'theme.mentions', { sort: 'volume24h', limit: 100 }],
  [
    { type: 'tag', category: 'crypto', chosen: { platform: ['polymarket'], sort: 'newest' } },
    'chosen',
    { platform: ['polymarket'], sort: 'newest', category: 'crypto', limit: 12 },
  ],
])('the feed %j is kept as "%s" and asks for %j', (source, cacheId, params) => {
  expect(getFeedCacheId(source)).toBe(cacheId);
  const now = new Date('2026-03-02T20:00:00-05:00');
  const { listParams } = buildPredictionEventFeedQueryConfig(source, 12, now);
  expect(listParams).toEqual({ status: 'active', ...params });
  const next = buildPredictionEventFeedQueryConfig(source, 12, now, 'next', true).listParams;
  expect(next).toEqual({ includeCombos: true, status: 'active', ...params, cursor: 'next' });
});

test('listings of one event become one, at the first place, with the most markets', () => {
  const two = { markets: [aMarket(), aMarket()] };
  const events = [
    anEvent({ id: 'short', title: 'Fed decision in March' }),
    anEvent({ id: 'other', title: 'Nevermore markets' }),
    anEvent({ id: 'long', title: 'Fed Decision in March? — More Markets', platform: undefined, ...two }),
    anEvent({ id: 'as long', title: 'fed decision in march more-market', ...two }),
    anEvent({ id: 'by slug', title: '???', slug: 'nevermore' }),
    anEvent({ id: '', title: '', slug: '' }),
    anEvent({ id: 'hyperliquid:1', title: 'BTC today', platform: 'hyperliquid' }),
    anEvent({ id: 'hyperliquid:2', title: 'BTC today', platform: 'hyperliquid' }),
  ];
  expect(ids(dedupePredictionEvents(events))).toEqual([
    'long',
    'other',
    'by slug',
    'hyperliquid:1',
    'hyperliquid:2',
  ]);
  const game = (id: string, gameId: string) =>
    anEvent({ id, title: 'Owls vs. Kings', variant: 'sports', variantData: { gameId } });
  const series = [game('first', '1'), game('second', '2'), game('again', '2')];
  expect(ids(dedupePredictionEvents(series))).toEqual(['first', 'second']);
});

test('over all pages each event stands once, only if it can be traded, and stays the same object', () => {
  const closed = aMarket({ status: 'closed' });
  const trimmed = anEvent({ id: 'b', title: 'B', markets: [aMarket(), closed] });
  const pages = [
    { events: [anEvent({ id: 'a', title: 'A' }), trimmed] },
    { events: [anEvent({ id: 'a2', title: 'A' }), anEvent({ id: 'b', title: 'B, renamed' })] },
    { events: [anEvent({ id: 'c', markets: [closed] }), anEvent({ id: 'd', platform: 'kalshi' })] },
  ];
  const first = gatherFeedEvents(pages);
  expect(ids(first)).toEqual(['a', 'b']);
  expect(first[1]?.markets).toHaveLength(1);
  const again = gatherFeedEvents([...pages, { events: [anEvent({ id: 'e', title: 'E' })] }]);
  expect(again[0]).toBe(first[0]);
  expect(again[1]).toBe(first[1]);
});

test.each([
  ['personalized', ['preferred_category', 'trending', 'based_on_activity'], ['0', '2'], false],
  ['personalized', ['trending', 'trending', 'new'], ['popular'], true],
  ['cold_start', ['preferred_category', 'preferred_subtopic', 'trending'], ['popular'], true],
])('a "%s" page with %j shows %j', (personalizationState, reasons, shown, isFallback) => {
  const tracking = (reason: string) => ({ reasonCodes: [reason] }) as ForYouTracking;
  const events = reasons.map((reason, id) => ({
    ...anEvent({ id: `${id}` }),
    __forYouTracking: tracking(reason),
  }));
  const trendingPage = { cursor: 'trending', events: [anEvent({ id: 'popular' })], hasMore: false };
  const personalizedPage = { cursor: 'personal', events, hasMore: true, personalizationState };
  const page = resolvePredictionForYouPage({ personalizedPage, trendingPage });
  expect(ids(page?.events)).toEqual(shown);
  expect(page).toMatchObject(
    isFallback
      ? { cursor: 'trending', hasMore: false, isFallback }
      : { cursor: 'personal', hasMore: true, isFallback },
  );
});

test.each([
  ['what is new above waits', 'abc', 'xabc', {}, 'abc'],
  ['a next page follows at once', 'abc', 'abcde', {}, 'abcde'],
  ['another order waits', 'abc', 'cba', {}, 'abc'],
  ['what is gone leaves', 'abc', 'ac', {}, 'ac'],
  ['what is gone may stay', 'abc', 'ac', { keepMissing: true }, 'abc'],
  [
    'what was removed leaves all the same',
    'abc',
    'ac',
    { keepMissing: true, droppedIds: new Set('b') },
    'ac',
  ],
  ['nothing is left to hold', 'ab', 'xy', {}, 'xy'],
  ['everything may be held', 'ab', 'xy', { keepMissing: true }, 'ab'],
  ['only what follows the last known row is added', 'ab', 'axby', {}, 'aby'],
  ['an empty list takes everything', '', 'ab', {}, 'ab'],
])('rows stay in place: %s', (_name, held, fresh, options, shown) => {
  expect(holdRowOrder([...held], [...fresh], options).join('')).toBe(shown);
});

describe('events of the HIP-4 catalogue', () => {
  const now = Date.parse('2026-03-02T12:00:00Z');
  const hip4 = (id: string, totalVolume24h: number, fields: Partial<Hip4DiscoveryEvent> = {}) => ({
    id,
    totalVolume24h,
    markets: [{ outcomeId: 1, yesPrice: Number.NaN, noPrice: 0.4 }],
    settledOutcomeIds: [],
    ...fields,
  });
  const toUnifiedEvent = ({ id, totalVolume24h }: Hip4DiscoveryEvent) =>
    anEvent({ id, platform: 'hyperliquid', volume24h: totalVolume24h });
  const feed = (...volumes: unknown[]) =>
    volumes.map((volume, index) =>
      anEvent({ id: `${index}`, title: `${index}`, volume24h: volume as number }),
    );

  test('only open ones with a price, a trade and time left are shown, busiest first', () => {
    const events = [
      hip4('b', 5),
      hip4('a', 5),
      hip4('quiet', 0),
      hip4('settled', 9, { settledOutcomeIds: [1] }),
      hip4('unpriced', 9, { markets: [{ outcomeId: 1, yesPrice: 0, noPrice: Number.NaN }] }),
      hip4('over', 9, { endDate: '2026-03-02T12:00:00Z' }),
      hip4('price', 9, { type: 'priceBinary', priceBinary: {} }),
      hip4('odd end', 7, { endDate: 'soon' }),
      hip4('last', 1),
    ];
    expect(ids(selectHip4DiscoveryEvents(events, { now }))).toEqual(['odd end', 'a', 'b']);
    expect(selectHip4DiscoveryEvents(events, { now, limit: -1 })).toEqual([]);
    expect(selectHip4DiscoveryEvents(undefined)).toEqual([]);
  });

  const many = ['w', 'x', 'y', 'z'].map((id, index) => hip4(id, 400 - index * 100));
  test.each([
    ['personal', feed(1, 2, 3, 4, 5, 6, 7), { personalized: true, hasMore: true }, '012w345x6y'],
    ['short personal', feed(1, 2), { personalized: true, hasMore: true }, '01wxy'],
    ['busiest first, more to come', feed(900, '250', 350), { hasMore: true }, '0w2x1'],
    ['busiest first, complete', feed(900, 'unknown'), { hasMore: false }, '0wxyz1'],
  ])('they find their places in a feed: %s', (_name, events, options, order) => {
    const merged = mergeHip4DiscoveryEvents(events, many, { ...options, toUnifiedEvent });
    expect(ids(merged)?.join('')).toBe(order);
  });

  test('without any, the feed stays as it came', () => {
    const events = feed(1, 1);
    expect(mergeHip4DiscoveryEvents(events, [hip4('quiet', 0)], { hasMore: false, toUnifiedEvent })).toBe(
      events,
    );
  });
});

test.each([
  [32, 0, 0],
  [33, 0, 1],
  [150, 120, 1],
  [161, 120, 2],
  [161, 300, 1],
  [301, 300, 2],
])('scrolled by %d, a feed with a header of %d is in zone %d', (offset, headerHeight, zone) => {
  expect(getScrollZone(offset, headerHeight)).toBe(zone);
});
