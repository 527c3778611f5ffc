import '@shopify/flash-list/jestSetup';
import { listedEvents } from '@sandbox/world/markets/eventLists.ts';
import { allGames, isUpcoming } from '@sandbox/world/markets/scoreboard.ts';
import { startGame } from '@sandbox/world/markets/steerGames.ts';
import { toUnifiedEvent } from '@sandbox/world/markets/unified.ts';
import { isTrading, settleMarket } from '@sandbox/world/markets/world.ts';
import { renderApp } from '@test/renderApp';
import { startTestApp, type TestAppOptions } from '@test/testApp';
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { type NewBookmark, useBookmarksStore } from '@/core/markets/bookmarks/bookmarksStore';
import { buildEventBookmark } from '@/core/markets/bookmarks/eventBookmarks';
import { unifiedEventQueryOptions } from '@/core/markets/priceHistory';
import type { UnifiedEvent } from '@/core/predictions/unifiedRecords';
import { queryClient } from '@/core/query';
import { useSportsFavoritesStore } from '@/features/sports/favorites';
import { usePredictionBuyInputActionStore } from '@/features/trade/predictionBuy';
import { setAppLanguage } from '@/ui/language';
import { PredictionWatchlistRoute } from './PredictionWatchlistRoute';

const EVENT = /^\/api\/v1\/events?\/polymarket/;
const outcomes = () => screen.queryAllByTestId(/^prediction\.marketCard\.outcome/);
const save = (entry: NewBookmark) => useBookmarksStore.getState().addBookmark(entry);
const open = (tab = '') =>
  renderApp(<PredictionWatchlistRoute />, {
    path: `/prediction/watchlist${tab}`,
    route: 'prediction/watchlist',
  });

beforeEach(() => useBookmarksStore.setState({ bookmarks: {} }));

/** A Yes/No market, saved when it cost one cent. */
async function saveOldMarket(options?: TestAppOptions) {
  const { sandbox } = await startTestApp(options);
  const event = listedEvents(sandbox, ['polymarket']).find(
    ({ markets, odds }) =>
      odds.kind !== 'game' && markets.length === 1 && markets[0] && isTrading(sandbox, markets[0]),
  );
  const market = event?.markets[0];
  if (!event || !market) throw new Error('The world has no such market');
  const now = toUnifiedEvent(sandbox, event, { origin: '', includeCombos: false });
  const stored: UnifiedEvent = {
    ...now,
    markets: now.markets.map((known) => ({
      ...known,
      outcomes: known.outcomes.map((outcome) => ({ ...outcome, price: 0.01, tokenId: 'old' })),
    })),
  };
  save(buildEventBookmark(stored));
  return { sandbox, event, market, stored };
}

test('a saved market is bought at what it is now, never from the copy that was saved', async () => {
  const { event, market } = await saveOldMarket();
  const app = await open();
  fireEvent.click(await screen.findByRole('button', { name: /^Yes, / }));
  await waitFor(() => expect(app.pathname()).toMatch(/^\/input-action\/prediction-buy\//));
  const [payload] = usePredictionBuyInputActionStore.getState().payloads.values();
  expect(payload).toMatchObject({
    tokenId: market.tokenIds[0],
    conditionId: market.conditionId,
    comboSourceSurface: 'watchlist',
    comboSourceId: event.slug,
  });
});

test('a market that can’t be read offers no prices, and keeps its name', async () => {
  const { sandbox, event, stored } = await saveOldMarket({ user: 'guest' });
  // As a feed lends an old copy to the market's page.
  queryClient.setQueryData(unifiedEventQueryOptions(event.slug).queryKey, stored, { updatedAt: 0 });
  sandbox.faults.add({ kind: 'error', path: EVENT, status: 404, times: Number.POSITIVE_INFINITY });
  await open();
  expect(await screen.findByText('Prices didn’t load.')).toBeVisible();
  expect(screen.getByText(event.title)).toBeVisible();
  expect(outcomes()).toEqual([]);
});

test('a market that has been decided shows its result and sells nothing', async () => {
  const { sandbox, event, market } = await saveOldMarket({ user: 'guest' });
  settleMarket(sandbox, market, 1);
  await open();
  expect(await screen.findByText('Result: No')).toBeVisible();
  await act(() => setAppLanguage('fr'));
  expect(screen.getByText(/^Résultat.*Non$/)).toBeVisible();
  await act(() => setAppLanguage('en'));
  expect(outcomes()).toEqual([]);
  fireEvent.click(screen.getByRole('button', { name: `Remove ${event.title}` }));
  expect(await screen.findByTestId('prediction.watchlist.empty.market')).toBeVisible();
});

test('each kind of item is on its own tab; sports have theirs', async () => {
  const item = { slug: 'x', subtitle: '' } as const;
  save({ ...item, id: 'prediction:category:ai', type: 'category', title: 'AI' });
  save({ ...item, id: 'trader:0x1', slug: '0x1', type: 'trader', title: '0x1', source: 'shared' });
  save({ ...item, id: 'sports:game:7', type: 'market', title: 'Lakers vs Celtics', source: 'sports' });
  useSportsFavoritesStore.setState({ favoriteLeagueIds: ['nba'] });
  await renderApp(<PredictionWatchlistRoute />, {
    user: 'guest',
    path: '/prediction/watchlist',
    route: 'prediction/watchlist',
  });
  expect(screen.getByTestId('prediction.watchlist.empty.market')).toBeVisible();
  for (const [kind, title] of [
    ['category', 'AI'],
    ['trader', '0x1'],
  ]) {
    fireEvent.click(screen.getByTestId(`prediction.watchlist.kinds.${kind}`));
    expect(screen.getByText(title ?? '')).toBeVisible();
  }
  fireEvent.click(screen.getByTestId('prediction.watchlist.tabs.sports'));
  expect(await screen.findByText('Lakers vs Celtics')).toBeVisible();
  for (const title of ['Lakers vs Celtics', 'NBA']) {
    const [remove] = screen.getAllByRole('button', { name: `Remove ${title}` });
    if (remove) fireEvent.click(remove);
  }
  expect(screen.getByTestId('prediction.watchlist.empty.sports')).toBeVisible();
});

test('the dock makes room for a list that is scrolled, and is back with the next one', async () => {
  save({ id: 'prediction:market:x', slug: 'x', subtitle: '', type: 'market', title: 'X' });
  await open();
  const dock = () => screen.getByTestId('prediction.dock');
  for (const next of ['kinds.category', 'kinds.market', 'tabs.sports']) {
    const list = screen.getByTestId('prediction.watchlist.list');
    for (const [name, value] of Object.entries({ scrollTop: 300, scrollHeight: 2000, offsetHeight: 600 })) {
      Object.defineProperty(list, name, { configurable: true, value });
    }
    fireEvent.scroll(list);
    await waitFor(() => expect(dock()).toHaveAttribute('aria-hidden', 'true'));
    fireEvent.click(screen.getByTestId(`prediction.watchlist.${next}`));
    await waitFor(() => expect(dock()).not.toHaveAttribute('aria-hidden', 'true'));
  }
});

test('a saved game shows how it stands, and opens', async () => {
  const { sandbox } = await startTestApp({ user: 'guest' });
  const game = allGames(sandbox).find((one) => one.league.id === 'nba' && isUpcoming(one, sandbox.now()));
  if (!game) throw new Error('No game is to come');
  const { gameId, home, away } = game.plan;
  startGame(sandbox, gameId);
  const title = `${home} vs ${away}`;
  save({
    id: `sports:game:${gameId}`,
    slug: gameId,
    subtitle: 'NBA',
    title,
    type: 'market',
    source: 'sports',
  });
  const app = await open('?tab=sports');
  expect(await screen.findByTestId('prediction.watchlist.live')).toBeVisible();
  expect(screen.getByText(/^1st Quarter/)).toBeVisible();
  fireEvent.click(screen.getByRole('button', { name: title }));
  await waitFor(() => expect(app.pathname()).toBe(`/sports/game/${gameId}`));
});
