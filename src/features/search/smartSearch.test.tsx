/*
 * Drives the whole search modal against the sandbox backend, from typing to the rows, reports,
 * purchases and recent searches that follow. Faults on the search path make answers late or
 * unreachable, while mishaps set through the sandbox's own endpoint change what the backend
 * answers. Most checks wait for the screen, as answers arrive in their own time. The last test
 * needs no app and checks the filter functions directly.
 */
import '@shopify/flash-list/jestSetup';
import { needMarket } from '@sandbox/world/markets/marketViews.ts';
import { renderApp } from '@test/renderApp';
import type { ConnectedSandbox } from '@test/sandbox';
import { startTestApp } from '@test/testApp';
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import * as tracking from '@/core/analytics/track';
import { useBookmarksStore } from '@/core/markets/bookmarks/bookmarksStore';
import { usePredictionBuyInputActionStore } from '@/features/trade/predictionBuy';
import { applyFilterRecord, getPredictionSmartActiveFilterCount } from './filters/searchFilters';
import { PredictionSmartSearchModal } from './PredictionSmartSearchModal';
import { clearRecentPredictionSearches, getRecentPredictionSearchesSnapshot } from './recents/recentSearches';
import type { PredictionSmartSearchScope } from './searchRoutes';

const PATH = '/api/predictions/search';
const TURNOUT = 'will-turnout-in-the-norlund-election-exceed-70';
const TURNOUT_TITLE = 'Will turnout in the Norlund election exceed 70%?';

/**
 * Replaces the whole text of the field, so a second call starts a new search rather than adding to
 * the first.
 */
const type = (text: string) =>
  fireEvent.change(screen.getByTestId('prediction.search.field'), { target: { value: text } });
/**
 * Texts in the order on screen. Without rows this is an empty list and not an error, so it can be
 * polled while waiting.
 */
const titles = () => screen.queryAllByTestId(/^prediction\.search\.result\./).map((row) => row.textContent);
/**
 * With a mishap it is posted to the sandbox; without one, a DELETE takes the present one back.
 */
const disturb = (sandbox: ConnectedSandbox, mishap?: string) =>
  sandbox.fetch(
    new Request('http://localhost/sandbox/search', {
      method: mishap ? 'POST' : 'DELETE',
      ...(mishap && { body: JSON.stringify({ mishap }) }),
    }),
  );
const open = (initialQuery?: string, initialScope?: PredictionSmartSearchScope) =>
  renderApp(<PredictionSmartSearchModal {...{ initialQuery, initialScope }} />);

// Both stores live outside the rendered tree, so without this the next test would begin with the
// recent searches and bookmarks of the last.
afterEach(() => {
  clearRecentPredictionSearches();
  useBookmarksStore.setState({ bookmarks: {} });
});

// The second query is typed while the first is still loading, so two answers are under way at
// once.
test('a slow answer to older words never shows', async () => {
  const { sandbox } = await startTestApp({ user: 'guest' });
  await open();
  expect(screen.getByTestId('prediction.search.landing')).toBeVisible();
  sandbox.faults.add({ kind: 'late', path: PATH, delayMs: 900 });
  type('election');
  await screen.findByTestId('prediction.search.loading');
  type('border treaty');
  await waitFor(() => expect(titles()).toEqual([expect.stringMatching(/border treaty/i)]));
  // Longer than the delay of 900 ms: the late answer has had its time to arrive before the rows
  // are looked at again.
  await act(() => new Promise((resolve) => setTimeout(resolve, 1000)));
  expect(titles()).toEqual([expect.stringMatching(/border treaty/i)]);

  // Blanks alone are no search, so the landing view returns at once.
  type('   ');
  expect(screen.getByTestId('prediction.search.landing')).toBeVisible();
});

test.each(['live now', 'top volume', 'up or down live'])(
  '"%s" finds something from any scope',
  async (start) => {
    // The search is opened on "traders", a scope in which a start for markets or rounds could
    // easily find nothing.
    await startTestApp({ user: 'guest' });
    await open('', 'traders');
    fireEvent.click(screen.getByTestId(`prediction.search.start.${start}`));
    await waitFor(() => expect(titles()).not.toEqual([]));
  },
);

test('a search is counted once, by its answer', async () => {
  await startTestApp({ user: 'guest' });
  // Spied on before the modal opens, since the visit is reported as soon as it is mounted.
  const report = jest.spyOn(tracking, 'track');
  const counted = () =>
    report.mock.calls.flatMap(([event, facts]) => (/^search/.test(event) ? [[event, facts]] : []));
  await open();
  type('norlund turnout');
  await waitFor(() => expect(titles()).not.toEqual([]));
  type('nothing is called this');
  // All of it was searched already.
  expect(await screen.findByTestId('prediction.search.empty')).not.toHaveTextContent('“All”');
  const common = { surface: 'prediction_smart_search', scope: 'all' };
  // The lengths are those of the typed words: "nothing is called this" has 22 characters, "norlund
  // turnout" has 15. An empty answer is reported twice, as a search performed and as an empty
  // result.
  const nothing = { ...common, query_length: 22, result_count: 0, is_empty: true };
  await waitFor(() =>
    expect(counted()).toEqual([
      ['search_opened', common],
      ['search_performed', expect.objectContaining({ query_length: 15, is_empty: false })],
      ['search_performed', nothing],
      ['search_empty_result', nothing],
    ]),
  );
  report.mockRestore();
});

// Nothing here scrolls or asks for more. When none of a page's rows may be listed, the search has
// to fetch the next page by itself, or it would stand still with no row to scroll.
test('a page of hidden rows is not the end', async () => {
  const { sandbox } = await startTestApp({ user: 'guest' });
  await disturb(sandbox, 'hyperliquid-first');
  await open('norlund turnout');
  await waitFor(() => expect(titles()).toEqual([expect.stringContaining(TURNOUT_TITLE)]));
});

// One modal goes through four states by "Try again" alone: unreachable, unavailable, partly
// answered and whole. Each cause is changed before the press, so the new request meets the next
// state.
test('what went wrong is said, and can be tried again', async () => {
  const { sandbox } = await startTestApp({ user: 'guest' });
  // Without an end to the fault, a repeated request by the query client could succeed and the
  // error would not show.
  sandbox.faults.add({ kind: 'unreachable', path: PATH, times: Number.POSITIVE_INFINITY });
  await open('norlund turnout');
  await screen.findByTestId('prediction.search.error');
  sandbox.faults.clear();

  await disturb(sandbox, 'unavailable');
  fireEvent.click(screen.getByText('Try again'));
  await screen.findByTestId('prediction.search.unavailable');
  await disturb(sandbox, 'partial');
  fireEvent.click(screen.getByText('Try again'));
  await screen.findByText('Some results are missing right now.');
  // A partial answer keeps its row beside the notice, and the row is still there once the notice
  // has gone.
  expect(titles()).toHaveLength(1);
  await disturb(sandbox);
  fireEvent.click(screen.getByText('Try again'));
  await waitFor(() => expect(screen.queryByTestId('prediction.search.partial')).toBeNull());
  expect(titles()).toHaveLength(1);
});

// Bookmarks are part of the context sent with a search, so saving one asks the backend again.
test('the rows stay while a bookmark changes what is asked', async () => {
  const { sandbox } = await startTestApp({ user: 'guest' });
  await open('norlund turnout');
  await waitFor(() => expect(titles()).toHaveLength(1));
  // Holds the new answer back for long enough to see what stands on screen in the meantime.
  sandbox.faults.add({ kind: 'late', path: PATH, delayMs: 300 });
  const saved = { id: `market:x`, type: 'market', slug: TURNOUT, title: 'x' } as const;
  act(() => useBookmarksStore.getState().addBookmark(saved));
  // Looked at without waiting: the badge comes from the bookmarks on the device, and the row from
  // the earlier answer.
  expect(titles()).toEqual([expect.stringContaining('Saved')]);
  await waitFor(() => expect(screen.queryByTestId('prediction.search.spinner')).toBeNull());
  expect(titles()).toEqual([expect.stringContaining('Saved')]);
});

// Needs a signed-in user, unlike most tests here, because a guest is stopped before the purchase.
test('"No" is bought by its own token, under the market it belongs to', async () => {
  const { sandbox } = await startTestApp();
  const { pathname } = await open('norlund turnout');
  fireEvent.click(await screen.findByRole('button', { name: /^Open No/ }));
  await waitFor(() => expect(pathname()).toMatch(/^\/input-action\/prediction-buy\//));
  // The sandbox's own market is the measure: its second token belongs to "No" and its first to
  // "Yes".
  const { id, conditionId, tokenIds } = needMarket(sandbox, TURNOUT);
  const [payload] = usePredictionBuyInputActionStore.getState().payloads.values();
  // The price is the odds that follow from the chance, to two decimals: 0.3 gives 100 / 0.3 =
  // 333.3, rounded to 333, so 3.33. A missing payload gives 0 and can't match.
  const probability = payload?.outcome.probability ?? 0;
  expect(payload).toMatchObject({
    eventTitle: TURNOUT_TITLE,
    side: 'YES',
    tokenId: tokenIds[1],
    conditionId,
    marketId: Number(id),
    platform: 'polymarket',
    comboSourceSurface: 'search',
    outcome: { label: 'No', noTokenId: tokenIds[0], price: Math.round(100 / probability) / 100 },
  });
  // Buying from a row also puts its market among the recent searches.
  expect(getRecentPredictionSearchesSnapshot()).toMatchObject([{ title: TURNOUT_TITLE }]);
});

test('a guest is asked to sign in before anything is bought', async () => {
  await startTestApp({ user: 'guest' });
  const { pathname } = await open('norlund turnout');
  fireEvent.click(await screen.findByRole('button', { name: /^Open No/ }));
  await screen.findAllByText(/Trade predictions/i);
  // Neither the path nor the store has changed, so no payload is left behind to be picked up after
  // signing in.
  expect([pathname(), usePredictionBuyInputActionStore.getState().payloads.size]).toEqual(['/', 0]);
});

test('a trader opens on their page, and is remembered', async () => {
  await startTestApp({ user: 'guest' });
  const { pathname } = await open('quiet-otter');
  fireEvent.click(await screen.findByTestId(/^prediction\.search\.result\.trader/));
  // The row was found by name, but the path carries the address: 0x and 40 hexadecimal digits.
  await waitFor(() => expect(pathname()).toMatch(/^\/prediction\/trader\/0x[0-9a-f]{40}$/));
  expect(getRecentPredictionSearchesSnapshot()).toMatchObject([{ type: 'trader' }]);
});

// Applying a record toggles it by default: the second time, its market type is taken out again.
// With "set" the same record leaves the choice as it is.
test('a filter is taken in and out, but one chosen again from the recent searches stays', () => {
  const none = { scope: 'all', filters: {} } as const;
  // Only the scope and the market type are usable: "colour" is no known filter, and the leagues
  // are a number instead of text. Both are dropped without an error.
  const record = { marketTypes: 'props', scope: 'sports', colour: 'red', leagues: 7 };
  const once = applyFilterRecord(none, record);
  expect(once).toEqual({ scope: 'sports', filters: { marketTypes: ['props'] } });
  expect(applyFilterRecord(once, record).filters).toEqual({});
  expect(applyFilterRecord(once, record, 'set')).toEqual(once);
  const filters = { platforms: ['polymarket'], leagues: ['nba', 'nfl'] };
  // Values are counted, not kinds of filter: one platform and two leagues make 3.
  expect([filters, {}].map(getPredictionSmartActiveFilterCount)).toEqual([3, 0]);
});
