import { setOnline } from '@test/network';
import { renderAppHook } from '@test/renderAppHook';
import type { ConnectedSandbox } from '@test/sandbox';
import { startTestApp } from '@test/testApp';
import { act, waitFor } from '@testing-library/react';
import type { PredictionFeedSource } from '@/core/markets/categories/feedSource';
import { predictionEventMatchesTheme } from '@/core/markets/categories/themes';
import { discoveryClient, getPredictionsClient } from '@/core/predictions/predictionsClient';
import { queryClient } from '@/core/query';
import { marketFeedCacheFor } from '@/core/sdk/caches/readCaches';
import { getPredictionEventFeedInfiniteQueryOptions, usePredictionEventFeed } from './eventFeedQuery';
import { gatherFeedEvents } from './feedItems';
import { getPredictionForYouInfiniteQueryOptions, usePredictionForYouFeed } from './forYouFeed';
import { useMarketFeed } from './useMarketFeed';

let sandbox: ConnectedSandbox;
beforeEach(async () => {
  ({ sandbox } = await startTestApp({ user: 'guest' }));
});
afterEach(() => jest.restoreAllMocks());

const popular: PredictionFeedSource = { type: 'system', id: 'popular' };
const load = (source: PredictionFeedSource, pages: number) =>
  queryClient.infiniteQuery({
    ...getPredictionEventFeedInfiniteQueryOptions(source, 12, true),
    pages,
    staleTime: 0,
  });
/** What is in memory is gone, what is on the device is there. */
const restart = () => queryClient.clear();
const refuse = (status: number, path: string) =>
  sandbox.faults.add({ kind: 'error', status, path, body: {}, times: Number.POSITIVE_INFINITY });

test('a feed goes on page by page and shows no event twice', async () => {
  const { pages } = await load(popular, 5);
  expect(pages).toHaveLength(5);
  const events = gatherFeedEvents(pages);
  expect(events.length).toBeGreaterThan(30);
  // Two games of one series share a title.
  const names = events.map(({ title, variantData }) => `${title} ${variantData?.gameId ?? ''}`);
  expect(new Set(names).size).toBe(events.length);
  expect(events[0]?.markets[0]?.comboEligibility).toBeDefined();
});

test('a theme is gathered from several large pages of the backend, at most five at a time', async () => {
  const theme = 'temperature';
  const listEvents = discoveryClient.listEvents.bind(discoveryClient);
  // Smaller pages than asked for, so that the world's few events fill several.
  const asked = jest
    .spyOn(discoveryClient, 'listEvents')
    .mockImplementation((params) => listEvents({ ...params, limit: 10 }));
  const { pages } = await load({ type: 'theme', theme }, 2);
  expect(asked.mock.calls.map(([params]) => params?.limit)).toEqual(Array(10).fill(100));
  const found = pages.flatMap(({ events }) => events);
  expect(found.length).toBeGreaterThan(0);
  expect(found.every((event) => predictionEventMatchesTheme(event, theme))).toBe(true);
  expect(new Set(asked.mock.calls.map(([params]) => params?.cursor)).size).toBe(10);

  asked.mockClear();
  const unknown = await load({ type: 'theme', theme: 'newer than this app' as never }, 1);
  expect(unknown.pages[0]).toMatchObject({ events: [], hasMore: true });
});

test('the saved first page shows at once on the next start, and goes on from its place', async () => {
  const [first] = (await load(popular, 2)).pages;
  restart();
  const asked = jest.spyOn(discoveryClient, 'listEvents');
  const { result, firstResult } = await renderAppHook(() => usePredictionEventFeed({ source: popular }));
  expect(firstResult.data?.pages).toEqual([first]);
  expect(firstResult.isFetching).toBe(false);
  await result.current.fetchNextPage();
  await waitFor(() => expect(result.current.data?.pages).toHaveLength(2));
  expect(asked.mock.calls.map(([params]) => params?.cursor)).toEqual([first?.cursor]);
});

test.each([
  [403, false],
  [500, true],
])('after a refresh that fails with %d the saved page is kept: %p', async (status, isKept) => {
  await load(popular, 1);
  refuse(status, '/api/v1/events');
  const options = { ...getPredictionEventFeedInfiniteQueryOptions(popular, 12, true), retry: false };
  await expect(queryClient.infiniteQuery({ ...options, staleTime: 0 })).rejects.toMatchObject({ status });
  expect(marketFeedCacheFor('popular').read(options.queryKey) !== undefined).toBe(isKept);
});

test('another day is another feed of what ends today', async () => {
  jest.useFakeTimers({ now: Date.parse('2026-03-02T23:59:00Z') });
  const source: PredictionFeedSource = { type: 'system', id: 'expiring-today' };
  const { result, rerender } = await renderAppHook(() => usePredictionEventFeed({ source, enabled: false }));
  expect(result.current.data).toBeUndefined();
  jest.setSystemTime(Date.parse('2026-03-03T00:00:00Z'));
  rerender();
  jest.useRealTimers();
  const days = queryClient
    .getQueryCache()
    .getAll()
    .map(({ queryKey }) => queryKey.at(-1));
  expect(days).toEqual(['2026-03-02', '2026-03-03']);
});

test('a feed that is looked at is read again every two minutes, and less often once many pages are open', async () => {
  const polls = jest.spyOn(globalThis, 'setInterval');
  const waits = () => polls.mock.calls.flatMap(([, ms = 0]) => (ms >= 120_000 ? [ms] : []));
  const { result } = await renderAppHook(() => useMarketFeed({ source: popular, isActive: true }));
  await waitFor(() => expect(result.current.events.length).toBeGreaterThan(0));
  expect(waits().at(-1)).toBe(120_000);
  for (let page = 2; page <= 4; page += 1) {
    const before = result.current.events.length;
    act(() => result.current.loadMore());
    await waitFor(() => expect(result.current.events.length).toBeGreaterThan(before));
  }
  expect(waits().at(-1)).toBeGreaterThan(120_000);
});

test('a wish for more waits for a refresh; a refresh that fails takes nothing away', async () => {
  const { result } = await renderAppHook(() => useMarketFeed({ source: popular, isActive: true }));
  const count = () => result.current.events.length;
  await waitFor(() => expect(count()).toBeGreaterThan(0));
  const onePage = count();
  act(() => result.current.refresh());
  expect(result.current.isRefreshing).toBe(true);
  act(() => result.current.loadMore());
  await waitFor(() => expect(count()).toBeGreaterThan(onePage));
  const twoPages = count();

  const recover = refuse(404, '/api/v1/events');
  act(() => result.current.refresh());
  await waitFor(() => expect(result.current.hasFailed).toBe(true));
  expect(count()).toBe(twoPages);
  recover();
  act(() => result.current.refresh());
  await waitFor(() => expect(count()).toBe(onePage));
  expect(result.current.hasFailed).toBe(false);
});

test('a list that ends for want of a network says so, and goes on by itself', async () => {
  const { result } = await renderAppHook(() => useMarketFeed({ source: popular, isActive: true }));
  await waitFor(() => expect(result.current.events.length).toBeGreaterThan(0));
  const onePage = result.current.events.length;
  expect(result.current.hasFailedToGoOn).toBe(false);
  act(() => setOnline(false));
  act(() => result.current.loadMore());
  await waitFor(() => expect(result.current.hasFailedToGoOn).toBe(true));
  act(() => setOnline(true));
  await waitFor(() => expect(result.current.events.length).toBeGreaterThan(onePage));
  expect(result.current.hasFailedToGoOn).toBe(false);
});

test('a feed that is not on screen turns no page, and one that is asks for it once', async () => {
  const asked = jest.spyOn(discoveryClient, 'listEvents');
  const { result, rerender } = await renderAppHook(
    (isActive: boolean) => useMarketFeed({ source: popular, isActive }),
    { initialProps: false },
  );
  const count = () => result.current.events.length;
  await waitFor(() => expect(count()).toBeGreaterThan(0));
  const onePage = count();
  // A list without a height is always at its end.
  act(() => result.current.loadMore());
  expect([result.current.isLoadingMore, asked.mock.calls.length]).toEqual([false, 1]);

  rerender(true);
  act(() => {
    result.current.loadMore();
    result.current.loadMore();
  });
  await waitFor(() => expect(count()).toBeGreaterThan(onePage));
  const cursors = asked.mock.calls.map(([params]) => params?.cursor);
  expect(cursors).toEqual([undefined, expect.any(String)]);
  asked.mockRestore();
});

test('a refresh asks anew at once, also while a later page is late', async () => {
  const { result } = await renderAppHook(() => useMarketFeed({ source: popular, isActive: true }));
  await waitFor(() => expect(result.current.events.length).toBeGreaterThan(0));
  sandbox.faults.add({ kind: 'late', delayMs: 30_000, path: '/api/v1/events' });
  act(() => result.current.loadMore());
  await waitFor(() => expect(result.current.isLoadingMore).toBe(true));
  const asked = jest.spyOn(discoveryClient, 'listEvents');
  act(() => result.current.refresh());
  expect(result.current.isRefreshing).toBe(true);
  await waitFor(() => expect(result.current.isRefreshing).toBe(false));
  expect(asked.mock.calls[0]?.[0]).not.toHaveProperty('cursor');
});

describe('For You', () => {
  const profile = {
    onboardingStatus: 'completed',
    categorySlugs: ['crypto'],
    subtopicSlugs: [],
    excludedTopicSlugs: [],
  };
  const { onboardingStatus, ...explicitPreferences } = profile;
  const guest = { scope: 'guest', profile };

  test('sends a guest’s interests, never those of an account, and stays in one run of the feed', async () => {
    const asked = jest.spyOn(getPredictionsClient(), 'getPredictionForYou');
    const options = getPredictionForYouInfiniteQueryOptions({ ...guest, includeCombos: true });
    const { pages } = await queryClient.infiniteQuery({ ...options, pages: 2 });
    const { cursor, feedSessionId } = pages[0] ?? {};
    const request = { limit: 12, includeCombos: true };
    expect(asked.mock.calls).toEqual([
      [{ ...request, explicitPreferences }],
      [{ ...request, cursor, feedSessionId, explicitPreferences }],
    ]);
    expect(feedSessionId).toBeTruthy();
    expect(pages[1]?.events[0]?.__forYouTracking).toMatchObject({ feedSessionId, rank: 13 });

    await queryClient.infiniteQuery(getPredictionForYouInfiniteQueryOptions({ scope: 'user:ada', profile }));
    expect(asked).toHaveBeenLastCalledWith({ limit: 12 });
  });

  test('the saved page is marked stale, reports nothing, and is asked for anew at once', async () => {
    const open = () => renderAppHook(() => usePredictionForYouFeed(guest));
    const { result: before } = await open();
    await waitFor(() => expect(before.current.data).toBeDefined());
    const [fresh] = before.current.data?.pages ?? [];
    expect(fresh).toMatchObject({ stale: false, hasMore: true, personalizationState: 'personalized' });

    restart();
    const { result: after, firstResult } = await open();
    const [saved] = firstResult.data?.pages ?? [];
    expect(saved).toMatchObject({ stale: true, hasMore: false, cursor: null, feedSessionId: '' });
    expect(saved?.events.map(({ id }) => id)).toEqual(fresh?.events.map(({ id }) => id));
    expect(saved?.events[0]?.__forYouTracking).toMatchObject({
      feedSessionId: '',
      trackingToken: '',
      reasonCodes: ['preferred_category'],
    });
    expect(firstResult.isFetching).toBe(true);
    await waitFor(() => expect(after.current.data?.pages[0]?.stale).toBe(false));
  });

  test('without a network it shows what was trending lately', async () => {
    await load(popular, 1);
    restart();
    setOnline(false);
    const forYou = { scope: 'user:ada', profile: undefined };
    const { result } = await renderAppHook(() => useMarketFeed({ source: popular, forYou, isActive: true }));
    await waitFor(() => expect(result.current).toMatchObject({ isFallback: true, isLoading: false }));
    expect(result.current.events.length).toBeGreaterThan(0);
    // Nobody has looked whether something matches.
    expect(result.current.hasNoMatches).toBe(false);
    setOnline(true);
  });
});
