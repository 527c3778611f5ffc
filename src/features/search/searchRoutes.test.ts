/*
 * Pins the paths that search actions lead to, how route parameters are read, and that the search
 * screen opens once per tap. The router is spied on only where a screen is really opened.
 */
import { router } from 'expo-router';
import type { PredictionSmartSearchAction } from './answers/searchRecords';
import {
  getPredictionSmartSearchResultHref,
  openPredictionSmartSearchModal,
  resolvePredictionSmartSearchRouteParams,
} from './searchRoutes';

// The slugs hold spaces, slashes, question marks and dots on purpose: each must stay a single path
// segment. Two dots left as they are would climb out of the path.
test.each<[PredictionSmartSearchAction, string | null | undefined]>([
  [{ type: 'open_prediction', platform: 'Up-or-Down', slug: 'a b' }, '/up-or-down/a%20b'],
  [{ type: 'open_prediction', platform: 'hyperliquid', slug: 'q/1' }, '/hip4/q%2F1'],
  [{ type: 'open_prediction', slug: '..' }, '/prediction/%252E%252E'],
  [{ type: 'open_up_or_down', slug: 'btc' }, '/up-or-down/btc'],
  [{ type: 'open_sports_game', gameId: 'a b' }, '/sports/game/a%20b'],
  [{ type: 'open_sports_league', leagueId: 'a?b' }, '/sports/league/a%3Fb'],
  [{ type: 'open_trader', address: '0x1' }, '/prediction/trader/0x1'],
  [{ type: 'apply_filter', filter: {} }, null],
  [{ type: 'unknown' }, undefined],
])('%j leads to %s', (action, href) => {
  expect(getPredictionSmartSearchResultHref({ action })).toBe(href);
});

// An empty query stays an empty text, while a missing one is undefined.
test('the first of several parameters counts, and an unknown scope is none', () => {
  const read = resolvePredictionSmartSearchRouteParams;
  expect(read({ scope: ['sports', 'all'], query: ['nba', 'nfl'] })).toEqual({
    initialScope: 'sports',
    initialQuery: 'nba',
  });
  expect(read({ scope: 'everything', query: '' })).toEqual({ initialScope: undefined, initialQuery: '' });
  expect(read({})).toEqual({ initialScope: undefined, initialQuery: undefined });
});

// The second call has no scope, so the one recorded push shows that the first call won. The empty
// query is left out of the parameters.
test('a double tap opens one search', () => {
  const push = jest.spyOn(router, 'push').mockImplementation(() => undefined);
  openPredictionSmartSearchModal({ initialScope: 'traders', initialQuery: '' });
  openPredictionSmartSearchModal();
  expect(push.mock.calls).toEqual([[{ pathname: '/prediction/search', params: { scope: 'traders' } }]]);
});
