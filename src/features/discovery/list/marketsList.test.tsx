import '@shopify/flash-list/jestSetup';
import { renderApp } from '@test/renderApp';
import type { ConnectedSandbox } from '@test/sandbox';
import { startTestApp } from '@test/testApp';
import { fireEvent, screen, waitFor } from '@testing-library/react';
import type { ReactElement } from 'react';
import { t } from '@/ui/language';
import { getDiscoveryTabs, isDiscoveryTabKey } from './discoveryTabs';
import { usePredictionFiltersStore } from './filters/filtersStore';
import { type MarketsList, MarketsListContext } from './MarketsListContext';
import { MarketsListEmpty } from './MarketsListEmpty';
import { MarketsListFooter } from './MarketsListFooter';
import { MarketsListHeader } from './MarketsListHeader';
import { MarketsListSection, type MarketsListSectionProps } from './MarketsListSection';

/** The tokens whose prices are followed. */
let mockFollowed: readonly string[] = [];
jest.mock('@/core/realtime/liveOdds/usePolymarketLiveOddsSubscription', () => ({
  usePolymarketLiveOddsSubscription(tokenIds: readonly string[]) {
    mockFollowed = tokenIds;
  },
}));

let sandbox: ConnectedSandbox;
/** What the backend was asked about markets. */
let asked: string[];
const done: string[] = [];
beforeEach(async () => {
  ({ sandbox } = await startTestApp({ user: 'signed-out', now: () => Date.parse('2026-03-02T12:00:00Z') }));
  asked = [];
  const send = globalThis.fetch;
  globalThis.fetch = (input, init) => {
    if (/predictions|events|search/.test(String(input))) asked.push(new URL(String(input)).pathname);
    return send(input, init);
  };
  done.length = 0;
  usePredictionFiltersStore.getState().resetFilters();
});

const needsSetup = {
  polymarket: {
    state: 'needs_setup',
    setupReason: 'auth_required',
    isEnabling: false,
    onEnable: () => done.push('enable'),
  },
} as const;

const list: MarketsList = {
  trading: needsSetup,
  activeDiscoveryTab: 'markets',
  onDiscoveryTabChange: (tab) => done.push(tab),
  isGuest: false,
  isSearching: false,
  searchQuery: '',
  showSharedHeader: true,
  isFetchingNextPage: false,
  platform: 'all',
  isEventsLoading: false,
  isSearchPending: false,
  onClearSearch: () => done.push('clear'),
  eventsRefetch: () => done.push('refetch'),
};
const drawIn = (element: ReactElement, fields: Partial<MarketsList> = {}) =>
  renderApp(<MarketsListContext value={{ ...list, ...fields }}>{element}</MarketsListContext>);

const title = () => screen.getByRole('heading').textContent;

test.each([
  ['All markets · Hot', {}],
  ['Crypto markets · Ending soon', { category: 'crypto', sortBy: 'closing_soon' }],
  ['All markets · Most traded', { category: 'unheard-of', sortBy: 'volume' }],
  ['All markets', { sortBy: 'of-a-newer-version' }],
] as const)('the filters make the title "%s"', async (expected, filters) => {
  usePredictionFiltersStore.setState(filters as object);
  await drawIn(<MarketsListHeader />);
  expect(title()).toBe(expected);
  expect(asked).toEqual(['/api/v1/predictions/tags/discover']);
});

test('a title that is given stands as it is, and no tags are asked for', async () => {
  await drawIn(<MarketsListHeader />, { listTitle: 'Ending tonight' });
  expect(title()).toBe('Ending tonight');
  expect(asked).toEqual([]);
});

test('the shared header turns trading on and changes the tab; a search leaves only the first', async () => {
  const { unmount } = await drawIn(<MarketsListHeader />);
  fireEvent.click(screen.getByRole('button', { name: 'Reconnect' }));
  fireEvent.click(screen.getByRole('tab', { name: 'Traders' }));
  expect(done).toEqual(['enable', 'best-traders']);
  unmount();
  await drawIn(<MarketsListHeader />, { isSearching: true, searchQuery: 'rain' });
  expect(title()).toBe('Results for “rain”');
  expect(screen.queryByRole('tab')).toBeNull();
  expect(screen.getByRole('button', { name: 'Reconnect' })).toBeVisible();
});

test.each([
  ['guests', { isGuest: true }],
  ['people who can trade', { trading: { polymarket: { ...needsSetup.polymarket, state: 'ready' } } }],
  ['lists without the shared header', { showSharedHeader: false }],
])('%s are not asked to set up trading', async (_, fields) => {
  await drawIn(<MarketsListHeader />, fields);
  expect(screen.queryByTestId('prediction.setupRow')).toBeNull();
  expect(screen.queryAllByRole('tab')).toHaveLength('showSharedHeader' in fields ? 0 : 2);
});

test('an empty list says why, and offers the way on', async () => {
  const drawEmpty = async (fields: Partial<MarketsList>) => {
    const { unmount } = await drawIn(<MarketsListEmpty />, fields);
    const skeletons = screen.queryAllByTestId('prediction.marketCard.skeleton').length;
    const shown = skeletons || title();
    for (const button of screen.queryAllByRole('button')) fireEvent.click(button);
    unmount();
    return [shown, ...done.splice(0)];
  };
  const loading = { isEventsLoading: true };
  expect(await drawEmpty({ ...loading, platform: 'hyperliquid' })).toEqual([6]);
  expect(await drawEmpty({ platform: 'hyperliquid' })).toEqual(['No Hyperliquid markets yet']);
  expect(await drawEmpty({ platform: 'polymarket' })).toEqual(['No markets here right now', 'refetch']);
  const searching = { isSearching: true, platform: 'hyperliquid' } as const;
  expect(await drawEmpty({ ...searching, isSearchPending: true })).toEqual([6]);
  expect(await drawEmpty(searching)).toEqual(['Nothing found', 'clear']);
});

test('the footer speaks only while more is loading', async () => {
  const { container, unmount } = await drawIn(<MarketsListFooter />);
  expect(container).toHaveTextContent('');
  unmount();
  await drawIn(<MarketsListFooter />, { isFetchingNextPage: true });
  expect(screen.getByText('Loading more markets')).toBeVisible();
});

test('traders are a tab only where they are offered', () => {
  const withoutTraders = { includeTraders: false };
  expect(['markets', 'best-traders', 'Markets', '', undefined].map((key) => isDiscoveryTabKey(key))).toEqual([
    true,
    true,
    false,
    false,
    false,
  ]);
  expect(isDiscoveryTabKey('best-traders', withoutTraders)).toBe(false);
  expect(getDiscoveryTabs(t, withoutTraders)).toEqual([{ key: 'markets', label: 'Markets' }]);
});

describe('the whole list', () => {
  const section = (fields: Partial<MarketsListSectionProps> = {}) => (
    <MarketsListSection
      trading={needsSetup}
      activeDiscoveryTab="markets"
      onDiscoveryTabChange={() => undefined}
      onClearSearch={() => undefined}
      onEventPress={({ id }) => done.push(id)}
      onOutcomePress={(_, { label }) => done.push(label)}
      {...fields}
    />
  );
  const titles = () => screen.findAllByRole('link');

  test('shows cards that open and buy, in the list that was asked for', async () => {
    await renderApp(section({ filtersOverride: { platform: 'hyperliquid' } }));
    const [first] = await titles();
    const [outcome] = screen.getAllByRole('button', { name: /Review trade/ });
    for (const pressed of [first, outcome]) if (pressed) fireEvent.click(pressed);
    expect(done).toEqual([expect.stringMatching(/^hyperliquid:/), expect.any(String)]);
  });

  test('follows the prices of the cards on screen, also when others take their places', async () => {
    const listOf = (category: string) => section({ filtersOverride: { platform: 'polymarket', category } });
    const { rerender } = await renderApp(listOf('crypto'));
    await waitFor(() => expect(mockFollowed.length).toBeGreaterThan(0));
    const before = mockFollowed;
    rerender(listOf('politics'));
    await waitFor(() => {
      expect(mockFollowed.some((token) => before.includes(token))).toBe(false);
      expect(mockFollowed.length).toBeGreaterThan(0);
    });
  });

  test('a search takes the place of the list', async () => {
    await renderApp(section({ isSearching: true, searchQuery: 'bitcoin', debouncedSearchQuery: 'bitcoin' }));
    for (const found of await titles()) expect(found).toHaveAccessibleName(/bitcoin/i);
    expect(asked).not.toContain('/api/v1/events');
  });

  test('pages without a market of ours are turned until one has some', async () => {
    const foreign = { data: [{ id: 'kalshi:1', platform: 'kalshi' }], hasMore: true };
    sandbox.faults.add({ kind: 'error', status: 200, path: '/api/v1/events', body: foreign, times: 2 });
    await renderApp(section());
    expect((await titles()).length).toBeGreaterThan(0);
  });

  test('a list that could not be loaded does not call itself empty, and is loaded on request', async () => {
    sandbox.faults.add({ kind: 'error', status: 400, path: '/api/v1/events' });
    await renderApp(section());
    await waitFor(() => expect(screen.getByText('Markets didn’t load')).toBeVisible());
    fireEvent.click(screen.getByRole('button', { name: 'Try again' }));
    expect((await titles()).length).toBeGreaterThan(0);
  });
});
