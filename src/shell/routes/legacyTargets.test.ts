import {
  getLegacyMarketCompatibilityRoute,
  getLegacyMarketsHref,
  getLegacyPredictionSectionTarget,
  type RouteParams,
} from './legacyTargets';

it.each<[RouteParams, string]>([
  [{}, '/(tabs)/prediction'],
  [{ openSearch: '1' }, '/prediction/search'],
  [{ openSearch: ' TRUE ' }, '/prediction/search'],
  [{ openSearch: ' 1' }, '/(tabs)/prediction'],
  [{ section: 'SEARCH' }, '/prediction/search'],
  [{ section: 'search', venue: 'any' }, '/(tabs)/home'],
  [{ venue: 'any', openSearch: '1' }, '/(tabs)/home'],
])('"/markets" with %j leads to %s', ({ section, venue, openSearch }, target) => {
  expect(getLegacyMarketCompatibilityRoute(section, venue, openSearch)).toBe(target);
});

it('takes the tab for the section, unless the link has one, even an empty one', () => {
  expect(getLegacyMarketsHref({ tab: 'sports' })).toBe('/(tabs)/home');
  expect(getLegacyMarketsHref({ section: '', tab: 'sports' })).toBe('/(tabs)/prediction');
});

it.each<[RouteParams, string]>([
  [{ section: 'SPORTS' }, '/(tabs)/sports'],
  [{ section: 'world-cup', tab: 'copy' }, '/(tabs)/sports'],
  [{ section: ' updown ' }, '/(tabs)/up-or-down'],
  [{ section: 'perps', tab: 'discover' }, '/(tabs)/prediction'],
  [{ platform: ['hyperliquid', 'other'], section: 'sports' }, '/(tabs)/prediction'],
  [{ tab: 'copy' }, '/(tabs)/feed'],
  [{ section: 'traders', tab: 'leaderboard' }, '/(tabs)/feed/discover'],
  [{ section: 'traders' }, '/(tabs)/feed'],
  [{ section: 'unheard-of' }, '/(tabs)/prediction'],
])('the markets tab with %j belongs to %s', (params, pathname) => {
  expect(getLegacyPredictionSectionTarget(params)).toEqual({ pathname });
});
