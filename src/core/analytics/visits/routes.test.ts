/*
 * Checks how a path becomes a route without personal values, and which feature and tab it belongs
 * to. The two are looked up separately and may differ: "/search" has the feature "search" but the
 * tab "ask".
 */
import { getFeatureForPath, getTabForPath, normalizeRoutePath, routeTemplate } from './routes';

/**
 * 0x and 64 hex digits; in a market path this becomes `:address`, while the other form below
 * becomes `:id`.
 */
const hash = `0x${'ab12'.repeat(16)}`;
const solana = '7xKXtg2CW87d97TXJSDpbD5jBkheTqA83TZRuJosgAsU';

// Fixed words win over parameters, but only as whole segments: "invite" leads to `:inviteId`,
// while "invited" is an ordinary guild id. "/constructor" must stay unknown although plain objects
// inherit a property of that name.
test.each([
  ['', '/', 'launch', 'launch'],
  ['/feed', '/feed', 'feed', 'feed'],
  [`/market/${hash}`, '/market/:address', 'trade', 'trade'],
  [`/market/${solana}`, '/market/:id', 'trade', 'trade'],
  ['/markets', '/markets', 'trade', 'trade'],
  ['/predictions', '/predictions', 'unknown', 'predictions'],
  ['/sports-live', '/sports-live', 'sports', 'sports-live'],
  ['/sports/game/nba-1', '/sports/game/:id', 'sports', 'sports'],
  ['/search?q=secret#x', '/search', 'search', 'ask'],
  ['/guilds', '/guilds', 'social', 'guilds'],
  ['/guilds/42', '/guilds/:guildId', 'social', 'guilds'],
  ['/guilds/invite/AB12', '/guilds/invite/:inviteId', 'social', 'guilds'],
  ['/guilds/invited/members', '/guilds/:guildId/members', 'social', 'guilds'],
  ['/invite/AB12', '/invite/:code', 'unknown', 'invite'],
  [`/token/solana/${solana}`, '/token/:asset', 'crypto', 'token'],
  ['/input-action/prediction-buy/17', '/input-action/prediction-buy/:modalId', 'unknown', 'input-action'],
  ['/prediction/social/post/9', '/prediction/social/post/:postId', 'social', 'feed'],
  [`/prediction/trader/${hash}`, '/prediction/trader/:address', 'predict', 'predict'],
  ['/otp', '/otp', 'wallet', 'otp'],
  ['/constructor', '/constructor', 'unknown', 'constructor'],
])('%s is %s, feature %s, tab %s', (path, route, feature, tab) => {
  expect(normalizeRoutePath(path)).toBe(route);
  expect(getFeatureForPath(path)).toBe(feature);
  expect(getTabForPath(path)).toBe(tab);
});

test('a template names parameters and leaves groups out', () => {
  // The group in parentheses is dropped, and a catch-all segment is named like a single parameter.
  expect(routeTemplate(['(tabs)', 'token', '[...asset]'])).toBe('/token/:asset');
  expect(routeTemplate(['input-action', 'prediction-buy', '[modalId]'])).toBe(
    '/input-action/prediction-buy/:modalId',
  );
  expect(routeTemplate([])).toBe('/');
});
