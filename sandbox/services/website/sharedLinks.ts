import type { Sandbox } from '../../sandbox.ts';

const FAMILIES = [
  'chat',
  'guilds',
  'guilds/invite',
  'hip4',
  'invite',
  'news',
  'prediction',
  'prediction/social/post',
  'ref',
  'social/digest',
  'social/profile',
  'sports/game',
  'sports/league',
  'up-or-down',
];
const PAGES = ['airdrop', 'cashback', 'join', 'portfolio', 'predictions', 'sports'];

const SHARED = new RegExp(`^/(?:${PAGES.join('|')}|(?:${FAMILIES.join('|')})/[^/]+)$`);

/** The website's part in what people share: whoever follows such a link arrives in the app. */
export function sharedLinks(sandbox: Sandbox): void {
  // One route for all: the backend has families of the same names.
  sandbox.app.get('*', async (c, next) => {
    // As it was sent: an encoded "/" within a name must stay one.
    const { pathname, search } = new URL(c.req.url);
    if (!SHARED.test(pathname)) return next();
    return c.redirect(`${sandbox.appOrigin}${pathname}${search}`);
  });
}
