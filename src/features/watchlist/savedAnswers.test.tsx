import { findCosts } from '@test/altered';
import * as v from 'valibot';
import { SavedBookmarks } from '@/core/markets/bookmarks/bookmarksStore';
import { buildEventBookmark, toHip4Bookmark } from '@/core/markets/bookmarks/eventBookmarks';
import { anEvent } from '@/core/markets/market.fixture';
import { buildSocialDigestWatchSet } from '@/features/digest/watchSet';
import { SavedItemRow } from './prediction/SavedItemRow';
import { getWatchlistBookmarkRoute } from './prediction/savedRoutes';
import { toWatchlistTrader } from './traders/traderRecord';

const saved = {
  event: buildEventBookmark(anEvent({ imageUrl: 'rain.png' })),
  hip4: toHip4Bookmark({ eventId: 'question-12', outcomeId: 8, title: 'Oil', imageUrl: 'oil.png' }),
  category: {
    id: 'category:crypto',
    type: 'category',
    slug: 'crypto',
    title: 'Crypto',
    subtitle: 'Coins',
    meta: { categorySlug: 'crypto', categoryIcon: 'logo-bitcoin', categoryColor: '#32C7F4' },
  },
  trader: {
    id: 'trader:0xa',
    type: 'trader',
    slug: '0xa',
    title: 'Ada',
    meta: { traderLabel: 'winner', traderConfidence: 0.9, traderTradeCount: 7, lastTradeAt: 1_700_000_000 },
  },
  series: {
    id: 'up-or-down:BTC:5m',
    type: 'market',
    slug: 'btc-5m',
    title: 'Bitcoin',
    meta: { upOrDownAsset: 'BTC', upOrDownCandleInterval: '5m' },
  },
};

test.each(Object.entries(saved))(
  'a saved %s is lost only without what tells what it is',
  async (_, entry) => {
    const costs = await findCosts(
      { bookmarks: { one: { ...entry, bookmarkedAt: 5 } } },
      v.parser(SavedBookmarks),
      ({ bookmarks }) => [
        ...Object.values(bookmarks).map((bookmark) => <SavedItemRow key={bookmark.id} bookmark={bookmark} />),
        Object.values(bookmarks).map((bookmark) => getWatchlistBookmarkRoute(bookmark)),
        Object.values(bookmarks).map((bookmark) => toWatchlistTrader(bookmark)),
        buildSocialDigestWatchSet(bookmarks),
      ],
    );
    expect(costs.all).toEqual(['bookmarks']);
    expect(costs.record.filter((field) => !field.includes('marketEvent'))).toEqual(
      ['id', 'type', 'slug'].map((field) => `bookmarks.one.${field}`),
    );
  },
);
