import { act, renderHook } from '@testing-library/react';
import * as v from 'valibot';
import { discoveryClient } from '@/core/predictions/predictionsClient';
import { queryClient } from '@/core/query';
import { connectLatest, FakeSocket, latestSocket, withFakeSockets } from '@/core/realtime/fakeSocket.fixture';
import { gatherSportsHub } from '@/features/sports/hub/pages/hubData';
import { CARDS, SPORTS_QUERY_KEYS as KEYS } from '../data/sportsQueryKeys';
import { getSportsGameState } from '../gameState';
import { HubGame } from '../hubGame';
import { hubGame } from '../hubGame.fixture';
import { useSportsGameTurnStore } from './gameTurns';
import { patchGameScore, readScoreUpdate, type SportsScoreUpdate } from './scoreUpdates';
import { type SportsScoresOptions, useSportsScoresWS } from './useSportsScoresWS';

withFakeSockets();
afterEach(() => queryClient.clear());

const follow = (initialProps: SportsScoresOptions = {}) => renderHook(useSportsScoresWS, { initialProps });
const connect = () => {
  act(() => void connectLatest());
  return latestSocket();
};
const nextFrame = () => act(() => jest.advanceTimersByTime(20));
/** Time passes on a line that is alive. */
function pass(seconds: number) {
  for (let second = 0; second < seconds; second += 1) {
    act(() => {
      jest.advanceTimersByTime(1000);
      latestSocket().receive('PONG');
    });
  }
}
const wishes = (socket: FakeSocket) =>
  socket.messages('SUBSCRIBE_SPORTS_SCORES').map(({ gameIds }) => (gameIds as string[])?.join(' ') ?? 'all');

const update = (gameId: string, changes: object = {}) => ({
  type: 'SPORTS_SCORE_UPDATE',
  gameId,
  status: 'live',
  score: { home: 2, away: 1 },
  period: 'Q3',
  elapsed: '12:34',
  ...changes,
});

/** The lists that are to be asked for again. */
const missed = () =>
  queryClient
    .getQueryCache()
    .getAll()
    .filter(({ state }) => state.isInvalidated)
    .map(({ queryKey }) => queryKey[1])
    .sort();
const EVERY_LIST = ['combo-ready', 'discover', 'game', 'home', 'league', 'live', 'page', 'upcoming'];

// Stands first: later tests find that scores were told before.
test('the first connection asks for nothing that has just been read', () => {
  const game = hubGame({ gameId: 'a', live: true });
  hold([game]);
  const { unmount } = follow();
  connect();
  expect([missed(), held(KEYS.home).revision]).toEqual([[], 'r1']);
  act(() => latestSocket().drop());
  jest.advanceTimersByTime(4000);
  hold([game]);
  connect();
  expect(missed()).toEqual(EVERY_LIST);
  unmount();
});

test('between two views scores go on being told; after a longer pause the lists are asked for anew', () => {
  const game = hubGame({ gameId: 'a', live: true });
  const first = follow();
  const socket = connect();
  hold([game]);
  first.unmount();
  pass(25);
  act(() => socket.receive(update('a')));
  nextFrame();
  expect(held(KEYS.home).live[0].score).toEqual({ home: 2, away: 1 });
  const second = follow();
  pass(25);
  expect([missed(), wishes(socket)]).toEqual([[], ['all', 'all', 'all']]);
  second.unmount();
  pass(31);
  expect(socket.readyState).toBe(3);
  hold([game]);
  follow();
  connect();
  expect(missed()).toEqual(EVERY_LIST);
});

test('all screens share one wish list; another list is wished for before the old one is let go', () => {
  const first = follow({ gameIds: ['g2', 'g1'] });
  const second = follow({ gameIds: ['g2'] });
  const all = follow();
  const socket = connect();
  expect(wishes(socket)).toEqual(['all']);
  all.unmount();
  pass(31);
  first.rerender({ gameIds: ['g1', 'g2', 'g1'] });
  expect(wishes(socket)).toEqual(['all', 'g1 g2']);
  second.unmount();
  first.rerender({ gameIds: ['g3'] });
  expect(wishes(socket)).toEqual(['all', 'g1 g2', 'g1 g2', 'g1 g2 g3', 'g3']);
  expect(FakeSocket.all).toHaveLength(1);
  expect(socket.readyState).toBe(1);

  first.rerender({ gameIds: ['g3'], enabled: false });
  expect(socket.messages('UNSUBSCRIBE_SPORTS_SCORES')).toHaveLength(1);
  expect(socket.readyState).toBe(3);
});

/** Fills the cache with lists that hold these games. */
function hold(live: HubGame[], upcoming: HubGame[] = []) {
  const list = (games: HubGame[]) => ({ games, count: games.length });
  const entries = { sports: [], leagues: [] };
  queryClient.setQueryData([...KEYS.liveGames, CARDS], list(live));
  queryClient.setQueryData([...KEYS.upcomingGames, CARDS], list(upcoming));
  queryClient.setQueryData(KEYS.startingSoonGames, list(upcoming));
  queryClient.setQueryData([...KEYS.discover, CARDS], { ...entries, liveGames: live });
  queryClient.setQueryData(KEYS.home, { ...entries, revision: 'r1', live, upcoming, startingSoon: upcoming });
  const gamesById = Object.fromEntries([...live, ...upcoming].map((game) => [game.gameId, game]));
  queryClient.setQueryData([...KEYS.page('nba'), {}], { pages: [{ gamesById }], pageParams: [null] });
  queryClient.setQueryData([...KEYS.leagueDetail('nba'), {}], { games: live });
  const items = live.map((game) => ({ type: 'game', id: game.gameId, game }));
  queryClient.setQueryData(KEYS.comboReady('all'), { pages: [{ items }], pageParams: [null] });
  for (const game of live) queryClient.setQueryData([...KEYS.game(game.gameId), {}], game);
}
// biome-ignore lint/suspicious/noExplicitAny: the lists have many shapes
const held = (key: readonly ['sports', ...unknown[]]) => queryClient.getQueryData<any>(key);

test('a goal reaches every list at once, and leaves other games the same objects', () => {
  const games = [hubGame({ gameId: 'a', live: true }), hubGame({ gameId: 'b', slug: 'b-slug', live: true })];
  hold(games);
  const answeredAt = queryClient.getQueryState(KEYS.home)?.dataUpdatedAt;
  const { result } = follow();
  const socket = connect();
  const changes = jest.fn();
  const end = queryClient.getQueryCache().subscribe(changes);
  act(() => {
    socket.receive(update('b', { score: { home: 1, away: 0 }, turn: 'away' }));
    socket.receive({
      type: 'SPORTS_SCORES_BATCH',
      updates: [update('x', { score: undefined }), update('b')],
    });
    socket.receive({ type: 'SPORTS_SCORES_BATCH', updates: 'none' });
  });
  expect(changes).not.toHaveBeenCalled();
  nextFrame();
  end();
  const scored = { gameId: 'b', score: { home: 2, away: 1 }, period: 'Q3 - 12:34', timeRemaining: '12:34' };
  for (const list of [
    held([...KEYS.liveGames, CARDS]).games,
    held([...KEYS.discover, CARDS]).liveGames,
    held(KEYS.home).live,
    held([...KEYS.leagueDetail('nba'), {}]).games,
    Object.values(held([...KEYS.page('nba'), {}]).pages[0].gamesById),
    held(KEYS.comboReady('all')).pages[0].items.map(({ game }: { game: HubGame }) => game),
  ]) {
    expect(list[0]).toBe(games[0]);
    expect(list[1]).toMatchObject(scored);
  }
  expect(held([...KEYS.game('b'), {}])).toMatchObject(scored);
  expect(held([...KEYS.game('a'), {}])).toBe(games[0]);
  expect(useSportsGameTurnStore.getState().turns).toEqual({ b: undefined });
  expect(result.current.lastUpdateRef.current).toMatchObject({ gameId: 'b', score: { home: 2 } });
  // The lists are as old as the server's answer.
  expect(queryClient.getQueryState(KEYS.home)?.dataUpdatedAt).toBe(answeredAt);
});

test('a finished game leaves the live lists, and one that begins no longer starts soon', () => {
  hold([hubGame({ gameId: 'a', live: true })], [hubGame({ gameId: 'b' }), hubGame({ gameId: 'c' })]);
  follow();
  const socket = connect();
  act(() => {
    socket.receive(update('a', { status: 'final', period: 'Final', elapsed: undefined }));
    socket.receive(update('b', { status: 'halftime' }));
  });
  nextFrame();
  const ids = (games: readonly HubGame[]) =>
    games.map(({ gameId, live }) => `${gameId}${live ? ' live' : ''}`);
  const home = held(KEYS.home);
  expect(held([...KEYS.liveGames, CARDS])).toEqual({ games: [], count: 0 });
  expect(held([...KEYS.discover, CARDS]).liveGames).toEqual([]);
  expect(held(KEYS.startingSoonGames).count).toBe(1);
  expect([ids(home.live), ids(home.startingSoon)]).toEqual([[], ['b live', 'c']]);
  expect(ids(gatherSportsHub({ ...home, upcoming: [], hotEvents: [] }).liveGames)).toEqual(['b live']);
  expect(held([...KEYS.game('a'), {}])).toMatchObject({
    live: false,
    period: 'Final',
    timeRemaining: undefined,
  });
});

test.each(['q4', '2h', '3/3', 'FT', undefined])(
  'a game whose last update names the period "%s" is over, until it is played again',
  (period) => {
    const read = (changes: object) =>
      readScoreUpdate(update('a', { period, elapsed: undefined, ...changes })) as SportsScoreUpdate;
    const stateAfter = (game: HubGame, changes: object) => {
      const patched = patchGameScore(game, read(changes));
      return [patched, getSportsGameState(patched)] as const;
    };
    const playing = hubGame({ gameId: 'a', live: true, period: 'q4 - 0:01', timeRemaining: '0:01' });
    const [ended, state] = stateAfter(playing, { status: 'final' });
    expect([state, ended.live, ended.timeRemaining]).toEqual(['finished', false, undefined]);
    expect(stateAfter(ended, { status: 'closed' })[1]).toBe('finished');
    expect(stateAfter(ended, { status: 'live', period: 'OT' })[1]).toBe('live');
  },
);

test('an answer that was asked for before a goal does not take it back, nor does one from before the end', async () => {
  const playing = hubGame({ gameId: 'late', live: true, score: { home: 0, away: 0 }, period: 'HT' });
  const lists = {
    game: [...KEYS.game('late'), {}],
    live: [...KEYS.liveGames, CARDS],
    page: [...KEYS.page('nba'), {}],
  } as const;
  const answers = {
    game: playing,
    live: { games: [playing], count: 1 },
    page: { pages: [{ gamesById: { late: playing } }], pageParams: [null] },
  };
  /** Asks for all of them; the answers come when they are let go. */
  function ask() {
    const arrival = Promise.withResolvers<void>();
    const read = (list: keyof typeof lists) =>
      queryClient.fetchQuery({
        queryKey: lists[list],
        queryFn: () => arrival.promise.then(() => answers[list]),
        staleTime: 0,
      });
    const all = Promise.all([read('game'), read('live'), read('page')]);
    return () => {
      arrival.resolve();
      return all;
    };
  }
  const shown = () => {
    const { score, period } = held(lists.game);
    expect(held(lists.page).pages[0].gamesById.late).toMatchObject({ score, period });
    return [score.home, score.away, period, held(lists.live).count];
  };
  follow();
  const socket = connect();
  const tell = (changes: object) => {
    jest.advanceTimersByTime(100);
    act(() => socket.receive(update('late', { elapsed: undefined, ...changes })));
    nextFrame();
  };

  const answerFromBefore = ask();
  tell({ score: { home: 55, away: 0 }, period: 'q4' });
  // The end says nothing of the score.
  tell({ status: 'final', score: undefined, period: 'q4' });
  await answerFromBefore();
  expect(shown()).toEqual([55, 0, 'Final', 0]);

  // What is asked for later is newer: the goal did not count.
  pass(1);
  answers.game = { ...playing, score: { home: 54, away: 0 } };
  answers.page.pages = [{ gamesById: { late: answers.game } }];
  await ask()();
  expect(shown()).toEqual([54, 0, 'HT', 1]);
});

test.each([
  ['q4', { home: 99, away: 98 }, 'finished'],
  ['2h - 90:00', { home: 0, away: 0 }, 'finished'],
  ['OT', { home: 1, away: 1 }, 'finished'],
  ['R1', { home: 1, away: 0 }, 'finished'],
  ['1', { home: 0, away: 0 }, 'scheduled'],
  ['HT', { home: 1, away: 0 }, 'scheduled'],
  ['Delayed', { home: 1, away: 0 }, 'scheduled'],
  [undefined, null, 'scheduled'],
])('a record that is no longer live, in the period "%s" at %j, is %s', (period, score, state) => {
  const record = { ...hubGame(), period, score, gameTime: new Date(Date.now() - 9_000_000).toISOString() };
  const stateOf = (changes: object) => getSportsGameState(v.parse(HubGame, { ...record, ...changes }));
  expect(stateOf({})).toBe(state);
  expect(stateOf({ live: true })).toBe('live');
  expect(stateOf({ gameTime: hubGame().gameTime })).toBe('scheduled');
});

test('games that no list has are asked for, at most every half minute', () => {
  jest.setSystemTime(Date.now() + 60_000);
  hold([]);
  const invalidate = jest.spyOn(queryClient, 'invalidateQueries');
  follow();
  connect();
  invalidate.mockClear();
  const tell = () => {
    act(() => latestSocket().receive(update('new')));
    nextFrame();
  };
  tell();
  tell();
  expect(invalidate.mock.calls.map(([filters]) => filters?.queryKey?.[1])).toEqual([
    'discover',
    'live',
    'starting-soon',
  ]);
  jest.setSystemTime(Date.now() + 30_001);
  tell();
  expect(invalidate).toHaveBeenCalledTimes(6);
});

test('whoever follows games anew asks for what nobody was told of meanwhile', () => {
  const game = hubGame({ gameId: 'a', live: true });
  hold([game]);
  follow({ gameIds: ['b'] });
  connect();
  hold([game]);
  follow({ gameIds: ['a'] }).unmount();
  expect(missed()).toEqual(['game']);
  jest.setSystemTime(Date.now() + 10_001);
  const unfollowed = follow({ gameIds: ['a'] });
  expect(missed()).toEqual(['discover', 'game']);
  hold([game]);
  follow({ gameIds: ['a'] });
  expect(missed()).toEqual([]);
  unfollowed.unmount();
  jest.setSystemTime(Date.now() + 10_001);
  const all = follow();
  expect(missed()).toEqual(EVERY_LIST);
  // The server would take a home with an old score for unchanged.
  expect(held(KEYS.home).revision).toBeUndefined();
  hold([game]);
  follow();
  all.unmount();
  expect([missed(), held(KEYS.home).revision]).toEqual([[], 'r1']);
});

test('only another revision than the held one asks for the hub again', () => {
  hold([]);
  const isOld = () => queryClient.getQueryState(KEYS.home)?.isInvalidated;
  follow();
  const socket = connect();
  hold([]);
  const tell = (revision: unknown) => act(() => socket.receive({ type: 'SPORTS_HOME_REVISION', revision }));
  tell('r1');
  tell(7);
  expect(isOld()).toBe(false);
  tell('r2');
  expect(isOld()).toBe(true);
});

test.each([
  [
    { score: { home: 2, away: 1 }, period: '2/3' },
    { score: { home: 2, away: 1 }, currentGame: 2 },
  ],
  [
    { score: { home: 3, away: 0 }, period: '4/3' },
    { score: null, currentGame: null },
  ],
  [
    { score: { home: 1, away: 0.5 }, period: '2/5' },
    { score: null, currentGame: null },
  ],
])('in a best of three, %j reads %j', (changes, { score, currentGame }) => {
  const esports = { bestOf: 3, gameTitle: 'Dota 2' };
  const read = readScoreUpdate(update('g', changes));
  expect(read && patchGameScore(hubGame({ esports }), read)).toMatchObject({
    score,
    esports: { ...esports, currentGame },
    live: true,
  });
});

test('a best of two can end 2-0', () => {
  const read = readScoreUpdate(update('g', { score: { home: 2, away: 0 }, status: 'final' }));
  expect(read && patchGameScore(hubGame({ esports: { bestOf: 2 } }), read).score).toEqual({
    home: 2,
    away: 0,
  });
});

test('while the socket is out of reach, the list of live games tells scores, and who has begun or ended', async () => {
  const [playing, other] = [hubGame({ gameId: 'a', live: true }), hubGame({ gameId: 'b' })];
  const answer = jest.spyOn(discoveryClient, 'getLiveGames');
  const listed = (...games: HubGame[]) => answer.mockResolvedValue({ games } as never);
  const wait = (seconds: number) => act(() => jest.advanceTimersByTimeAsync(seconds * 1000));
  hold([playing], [other]);
  follow();
  listed({ ...playing, score: { home: 1, away: 0 } });
  await wait(31);
  expect(held(KEYS.home).live[0].score).toEqual({ home: 1, away: 0 });
  expect(held([...KEYS.page('nba'), {}]).pages[0].gamesById.a.score).toEqual({ home: 1, away: 0 });

  hold([playing], [other]);
  listed({ ...playing, score: { home: 2, away: 0 } });
  await wait(30);
  expect([held(KEYS.home).live[0].score.home, missed()]).toEqual([2, []]);
  listed({ ...other, live: true });
  await wait(30);
  expect(held(KEYS.home).startingSoon[0].live).toBe(true);
  expect(missed()).toEqual(expect.arrayContaining(['home', 'league', 'page']));

  await wait(20);
  const asked = answer.mock.calls.length;
  const clock = { period: 'q3 - 5:32', timeRemaining: '5:32' };
  queryClient.setQueryData([...KEYS.liveGames, CARDS], {
    games: [{ ...other, live: true, ...clock }],
    count: 1,
  });
  await wait(10);
  expect(held(KEYS.home).startingSoon[0]).toMatchObject(clock);

  connect();
  await wait(5);
  act(() => latestSocket().receive('PONG'));
  expect(answer).toHaveBeenCalledTimes(asked);
});
