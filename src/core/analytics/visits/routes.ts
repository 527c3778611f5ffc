/**
 * Turns a path or the router's segments into names fit for counting. A path loses its query and
 * fragment, then its identifiers, and the result is matched against two tables to find the feature
 * and the tab. Both lookups normalise for themselves, so raw and already normalised paths are
 * accepted alike. An empty path counts as "/", which both lookups report as "launch".
 */
const base58 = '[1-9A-HJ-NP-Za-km-z]';

/** Identifiers in a path, in the order they are replaced. Nothing that names a person or an asset travels. */
const placeholders: readonly (readonly [RegExp, string])[] = [
  [/\/(invite|ref)\/[^/]+/g, '/$1/:code'],
  [/\/support\/inbox\/[^/]+/g, '/support/inbox/:userId'],
  [/\/social\/(digest|thesis|counter-signal)\/[^/]+/g, '/social/$1/:id'],
  [/\/sports\/(game|league)\/[^/]+/g, '/sports/$1/:id'],
  [/\/input-action\/((?:[^/]+\/)*)[^/]+/g, '/input-action/$1:modalId'],
  [/\/funding\/predict-cash\/[^/]+/g, '/funding/predict-cash/:modalId'],
  [/\/prediction\/trader\/[^/]+/g, '/prediction/trader/:address'],
  [/\/(up-or-down|hip4|news)\/[^/]+/g, '/$1/:id'],
  [/\/token\/.*/g, '/token/:asset'],
  [/\/guilds\/invite\/[^/?#]+/g, '/guilds/invite/:inviteId'],
  [/\/guilds\/(?!invite(?:[/?#]|$))[^/?#]+/g, '/guilds/:guildId'],
  [/\/social\/profile\/[^/?#]+/g, '/social/profile/:profileId'],
  [/\/prediction\/social\/post\/[^/?#]+/g, '/prediction/social/post/:postId'],
  [/\/chat\/[^/?#]+/g, '/chat/:roomId'],
  [new RegExp(`/${base58}{32,}`, 'g'), '/:id'],
  [/\/0x[\da-fA-F]{20,}/g, '/:address'],
];

/**
 * Searched from the top, and the first match wins, so a longer prefix must stand before the
 * shorter one it begins with: posts under "/prediction/social/post" would otherwise count as
 * "predict".
 */
const features: readonly (readonly [string, string])[] = [
  ['/feed', 'feed'],
  ['/home', 'home'],
  ['/search', 'search'],
  ['/ask', 'ask_nuvra'],
  ['/market', 'trade'],
  ['/markets', 'trade'],
  ['/swap', 'swap'],
  ['/prediction/social/post', 'social'],
  ['/social', 'social'],
  ['/guilds', 'social'],
  ['/prediction', 'predict'],
  ['/predict', 'predict'],
  ['/sports', 'sports'],
  ['/up-or-down', 'up_or_down'],
  ['/hip4', 'hip4'],
  ['/spot', 'spot'],
  ['/you', 'social'],
  ['/airdrop', 'rewards'],
  ['/settings', 'settings'],
  ['/token', 'crypto'],
  ['/funding', 'deposit'],
  ['/portfolio', 'portfolio'],
  ['/chat', 'chat'],
  ['/support', 'support'],
  ['/account', 'social'],
  ['/transfer-action', 'wallet'],
  ['/receivecrypto', 'wallet'],
  ['/sendcrypto', 'wallet'],
  ['/email', 'wallet'],
  ['/otp', 'wallet'],
  ['/onboarding', 'wallet'],
  ['/welcome', 'wallet'],
  ['/(wallet)', 'wallet'],
];

const tabs: Readonly<Record<string, string>> = {
  feed: 'feed',
  social: 'feed',
  market: 'trade',
  markets: 'trade',
  spot: 'trade',
  prediction: 'predict',
  predict: 'predict',
  search: 'ask',
  ask: 'ask',
  you: 'you',
  airdrop: 'rewards',
};

/** A path with its identifiers replaced: "/market/0x12…" becomes "/market/:address". */
export function normalizeRoutePath(path: string | null | undefined): string {
  const [plain] = (path ?? '').split(/[?#]/, 1);
  if (!plain) return '/';
  // Each pattern works on what the former ones left. "/guilds/invite/abc" first becomes
  // "/guilds/invite/:code", then "/guilds/invite/:inviteId", and the general guild pattern skips
  // it by its lookahead.
  return placeholders.reduce(
    (route, [identifier, placeholder]) => route.replace(identifier, placeholder),
    plain,
  );
}

/** The product feature that a path belongs to. */
export function getFeatureForPath(path: string | null | undefined): string {
  const route = normalizeRoutePath(path);
  if (route === '/') return 'launch';
  // The prefix must end where a word ends: "/markets" is no match for "/market", because an "s"
  // follows, while "/market/:address" is.
  const found = features.find(
    ([prefix]) => route.startsWith(prefix) && !/^\w/.test(route.slice(prefix.length)),
  );
  return found?.[1] ?? 'unknown';
}

/** The tab that a path belongs to. */
export function getTabForPath(path: string | null | undefined): string {
  const route = normalizeRoutePath(path);
  // Must come before the table, where the first segment, "prediction", would give "predict".
  if (route.startsWith('/prediction/social/post/')) return 'feed';
  const [segment] = route.split('/').filter(Boolean);
  if (!segment) return 'launch';
  // The own-property check keeps a segment such as "constructor" from finding what every object
  // inherits. A segment without an entry is its own tab.
  return Object.hasOwn(tabs, segment) ? (tabs[segment] ?? segment) : segment;
}

/** The template of a screen from the router's segments: ["(tabs)", "market", "[id]"] is "/market/:id". */
export function routeTemplate(segments: readonly string[]): string {
  const visible = segments.filter((segment) => !segment.startsWith('('));
  // Catch-all segments lose their dots: "[...rest]" becomes ":rest". Groups alone leave "/".
  return `/${visible.join('/').replace(/\[(?:\.\.\.)?([^\]]+)\]/g, ':$1')}`;
}
