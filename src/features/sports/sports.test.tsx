import { act, render, renderHook, screen } from '@testing-library/react';
import { useBookmarksStore } from '@/core/markets/bookmarks/bookmarksStore';
import { formatCompactGameScore, formatPeriod } from '@/core/sports/gameTexts';
import type { HubGame } from '@/core/sports/hubGame';
import { hubGame } from '@/core/sports/hubGame.fixture';
import { getLeagueDisplay } from '@/core/sports/leagues';
import { fastStore } from '@/platform/storage';
import { useSportsFavoritesStore } from './favorites';
import { formatGameTime } from './gameDates';
import { SportsCacheNotice } from './SportsCacheNotice';
import { useSportsBookmarks } from './useSportsBookmarks';
import {
  getSportsWatchlistCounts,
  getSportsWatchlistGameId,
  getSportsWatchlistImage,
  getSportsWatchlistTitle,
} from './watchedGames';

const favorites = useSportsFavoritesStore.getState;

test('teams and leagues are followed in order, and a second press lets them go', async () => {
  for (const id of ['nba', 'epl', 'atp', 'epl', 'epl']) favorites().toggleLeague(id);
  favorites().toggleTeam(7);
  expect(favorites()).toMatchObject({ favoriteLeagueIds: ['nba', 'atp', 'epl'], favoriteTeamIds: ['7'] });
  favorites().toggleTeam('7');
  expect(favorites().favoriteTeamIds).toEqual([]);

  const restartWith = async (record: string) => {
    useSportsFavoritesStore.setState({ favoriteTeamIds: [], favoriteLeagueIds: [] });
    fastStore.set('sports-favorites', record);
    await useSportsFavoritesStore.persist.rehydrate();
    return favorites();
  };
  const saved = { state: { favoriteTeamIds: [3, null], favoriteLeagueIds: ['nba'] }, version: 0 };
  expect(await restartWith(JSON.stringify(saved))).toMatchObject({
    favoriteTeamIds: ['3'],
    favoriteLeagueIds: ['nba'],
  });
  expect(await restartWith('')).toMatchObject({ favoriteTeamIds: [], favoriteLeagueIds: [] });
});

test('a game is saved with what its row shows, and counts among sports only', () => {
  const { result } = renderHook(useSportsBookmarks);
  const toggle = (changes?: Partial<HubGame>) =>
    act(() => result.current.toggleSportsGameBookmark(hubGame(changes)));
  toggle();
  toggle({ gameId: '8', league: '', homeTeam: { id: 1, name: 'A', logo: '' } });
  const market = { type: 'market', slug: 'x', title: ' ', subtitle: ' NBA ' } as const;
  const { addBookmark } = useBookmarksStore.getState();
  act(() => {
    addBookmark({ ...market, id: 'market:1' });
    addBookmark({ ...market, id: 'market:2', source: 'shared' });
    addBookmark({ ...market, id: 'trader:1', source: 'shared', type: 'trader' });
  });
  const [full, bare, shared] = ['sports:game:7', 'sports:game:8', 'market:2'].map((id) =>
    result.current.bookmarks.find((bookmark) => bookmark.id === id),
  );
  expect(result.current.bookmarksCount).toBe(3);
  expect(full).toMatchObject({
    title: 'Los Angeles Lakers vs Boston Celtics',
    subtitle: 'NBA',
    imageUrl: 'lal.png',
    meta: { sportsGameId: '7', sportsLeagueId: 'nba', sportsAwayTeamLogo: 'bos.png' },
  });
  expect(bare).toMatchObject({ subtitle: 'Sports game', imageUrl: 'bos.png' });
  expect(bare && getSportsWatchlistImage(bare)).toBe('bos.png');
  expect(shared && [getSportsWatchlistTitle(shared), getSportsWatchlistGameId(shared)]).toEqual(['NBA', 'x']);
  const { bookmarks } = useBookmarksStore.getState();
  expect(getSportsWatchlistCounts({ bookmarks, favoriteLeagueIds: ['nba', 'epl'] })).toEqual({
    events: 3,
    leagues: 2,
    total: 5,
  });
  expect(result.current.isSportsGameBookmarked(7)).toBe(true);
  toggle();
  expect(result.current.isSportsGameBookmarked(7)).toBe(false);
});

test.each([
  ['Q3', 'NBA', '3rd Quarter'],
  ['half', 'nfl', 'Halftime'],
  ['HT', 'nba', 'Halftime'],
  ['p2', 'nhl', '2nd Period'],
  ['2h', 'epl', '2nd Half'],
  ['2nd Half', 'epl', '2nd Half'],
  ['FT', 'epl', 'Full Time'],
  ['s2', 'atp', 'Set 2'],
  ['Set 3', 'wta', 'Set 3'],
  ['r4', 'ufc', 'Round 4'],
  ['11', 'mlb', '11th Inning'],
  ['1', 'kbo', '1st Inning'],
  ['2/3', 'cs2', '2/3'],
  ['', 'nba', ''],
])('the period %s of %s reads "%s"', (code, league, text) => {
  expect(formatPeriod(code, league)).toBe(text);
});

test('a start is named by its day: today, tomorrow, within the week, later', () => {
  const now = new Date(2026, 2, 4, 20, 0);
  const at = (day: number, hour: number) =>
    formatGameTime(new Date(2026, 2, day, hour, 5).toISOString(), now);
  expect([at(4, 21), at(5, 1), at(7, 19), at(20, 19)]).toEqual([
    'Today 9:05 PM',
    'Tomorrow 1:05 AM',
    'Sat 7:05 PM',
    'Mar 20, 7:05 PM',
  ]);
});

test('a score names both sides; in tennis it lists the sets', () => {
  const sets = [
    { home: 6, away: 4 },
    { home: 6, away: 7, homeTiebreak: 5, awayTiebreak: 7 },
  ];
  const score = { home: 102, away: 99 };
  expect(formatCompactGameScore(hubGame({ score }))).toBe('LAL 102 - 99 BOS');
  expect(formatCompactGameScore(hubGame({ score: { ...score, sets } }))).toBe('LAL 6 6(5) · 4 7(7) BOS');
  expect(formatCompactGameScore(hubGame({ score: { ...score, kind: 'tennis', raw: '6-4' } }))).toBe(
    'LAL 6-4 BOS',
  );
  expect(formatCompactGameScore(hubGame())).toBe('');
});

test.each([
  ['nba', 'NBA', 'NBA'],
  ['epl', 'Eng', 'Premier League'],
  ['epl', 'English Premier League', 'English Premier League'],
  ['xyz', undefined, 'XYZ'],
  ['xyz', 'Xyz Cup', 'Xyz Cup'],
])('the league %s, which the feed calls %s, is shown as %s', (key, name, shown) => {
  expect(getLeagueDisplay(key, { name })).toMatchObject({ name: shown });
});

test('only the device’s own copy is said to be old', () => {
  const stamp = { __sportsSavedAt: Date.now() };
  const { rerender } = render(<SportsCacheNotice data={{ pages: [stamp] }} />);
  expect(screen.getByTestId('sports.saved-snapshot')).toHaveTextContent(/^Saved .+ · Scores and odds may/);
  rerender(<SportsCacheNotice data={{ pages: [{}, stamp] }} />);
  expect(screen.queryByTestId('sports.saved-snapshot')).toBeNull();
});
