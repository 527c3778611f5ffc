import { collectPredictionSmartSearchTokenIds } from './liveTokens';
import { applyPredictionSmartLocalBadges, buildPredictionSmartSearchContext } from './searchContext';
import { getNextSearchOffset, mergeSearchPages } from './searchQueries';
import { anAnswer, aResult } from './searchRecords.fixture';
import { derivePredictionSmartSearchState } from './searchState';

const answer = anAnswer();
const none = anAnswer({ data: [] });
const unavailable = anAnswer({ meta: { state: 'unavailable', partial: true } });
const partial = anAnswer({ meta: { state: 'ok', partial: true } });

test.each([
  ['landing', undefined, { showResults: false, response: answer }],
  ['refreshing', answer, { currentQuery: ' rain ', response: answer, isFetching: true }],
  ['loading', undefined, { currentQuery: 'snow', response: answer, isFetching: true }],
  ['empty', undefined, { currentQuery: 'snow', response: answer }],
  ['error', answer, { response: answer, isError: true }],
  ['error', undefined, { currentQuery: 'snow', response: answer, isError: true }],
  ['unavailable', unavailable, { response: unavailable, isFetching: true }],
  ['partial', partial, { response: partial, isFetching: true }],
  ['empty', none, { response: none }],
  ['results', answer, { response: answer }],
] as const)('the search is "%s" %#', (state, response, given) => {
  const usual = { showResults: true, currentQuery: 'rain', isFetching: false, isError: false };
  expect(derivePredictionSmartSearchState({ ...usual, ...given })).toEqual({ state, response });
});

test('pages make one answer, with each row at its first place', () => {
  const page = (offset: number, total: number, hasMore: boolean, ids: string[]) =>
    anAnswer({
      data: ids.map((id) => aResult({ id })),
      pagination: { total, limit: 40, offset, hasMore },
      meta: { state: 'ok', partial: offset === 0 },
    });
  const pages = [page(0, 90, true, ['a', 'b']), page(40, 95, false, ['b', 'c'])];
  const merged = mergeSearchPages({ pages });
  expect(merged?.data.map(({ id }) => id)).toEqual(['a', 'b', 'c']);
  expect(merged).toMatchObject({
    pagination: { total: 90, limit: 40, offset: 0, hasMore: false },
    meta: { state: 'partial', partial: true },
  });
  expect(pages.map(getNextSearchOffset)).toEqual([40, undefined]);
  expect(getNextSearchOffset(page(0, 9, true, []))).toBeUndefined();
});

test('only somebody who is signed in sends an address', () => {
  const person = { isAuthenticated: true, isGuestMode: false, polymarketProxyAddress: '0x1', bookmarks: [] };
  expect([
    buildPredictionSmartSearchContext({ ...person, bookmarks: [{ id: 'b' }, { id: '' }, { id: 'b' }] }),
    buildPredictionSmartSearchContext({ ...person, isGuestMode: true }),
    buildPredictionSmartSearchContext({ ...person, isAuthenticated: false, currentScope: 'all' }),
  ]).toEqual([{ polymarketProxyAddress: '0x1', watchlistIds: ['b'] }, undefined, { currentScope: 'all' }]);
});

test('rows that are saved say so, unless they are held', () => {
  const game = { type: 'open_sports_game', gameId: '7' } as const;
  const rows = [
    aResult({ action: game, reason: 'live' }),
    aResult({ id: 'sports:game:7' }),
    aResult({ action: game, reason: 'held' }),
    aResult({ reason: 'live' }),
    aResult({ action: { type: 'open_up_or_down', slug: 'btc-5m' } }),
  ];
  const bookmarks = [
    { id: 'x', slug: 'nothing', meta: { sportsGameId: '7' } },
    { id: 'up-or-down:btc-5m', slug: '' },
  ];
  const badged = applyPredictionSmartLocalBadges(rows, bookmarks);
  expect(badged.map(({ reason }) => reason)).toEqual(['watchlist', 'watchlist', 'held', 'live', 'watchlist']);
  expect(applyPredictionSmartLocalBadges(rows, [])).toBe(rows);
});

test('tokens are followed once each, in the order of their texts', () => {
  const outcome = (tokenId?: string, noTokenId?: string) => ({ id: 'o', label: 'Yes', tokenId, noTokenId });
  const rows = [{ quickOutcomes: [outcome('9'), outcome('10', 'c'), outcome('9')] }, {}];
  expect(collectPredictionSmartSearchTokenIds(rows as never)).toEqual(['10', '9', 'c']);
});
