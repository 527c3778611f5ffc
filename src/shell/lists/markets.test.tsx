import '@shopify/flash-list/jestSetup';
import { listedEvents } from '@sandbox/world/markets/eventLists.ts';
import { needMarket } from '@sandbox/world/markets/marketViews.ts';
import { toUnifiedEvent } from '@sandbox/world/markets/unified.ts';
import { answeringWith, describeLists, type ListSample } from '@test/lists';
import type { TestApp } from '@test/testApp';
import { useBookmarksStore } from '@/core/markets/bookmarks/bookmarksStore';
import { buildEventBookmark } from '@/core/markets/bookmarks/eventBookmarks';
import { DailyBriefArchiveScreen } from '@/features/digest/brief/DailyBriefArchiveScreen';
import { PredictionCategoryScreen } from '@/features/discovery/category/PredictionCategoryScreen';
import { PredictionMarketFeed } from '@/features/discovery/feed/PredictionMarketFeed';
import { MarketsListSection } from '@/features/discovery/list/MarketsListSection';
import { Hip4PriceMarketsScreen } from '@/features/hip4/prices/Hip4PriceMarketsScreen';
import { ActivityBookTab } from '@/features/market/activity/sheet/ActivityBookTab';
import { ActivityHoldersTab } from '@/features/market/activity/sheet/ActivityHoldersTab';
import { ActivityTradesTab } from '@/features/market/activity/sheet/ActivityTradesTab';
import { UpOrDownListScreen } from '@/features/rounds/list/UpOrDownListScreen';
import { PredictionSmartSearchModal } from '@/features/search/PredictionSmartSearchModal';
import { PredictionWatchlistPanel } from '@/features/watchlist/prediction/PredictionWatchlistPanel';

jest.setTimeout(60_000);

const ignore = () => undefined;
const options: ListSample['options'] = { user: 'guest' };

/** One market, known before its page is drawn. */
let market: { platform: string; conditionId: string; yesTokenId: string; noTokenId: string; enabled: true };
const chooseMarket = ({ sandbox }: TestApp) => {
  const { conditionId, tokenIds } = needMarket(sandbox, 'will-turnout-in-the-norlund-election-exceed-70');
  const [yesTokenId, noTokenId] = tokenIds;
  market = { platform: 'polymarket', conditionId, yesTokenId, noTokenId, enabled: true };
};
const BOOKS = /\/books?\/|\/orderbook/;
let words: string;

const withoutAny = (part: string, changes: object) => async (app: TestApp) => {
  chooseMarket(app);
  await answeringWith(`/api/v1/markets/${market.conditionId}/${part}`, changes)(app);
};

describeLists({
  'a feed': {
    ui: () => (
      <PredictionMarketFeed
        isActive
        category={{ id: 'newest', source: { type: 'system', id: 'newest' } }}
        onEventPress={ignore}
      />
    ),
    reads: '/api/v1/events',
    row: / vol/,
    empty: answeringWith('/api/v1/events', { data: [], hasMore: false }),
    nothing: 'No markets here right now',
    options,
  },
  'filtered markets': {
    ui: () => (
      <MarketsListSection
        trading={{ polymarket: { state: 'ready', setupReason: null, isEnabling: false, onEnable: ignore } }}
        onClearSearch={ignore}
        onEventPress={ignore}
      />
    ),
    reads: '/api/v1/events',
    row: / vol/,
    empty: answeringWith('/api/v1/events', { data: [], hasMore: false }),
    nothing: 'No markets here right now',
    options,
  },
  'a category': {
    ui: () => <PredictionCategoryScreen />,
    reads: '/api/v1/predictions/explore',
    row: 'Congress',
    empty: answeringWith('/api/v1/predictions/explore', { categories: [] }),
    nothing: 'Category not found',
    options: { ...options, path: '/prediction/category/elections', route: 'prediction/category/[slug]' },
  },
  'the trades of a market': {
    ui: () => <ActivityTradesTab {...market} />,
    reads: /\/trades$/,
    row: /^(Bought|Sold) /,
    fill: chooseMarket,
    empty: withoutAny('trades', { items: [] }),
    nothing: /^No trades yet/,
    options,
  },
  'the holders of a market': {
    readsOnReturn: true,
    ui: () => <ActivityHoldersTab {...market} />,
    reads: /\/holders$/,
    row: /shares · avg/,
    fill: chooseMarket,
    empty: withoutAny('holders', { outcomes: [] }),
    nothing: /^Nobody holds/,
    options,
  },
  'the book of a market': {
    ui: () => <ActivityBookTab {...market} />,
    reads: BOOKS,
    row: /^Spread/,
    fill: chooseMarket,
    empty(app) {
      chooseMarket(app);
      const body = { bids: [], asks: [], timestamp: Date.now() };
      const times = Number.POSITIVE_INFINITY;
      app.sandbox.faults.add({ kind: 'error', status: 200, path: BOOKS, body, times });
    },
    nothing: 'No open orders right now.',
    options,
  },
  'outcome markets': {
    ui: () => <Hip4PriceMarketsScreen isActive />,
    reads: '/api/v1/hip4/events',
    row: /^Gold above/,
    empty: answeringWith('/api/v1/hip4/events?limit=100', { data: [] }),
    nothing: 'No markets match these filters',
    options,
  },
  rounds: {
    ui: () => <UpOrDownListScreen isActive />,
    reads: '/api/up-or-down/live',
    row: 'Bitcoin',
    empty: answeringWith('/api/up-or-down/live', { data: [] }),
    nothing: 'No rounds here right now',
    options,
  },
  search: {
    ui: () => <PredictionSmartSearchModal initialQuery={words} />,
    reads: '/api/predictions/search',
    row: /turnout in the Norlund/,
    fill: () => {
      words = 'Norlund';
    },
    empty: () => {
      words = 'zzzzz';
    },
    nothing: /^Nothing found/,
    options,
  },
  'saved markets': {
    ui: () => <PredictionWatchlistPanel isActive contentBottomInset={0} />,
    reads: /^\/api\/v1\/events?\/polymarket/,
    row: / vol/,
    fill({ sandbox }) {
      const [event] = listedEvents(sandbox, ['polymarket']);
      if (!event) throw new Error('The world has no event');
      const known = toUnifiedEvent(sandbox, event, { origin: '', includeCombos: false });
      useBookmarksStore.setState({ bookmarks: {} });
      useBookmarksStore.getState().addBookmark(buildEventBookmark(known));
    },
    empty: () => useBookmarksStore.setState({ bookmarks: {} }),
    nothing: 'No saved markets',
    options,
  },
  'daily briefs': {
    readsOnReturn: true,
    ui: () => <DailyBriefArchiveScreen />,
    reads: '/api/daily-briefs',
    row: /MIN READ/,
    empty: answeringWith('/api/daily-briefs', { data: { briefs: [], nextCursor: null } }),
    nothing: 'No brief published yet',
    options,
  },
});
