/** Where the one link is stored that waits for somebody to sign in. */
export const DEFERRED_DEEP_LINK_KEY = 'deferred_deep_link';

const DEFERRABLE_PREFIXES = [
  '/market',
  '/markets',
  '/hyperliquid',
  '/prediction',
  '/predict',
  '/token',
  '/sports',
  '/up-or-down',
  '/spot',
  '/portfolio',
  '/cashback',
  '/social',
  '/guilds',
  '/hip4',
  '/news',
  '/chat',
  '/airdrop',
];

/** The app path of a link, with its query, if it is one that is worth opening after a sign-in. */
export function parseDeferrablePath(link: string): string | null {
  const path = toAppPath(link);
  const isUnder = (prefix: string) =>
    path === prefix || path.startsWith(`${prefix}/`) || path.startsWith(`${prefix}?`);
  return DEFERRABLE_PREFIXES.some(isUnder) ? path : null;
}

function toAppPath(link: string): string {
  try {
    const { protocol, hostname, pathname, search } = new URL(link);
    // In the app's own scheme, what looks like a host is the first segment.
    const parts = protocol === 'http:' || protocol === 'https:' ? [pathname] : [hostname, pathname];
    const segments = parts.map((part) => part.replace(/^\/+|\/+$/g, '')).filter(Boolean);
    return `/${segments.join('/')}${search}`;
  } catch {
    const rest = link.replace(/^.*?:\/\//, '');
    return rest.startsWith('/') ? rest : `/${rest}`;
  }
}
