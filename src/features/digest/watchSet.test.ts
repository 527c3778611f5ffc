import type { BookmarkEntry, BookmarkMap } from '@/core/markets/bookmarks/bookmarksStore';
import { buildSocialDigestWatchSet } from './watchSet';

const CONDITION = `0x${'ab'.repeat(32)}`;
const OTHER = `0x${'cd'.repeat(32)}`;

const save = (...entries: Partial<BookmarkEntry>[]): BookmarkMap =>
  Object.fromEntries(
    entries.map((entry, index) => [
      `market:${index}`,
      { id: `market:${index}`, type: 'market', slug: '', title: '', bookmarkedAt: 1, ...entry },
    ]),
  );
const event = (slug: string, market?: { slug?: string; conditionId?: string }) =>
  ({
    slug,
    markets: market ? [{ slug: market.slug, chain: { conditionId: market.conditionId } }] : [],
  }) as never;
const namesOf = (bookmarks: BookmarkMap) =>
  buildSocialDigestWatchSet(bookmarks).markets.map((watch) => `${watch.referenceKind} ${watch.providerRef}`);

test.each<[string, Partial<BookmarkEntry>, string[]]>([
  ['a trader', { type: 'trader', slug: 'a' }, []],
  ['a game', { source: 'sports', meta: { sportsGameId: ' NBA-7 ' } }, ['sports_game nba-7']],
  ['a game with an unusable id', { source: 'sports', slug: 'a', meta: { sportsGameId: 'nba_7' } }, []],
  ['another source', { source: 'hub' as never, slug: 'a' }, []],
  ['a HIP-4 event', { source: 'prediction', slug: 'question-1', meta: { hip4EventId: 'question-1' } }, []],
  [
    'a condition',
    { source: 'shared', meta: { digestConditionId: CONDITION.toUpperCase().replace('0X', '0x') } },
    [`condition ${CONDITION}`],
  ],
  ['an event', { meta: { digestConditionId: '0x1', marketEvent: event('Rain') } }, ['event_slug rain']],
  [
    'a market of an event without a slug',
    { meta: { marketEvent: event('', { conditionId: OTHER }) } },
    [`condition ${OTHER}`],
  ],
  ['its slug', { slug: 'b', meta: { marketEvent: event('', { slug: 'c-d' }) } }, ['market_slug c-d']],
  ['an old bookmark', { slug: 'old-one' }, ['market_slug old-one']],
])('%s is watched by what names it', (_what, entry, names) => {
  expect(namesOf(save(entry))).toEqual(names);
});

test('the first fifty are watched, each once', () => {
  const sixty = Array.from({ length: 60 }, (_, index) => ({ slug: `m-${index}` }));
  const names = namesOf(save({ slug: 'm-0' }, ...sixty));
  expect(names).toHaveLength(50);
  expect(names.slice(0, 2)).toEqual(['market_slug m-0', 'market_slug m-1']);
});
