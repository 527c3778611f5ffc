import { setOnline } from '@test/network';
import { renderApp } from '@test/renderApp';
import type { ConnectedSandbox } from '@test/sandbox';
import { startTestApp } from '@test/testApp';
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { aMarket, anEvent } from '@/core/markets/market.fixture';
import { getPredictionsClient } from '@/core/predictions/predictionsClient';
import { queryClient } from '@/core/query';
import { getPredictionEventFeedInfiniteQueryOptions } from './eventFeedQuery';
import type { FeedPlace } from './guestPlace';
import { PredictionMarketFeed, type PredictionMarketFeedProps } from './PredictionMarketFeed';

let sandbox: ConnectedSandbox;
beforeEach(async () => {
  ({ sandbox } = await startTestApp({ user: 'guest' }));
  // jsdom lays nothing out; here one row fills the screen.
  jest.spyOn(HTMLElement.prototype, 'clientWidth', 'get').mockReturnValue(390);
  jest.spyOn(HTMLElement.prototype, 'clientHeight', 'get').mockReturnValue(300);
});
afterEach(() => {
  setOnline(true);
  jest.restoreAllMocks();
});

const feed = (fields: Partial<PredictionMarketFeedProps> = {}) => (
  <PredictionMarketFeed
    isActive
    category={{ id: 'trending', source: { type: 'system', id: 'popular' } }}
    onEventPress={jest.fn()}
    {...fields}
  />
);

/** The feed comes into an app that is running, so that a test sees its first frame. */
async function open(fields?: Partial<PredictionMarketFeedProps>) {
  const app = await renderApp(null);
  app.rerender(feed(fields));
  return app;
}

const EVENTS = '/api/v1/events';
const refuse = (times = 1) =>
  sandbox.faults.add({ kind: 'error', status: 404, path: EVENTS, body: {}, times });
const cards = () => screen.queryAllByTestId('prediction.marketFeed.card');
const hasCards = () => waitFor(() => expect(cards().length).toBeGreaterThan(0));
const retry = () => fireEvent.click(screen.getByRole('button', { name: 'Try again' }));

test('placeholders make room for markets; a failed load can be tried again', async () => {
  refuse();
  await open();
  await waitFor(() =>
    expect(screen.getAllByTestId('prediction.marketCard.skeleton').length).toBeGreaterThan(0),
  );
  expect(await screen.findByTestId('prediction.marketFeed.error')).toBeVisible();
  retry();
  await hasCards();
  expect(screen.queryByTestId('prediction.marketFeed.error')).toBeNull();
});

test('without a network it says so, and loads when the network is back', async () => {
  const app = await renderApp(null);
  setOnline(false);
  app.rerender(feed());
  expect(await screen.findByText('You’re offline')).toBeVisible();
  act(() => setOnline(true));
  await hasCards();
});

test('a feed without markets says that there are none', async () => {
  const body = { data: [], cursor: null, hasMore: false };
  sandbox.faults.add({ kind: 'error', status: 200, path: EVENTS, body });
  await open();
  expect(await screen.findByTestId('prediction.marketFeed.empty')).toBeVisible();
});

test('Hyperliquid’s events join a feed that stands already, where they are wanted', async () => {
  const nothing = { id: 'trending', source: { type: 'tag', category: 'no-such-tag' } as const };
  const { rerender } = await open({ category: nothing });
  await screen.findByTestId('prediction.marketFeed.empty');
  expect(cards()).toEqual([]);
  rerender(feed({ category: nothing, hip4Enabled: true }));
  const busiest = 'prediction.marketCard.question-21';
  expect(await screen.findByTestId(busiest, undefined, { timeout: 10_000 })).toBeVisible();
});

test('a record that lacks a part takes no other market with it', async () => {
  const lacking = ['outcomes', 'chain'].map((part) =>
    anEvent({ id: part, title: part, markets: [{ ...aMarket(), [part]: null }] }),
  );
  const half = anEvent({ id: 'half', title: 'Half', markets: [aMarket(), { id: 'lost' } as never] });
  const data = [null, { id: 'polymarket:e0', title: 'No more' }, ...lacking, half];
  sandbox.faults.add({ kind: 'error', status: 200, path: EVENTS, body: { data, hasMore: false } });
  await open();
  await hasCards();
  expect(screen.getAllByRole('link').map(({ textContent }) => textContent)).toEqual(['Half']);
});

test('somebody who comes back finds the row they left, whatever has come above it', async () => {
  const events = ['a', 'b', 'c', 'd', 'e'].map((id) => anEvent({ id, title: id.toUpperCase() }));
  const answer = (data: typeof events) =>
    sandbox.faults.add({ kind: 'error', status: 200, path: EVENTS, body: { data, hasMore: false } });
  let read: () => FeedPlace | undefined = () => undefined;
  const offerPlace = (offered: typeof read) => {
    read = offered;
    return () => undefined;
  };
  answer(events.slice(2));
  const { unmount } = await open({ offerPlace });
  await hasCards();
  const startPlace = read();
  expect(startPlace).toMatchObject({ feed: 'trending', row: 'c' });
  unmount();
  answer(events);
  await act(() => queryClient.refetchQueries({ type: 'all' }));
  await open({ startPlace });
  await hasCards();
  expect(screen.queryByText('A')).toBeNull();
  expect(screen.getByText('C')).toBeInTheDocument();
});

test('a failed refresh keeps the markets and offers another', async () => {
  await open();
  await hasCards();
  refuse();
  await act(() => queryClient.refetchQueries());
  expect(await screen.findByTestId('prediction.marketFeed.refresh-error')).toBeVisible();
  await hasCards();
  retry();
  await waitFor(() => expect(screen.queryByTestId('prediction.marketFeed.refresh-error')).toBeNull());
});

test('what comes first now takes the top of a list that nobody has scrolled', async () => {
  const source = { type: 'system', id: 'popular' } as const;
  await open();
  await hasCards();
  const { queryKey } = getPredictionEventFeedInfiniteQueryOptions(source, 12, true);
  await act(async () => {
    queryClient.setQueryData(queryKey, (data) => {
      const [page] = data?.pages ?? [];
      const [was, ...others] = page?.events ?? [];
      const events = was ? [...others.slice(0, 2), was, ...others.slice(2)] : [];
      return data && page && { ...data, pages: [{ ...page, events }] };
    });
    await new Promise((resolve) => setTimeout(resolve, 400));
  });
  expect(screen.getByTestId('prediction.marketFeed').scrollTop).toBe(0);
});

describe('while somebody reads, newer markets wait', () => {
  const named = (...ids: string[]) => ids.map((id) => anEvent({ id, title: id.toUpperCase() }));
  const answer = (...ids: string[]) =>
    sandbox.faults.add({
      kind: 'error',
      status: 200,
      path: EVENTS,
      body: { data: named(...ids), hasMore: false },
    });
  const touch = (title: string) => {
    fireEvent.mouseDown(screen.getByText(title));
    fireEvent.mouseUp(screen.getByText(title));
  };
  const readAnew = () => act(() => queryClient.refetchQueries({ type: 'active' }));

  test('after a press, until they ask for them', async () => {
    answer('a', 'b', 'c');
    await open();
    await hasCards();
    answer('x', 'a', 'b', 'c');
    await readAnew();
    await screen.findByText('X');
    touch('X');
    answer('y', 'x', 'a', 'b', 'c');
    await readAnew();
    const prompt = await screen.findByTestId('prediction.marketFeed.updates');
    expect(screen.getByText('X')).toBeVisible();
    expect(screen.queryByText('Y')).toBeNull();
    fireEvent.click(prompt);
    await screen.findByText('Y');
  });

  test('but not when they were ranked by other interests, even if somebody reads on meanwhile', async () => {
    const answerFor = (profileRevision: number, ...ids: string[]) => ({
      items: named(...ids).map((event, index) => ({
        event,
        trackingToken: event.id,
        rank: index + 1,
        reasonCodes: ['preferred_category'],
      })),
      nextCursor: null,
      hasMore: false,
      stale: false,
      state: 'personalized',
      feedSessionId: `feed-${profileRevision}`,
      rankingVersion: 'ranking',
      profileRevision,
    });
    const ask = jest.spyOn(getPredictionsClient(), 'getPredictionForYou');
    ask.mockResolvedValue(answerFor(1, 'a', 'b'));
    await open({ forYou: { scope: 'user:ada', profile: undefined } });
    await hasCards();
    touch('A');
    ask.mockResolvedValue(answerFor(1, 'x', 'a', 'b'));
    await readAnew();
    await screen.findByTestId('prediction.marketFeed.updates');
    ask.mockResolvedValue(answerFor(2, 'y', 'a', 'b'));
    await readAnew();
    await screen.findByText('Y');
    expect(screen.queryByTestId('prediction.marketFeed.updates')).toBeNull();
  });
});

test('a personal feed reports what was on screen for a second, also where placeholders stood before', async () => {
  const client = getPredictionsClient();
  const explicitPreferences = { categorySlugs: ['crypto'], subtopicSlugs: [], excludedTopicSlugs: [] };
  const getPredictionForYou = client.getPredictionForYou.bind(client);
  jest.spyOn(client, 'getPredictionForYou').mockImplementation(async (request) => {
    // Longer than the list takes to tell that its placeholders are on screen.
    await new Promise((resolve) => setTimeout(resolve, 400));
    return getPredictionForYou({ ...request, explicitPreferences });
  });
  const report = jest.spyOn(client, 'reportPredictionEngagement').mockResolvedValue({});
  const { unmount } = await open({ forYou: { scope: 'user:ada', profile: undefined } });
  await hasCards();
  expect(screen.queryByTestId('prediction.marketFeed.forYouFallback')).toBeNull();
  await act(() => new Promise((resolve) => setTimeout(resolve, 1100)));
  unmount();
  await waitFor(() => expect(report).toHaveBeenCalledTimes(1));
  const { events } = report.mock.calls[0]?.[0] ?? {};
  expect(events).toEqual([expect.objectContaining({ type: 'impression', rank: 1 })]);
});
