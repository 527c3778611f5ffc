import type { ComboEligibility } from '@/core/predictions/unifiedRecords';
import '@shopify/flash-list/jestSetup';
import { renderApp } from '@test/renderApp';
import { fireEvent, screen } from '@testing-library/react';
import type { ComboReadyItem } from '@/core/sports/data/sportsViews';
import { hubGame, sportsMarket } from '@/core/sports/hubGame.fixture';
import { ComboReadySportsFeed, type ComboReadySportsFeedProps } from './ComboReadySportsFeed';

/** What the feed follows: scores, and the tokens of prices. */
const mockFollowed = { scores: false, tokenIds: [] as readonly string[] };
jest.mock('@/core/sports/live/useSportsScoresWS', () => ({
  useSportsScoresWS({ enabled }: { enabled: boolean }) {
    mockFollowed.scores = enabled;
  },
}));
jest.mock('@/core/sports/live/useSportsMarketPricesWS', () => ({
  useSportsMarketPricesWS({ tokenIds, enabled }: { tokenIds: readonly string[]; enabled: boolean }) {
    mockFollowed.tokenIds = enabled ? tokenIds : [];
  },
}));

const [onCatalogEventPress, onGamePress] = [jest.fn(), jest.fn()];
const none = () => undefined;
const feed = (changes: Partial<ComboReadySportsFeedProps> = {}) => (
  <ComboReadySportsFeed
    items={[]}
    total={0}
    status="ready"
    isLoading={false}
    isError={false}
    isRefreshing={false}
    isFetchingNextPage={false}
    hasNextPage={false}
    isScreenFocused
    onGamePress={onGamePress}
    onCatalogEventPress={onCatalogEventPress}
    onQuickBet={none}
    onRefresh={none}
    onEndReached={none}
    {...changes}
  />
);
const text = () => screen.getByTestId('sports.comboReady.list').textContent;

test('an empty feed says whether it loads, is being prepared, cannot be had or has nothing', async () => {
  const { rerender } = await renderApp(feed({ isLoading: true }), { user: 'guest' });
  expect(screen.getAllByLabelText('Loading game')).toHaveLength(3);
  expect(screen.queryByTestId('sports.comboReady.empty')).toBeNull();
  for (const [state, title] of [
    [{ status: 'warming', isError: true }, 'Finding Combo-ready picks'],
    [{ status: 'unavailable' }, 'Combo-ready picks are unavailable'],
    [{ status: 'ready', isError: true }, 'Combo-ready picks are unavailable'],
    [{ status: 'ready' }, 'No Combo-ready picks in this sport'],
  ] as const) {
    rerender(feed(state));
    expect(screen.getByTestId('sports.comboReady.empty')).toHaveTextContent(title);
  }
  // The intro stands over all of them.
  expect(text()).toMatch(/Combo-ready picksChoose normally/);
});

test('games and events stand in the server’s order, and only a game’s prices are followed', async () => {
  const comboEligibility: ComboEligibility = {
    state: 'eligible',
    comboPositionIds: ['1', '2'],
    catalogStatus: 'fresh',
    revision: 'r',
    checkedAt: '2026-03-01',
  };
  const event = {
    id: 'cup',
    title: 'Who wins the cup?',
    markets: [sportsMarket('c', { groupItemTitle: 'Lakers', comboEligibility }), sportsMarket('d')],
  };
  const catalog: ComboReadyItem = { type: 'catalog-event', id: 'cup', event };
  const game: ComboReadyItem = { type: 'game', id: '7', game: hubGame({ markets: [sportsMarket('m')] }) };
  const { rerender } = await renderApp(feed({ items: [catalog], total: 1234 }), { user: 'guest' });
  expect(mockFollowed).toEqual({ scores: true, tokenIds: [] });
  expect(text()).toMatch(/1,234.*Who wins the cup\?.*1 Combo-ready market/);
  fireEvent.click(screen.getByTestId('sports.comboReady.event.cup'));
  expect(onCatalogEventPress).toHaveBeenCalledWith(event);

  rerender(feed({ items: [game, catalog] }));
  expect(mockFollowed.tokenIds).toEqual(['m-yes', 'm-no']);
  expect(text()).toMatch(/Lakers.*Who wins the cup/);
  rerender(feed({ items: [game, catalog], isScreenFocused: false }));
  expect(mockFollowed).toEqual({ scores: false, tokenIds: [] });
});
