import { act, renderHook } from '@testing-library/react';
import { useBookmarksStore } from '@/core/markets/bookmarks/bookmarksStore';
import { aRound } from '../orders/rounds.fixture';
import { buildSeriesBookmark, getUpOrDownBookmarkId, useUpOrDownBookmarks } from './useUpOrDownBookmarks';

test('a series is saved with what the watchlist needs to open its round', () => {
  expect(buildSeriesBookmark(aRound({ openPrice: 64250.5, icon: 'btc.png' }))).toEqual({
    id: 'up-or-down:series:btc:5m',
    type: 'market',
    source: 'prediction',
    slug: 'btc-up-or-down-5m',
    title: 'BTC 5m Up/Down',
    subtitle: 'Target $64,250.50',
    imageUrl: 'btc.png',
    meta: {
      upOrDownMarketSlug: 'btc-1',
      upOrDownSeriesSlug: 'btc-up-or-down-5m',
      upOrDownAsset: 'BTC',
      upOrDownCandleInterval: '5m',
      upOrDownConditionId: '0xc',
    },
  });
  const daily = buildSeriesBookmark(aRound({ candleInterval: 'daily', openPrice: 2.5, seriesSlug: 'own' }));
  expect(daily).toMatchObject({ title: 'BTC Daily Up/Down', subtitle: 'Target $2.500', slug: 'own' });
  expect(buildSeriesBookmark(aRound({ openPrice: 0 })).subtitle).toBe('Up/Down');
  expect(getUpOrDownBookmarkId(' ETH ', '1h')).toBe('up-or-down:series:eth:1h');
});

test('the rounds of a series share one bookmark, and an old one of a round only goes', () => {
  const store = useBookmarksStore.getState();
  const { result } = renderHook(() => useUpOrDownBookmarks());
  const [first, second] = [aRound(), aRound({ slug: 'btc-2' })];
  act(() => result.current.toggleUpOrDownBookmark(first));
  expect(result.current.isUpOrDownBookmarked(second)).toBe(true);
  act(() => result.current.toggleUpOrDownBookmark(second));
  expect(useBookmarksStore.getState().bookmarks).toEqual({});

  act(() => store.addBookmark({ id: 'up-or-down:btc-1', type: 'market', slug: 'btc-1', title: 'Round' }));
  expect(result.current.isUpOrDownBookmarked(first)).toBe(true);
  act(() => result.current.toggleUpOrDownBookmark(first));
  expect(useBookmarksStore.getState().bookmarks).toEqual({});
});
