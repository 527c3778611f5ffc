import type { BookmarkEntry, BookmarkMeta } from '@/core/markets/bookmarks/bookmarksStore';
import type { UpOrDownAssetGroup } from '@/core/rounds/round';
import { groupOf, roundOf, seriesOf } from '@/core/rounds/round.fixture';
import { describeSaved } from './SavedItemRow';
import { getWatchlistBookmarkRoute, getWatchlistOpener } from './savedRoutes';

const IN_A_MINUTE = Math.floor(Date.now() / 1000) + 60;
const rounds = (slug: string, candleEndTime: number): UpOrDownAssetGroup[] => {
  const next = roundOf('btc-5m-2', { candleStartTime: candleEndTime, candleEndTime: IN_A_MINUTE });
  return [
    groupOf('BTC', { '5m': seriesOf({ current: roundOf(slug, { candleEndTime }), upcoming: [next] }) }),
  ];
};
const series = { upOrDownAsset: 'btc', upOrDownCandleInterval: '5m' };
const saved = (meta: BookmarkMeta, type: BookmarkEntry['type'] = 'market'): BookmarkEntry => ({
  id: 'x',
  type,
  slug: 'a b/c',
  title: '',
  bookmarkedAt: 1,
  meta,
});

test.each<[string, BookmarkEntry, UpOrDownAssetGroup[] | undefined, string | undefined]>([
  ['a market', saved({}), undefined, '/prediction/a%20b%2Fc'],
  [
    'a HIP-4 event',
    saved({ hip4EventId: 'outcome-12', hip4OutcomeId: 3 }),
    undefined,
    '/hip4/outcome-12?outcomeId=3',
  ],
  [
    'one without an outcome',
    saved({ hip4EventId: 'question-4', hip4OutcomeId: -1 }),
    undefined,
    '/hip4/question-4',
  ],
  ['one with a strange id', saved({ hip4EventId: 'abc-12' }), undefined, undefined],
  ['a running round', saved(series), rounds('btc-5m-1', IN_A_MINUTE), '/up-or-down/btc-5m-1'],
  ['the round after one that is over', saved(series), rounds('btc-5m-1', 60), '/up-or-down/btc-5m-2'],
  ['a round without a catalogue', saved(series), undefined, '/(tabs)/prediction?section=up-or-down'],
  ['a category', saved({ categorySlug: 'ai' }, 'category'), undefined, '/prediction/category/ai'],
  ['a trader', saved({}, 'trader'), undefined, '/prediction/trader/a%20b%2Fc'],
])('%s has its screen at its own address', (_, bookmark, catalogue, route) => {
  expect(getWatchlistBookmarkRoute(bookmark, catalogue)).toBe(route);
});

test('what has no screen can’t be pressed', () => {
  expect(getWatchlistOpener(saved({ hip4EventId: 'abc-12' }))).toBeUndefined();
  expect(getWatchlistOpener(saved({}))).toBeInstanceOf(Function);
});

test('a saved series names the target of the round that runs, never the one it was saved with', () => {
  const bookmark = { ...saved(series), subtitle: 'Target $64,250.50' };
  const current = roundOf('btc-5m-1', { candleEndTime: IN_A_MINUTE, openPrice: 71_000 });
  const catalogue = [groupOf('BTC', { '5m': seriesOf({ current }) })];
  expect(describeSaved(bookmark, catalogue)).toBe('Target $71,000.00');
  expect(describeSaved(bookmark, undefined)).toBeUndefined();
  expect(describeSaved({ ...saved({}), subtitle: 'Hyperliquid' }, catalogue)).toBe('Hyperliquid');
});
