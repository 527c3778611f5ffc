import { renderHook } from '@testing-library/react';
import { useSportsPage } from '@/core/sports/data/sportsQueries';
import { useEsportsGames } from './useEsportsGames';

jest.mock('expo-router', () => ({ useIsFocused: jest.fn(() => true) }));
jest.mock('@/core/sports/data/sportsQueries', () => ({ useSportsPage: jest.fn() }));
const { useIsFocused } = jest.requireMock('expo-router');

/** A list with a next page, whose answer comes when `answer` is called. */
function start(activeKey: string, query: object = {}) {
  let answer = (): void => undefined;
  const fetchNextPage = jest.fn(() => new Promise<void>((resolve) => (answer = resolve)));
  jest
    .mocked(useSportsPage)
    .mockReturnValue({ hasNextPage: true, isFetching: false, fetchNextPage, ...query } as never);
  const { result } = renderHook(() => useEsportsGames(activeKey));
  const games = result.current;
  return { games, loadMore: games.loadMore, fetchNextPage, answer: () => answer() };
}

test('one page is asked for at a time', async () => {
  const { loadMore, fetchNextPage, answer } = start('all');
  const first = loadMore();
  await loadMore(true);
  expect(fetchNextPage.mock.calls).toEqual([[{ cancelRefetch: false }]]);
  answer();
  await first;
  void loadMore();
  expect(fetchNextPage).toHaveBeenCalledTimes(2);
});

test.each([
  ['futures', {}, [0, 0]],
  ['all', { hasNextPage: false }, [0, 0]],
  ['all', { isFetching: true }, [0, 0]],
  ['live', { isFetchNextPageError: true }, [0, 1]],
  ['live', { isError: true }, [0, 1]],
])('%s, %j: pages asked for, and when somebody insists', (activeKey, query, expected) => {
  const asked = [false, true].map((isForced) => {
    const { loadMore, fetchNextPage } = start(activeKey, query);
    void loadMore(isForced);
    return fetchNextPage.mock.calls.length;
  });
  expect(asked).toEqual(expected);
});

test.each([
  ['a page that failed', { isError: true, isFetchNextPageError: true }],
  ['a refresh that failed', { isError: true }],
])('after %s nobody waits for more: it has to be asked for', (_, query) => {
  const { games } = start('saved', { data: { pages: [] }, ...query });
  expect(games).toMatchObject({ isIncomplete: false, hasFailedToGoOn: true });
});

test('a covered screen loads nothing', () => {
  useIsFocused.mockReturnValueOnce(false);
  const { loadMore, fetchNextPage } = start('all');
  void loadMore(true);
  expect(fetchNextPage).not.toHaveBeenCalled();
});
