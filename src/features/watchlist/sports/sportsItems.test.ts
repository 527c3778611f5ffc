import type { BookmarkEntry } from '@/core/markets/bookmarks/bookmarksStore';
import type { HubGame } from '@/core/sports/hubGame';
import { hubGame } from '@/core/sports/hubGame.fixture';
import { getSportIcon } from '@/core/sports/sportIcons';
import { t } from '@/ui/language';
import { toSportsWatchlistEventItem, toSportsWatchlistLeagueItem } from './sportsItems';
import { getUniqueGames } from './uniqueGames';
import type { SportsLeague } from './watchedSports';

const game = (slug: string, changes: Partial<HubGame> = {}) => hubGame({ slug, ...changes });
const copy = (slug: string, __sportsSavedAt: number, live = false) => game(slug, { __sportsSavedAt, live });

test.each<[string, HubGame, HubGame, string]>([
  ['a later record replaces an earlier one', game('a'), game('b'), 'b'],
  ['a running game stays live', game('a', { live: true }), game('b'), 'a'],
  ['a copy never replaces a fresh record', game('a'), copy('b', 9, true), 'a'],
  ['a fresh record replaces a copy', copy('a', 9, true), game('b'), 'b'],
  ['of two copies the newer one counts', copy('a', 9), copy('b', 5), 'a'],
  ['of two copies the newer one counts, in any order', copy('a', 5), copy('b', 9), 'b'],
])('%s', (_, first, second, kept) => {
  const other = game('other', { gameId: '8' });
  const games = getUniqueGames({
    discovery: { liveGames: [first], upcomingGames: [other] },
    upcomingGames: [second],
  });
  expect(games.map(({ slug }) => slug)).toEqual([kept, 'other']);
});

const bookmark: BookmarkEntry = {
  id: 'sports:game:7',
  type: 'market',
  source: 'sports',
  slug: '7',
  title: 'Lakers vs Celtics',
  subtitle: 'NBA',
  meta: { sportsLeagueId: 'nba' },
  bookmarkedAt: new Date(2026, 2, 5).getTime(),
};
const item = (changes?: Partial<HubGame>, entry = bookmark, league?: SportsLeague) =>
  toSportsWatchlistEventItem(entry, {
    games: new Map(changes && [['7', hubGame(changes)]]),
    leagues: new Map(league && [['nba', league]]),
    t,
    now: Date.now(),
  });

test('a saved game shows how it stands; a kept copy never looks live', () => {
  const score = { home: 102, away: 99 };
  expect(item({ live: true, period: 'Q3 - 5:32', score })).toMatchObject({
    title: 'Los Angeles Lakers vs Boston Celtics',
    statusLabel: '3rd Quarter 5:32',
    statusTone: 'live',
    score: 'LAL 102 - 99 BOS',
  });
  expect(item({ live: true, period: ' ' }).statusLabel).toBe('Live');
  expect(item({ live: true, period: 'Final', score })).toMatchObject({
    statusLabel: 'Final',
    statusTone: 'saved',
  });
  expect(item({})).toMatchObject({
    statusTone: 'upcoming',
    statusLabel: expect.stringMatching(/^Tomorrow /),
  });
  expect(item({ live: true, __sportsSavedAt: Date.now() })).toMatchObject({
    statusTone: 'saved',
    statusLabel: expect.stringMatching(/^Saved ./),
  });
});

test('a game that no list holds shows what was stored of it', () => {
  expect(item()).toMatchObject({
    title: 'Lakers vs Celtics',
    subtitle: 'NBA',
    statusLabel: 'Saved',
    meta: 'Saved Mar 5',
    statusTone: 'saved',
    fallbackIcon: '🏀',
  });
  const bare = { ...bookmark, title: ' ', subtitle: ' ', meta: {}, bookmarkedAt: Number.NaN };
  expect(item(undefined, bare)).toMatchObject({
    title: 'Saved event',
    meta: 'Saved',
    color: '#8B5CF6',
    fallbackIcon: '🏆',
  });
  const cup = toSportsWatchlistLeagueItem('cup', { leagues: new Map([['cup', { sport: 'soccer' }]]), t });
  expect(cup).toMatchObject({ title: 'CUP', fallbackIcon: '⚽', color: '#666666' });
});

test.each([
  [' Premier-League ', '⚽'],
  ['NFL', '🏈'],
  ['wnba', '🏀'],
  ['atp-finals', '🎾'],
  ['formula-e', '🏎\uFE0F'],
  ['table-tennis', '🏓'],
  ['chess', '♟'],
  ['constructor', '🏆'],
])('%s has the icon %s', (key, icon) => {
  expect(getSportIcon(key)).toBe(icon);
});
