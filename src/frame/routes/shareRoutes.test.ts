/*
 * Checks the paths, website links and app links made from a share route, and then that the app's
 * own configuration claims those website links. The last test ties two places together: a new kind
 * of shared link needs a matching entry in the Android intent filters, or the phone opens it in
 * the browser.
 */
import { env } from '@/core/sdk/environment';
import {
  generateAppLink,
  generateRoutePath,
  generateShareLink,
  generateWebLink,
  type ShareRoute,
} from './shareRoutes';

/**
 * The space makes missing encoding show up in the expected paths.
 */
const code = 'A B';

// Tracking follows the fixed order of the key table, not that of the route's fields, and empty
// values are dropped. A join link already has a query, so its tracking is added with "&" and ref
// appears twice. Guild links drop the referral code.
test.each<[ShareRoute, string]>([
  [{ type: 'prediction', slug: 'us election/winner' }, '/prediction/us%20election%2Fwinner'],
  [
    {
      type: 'prediction',
      slug: 'abc',
      utmSource: 'share_card',
      shareId: '',
      shareType: 'prediction-position',
      referralCode: 'XYZ',
    },
    '/prediction/abc?ref=XYZ&share_type=prediction-position&utm_source=share_card',
  ],
  [
    { type: 'hip4', eventId: 'e1', outcomeId: 7, shareType: 'prediction-trade' },
    '/hip4/e1?outcomeId=7&share_type=prediction-trade',
  ],
  [{ type: 'hip4', eventId: 'e1', outcomeId: 0 }, '/hip4/e1?outcomeId=0'],
  [{ type: 'upOrDown', slug: 'btc-1', side: 'UP' }, '/up-or-down/btc-1?side=UP'],
  [{ type: 'join', code, referralCode: code }, '/join?ref=A%20B&ref=A%20B'],
  [{ type: 'ref', code }, '/ref/A%20B'],
  [{ type: 'guild', guildId: 'g', referralCode: 'XYZ' }, '/guilds/g'],
])('%j', (route, path) => {
  expect(generateRoutePath(route)).toBe(path);
  expect(generateShareLink(route)).toBe(env.WEB_DOMAIN + path);
  expect(generateAppLink(route)).toBe(`nuvra:/${path}`);
});

test('some rooms have another address on the website', () => {
  const links = (type: 'home' | 'worldCup' | 'explore' | 'points' | 'portfolio') =>
    [generateAppLink({ type }), generateWebLink({ type, referralCode: 'X' })].join(' ');
  // Tab paths keep their leading slash after the scheme, hence three slashes; other paths lose it.
  expect(links('home')).toBe(`nuvra:///(tabs)/home ${env.WEB_DOMAIN}/portfolio?ref=X`);
  expect(links('worldCup')).toBe(`nuvra:///(tabs)/sports ${env.WEB_DOMAIN}/sports?ref=X`);
  expect(links('explore')).toBe(`nuvra:///(tabs)/markets ${env.WEB_DOMAIN}/predictions?ref=X`);
  expect(links('points')).toBe(`nuvra://airdrop ${env.WEB_DOMAIN}/airdrop?ref=X`);
  expect(links('portfolio')).toBe(`nuvra://portfolio ${env.WEB_DOMAIN}/portfolio?ref=X`);
});

test('a phone opens each of these links in the app, and no other page of the website', () => {
  // The domain has to be set before the configuration is loaded, and is removed again right after.
  process.env.EXPO_PUBLIC_WEB_DOMAIN = 'https://nuvra.test';
  const { default: config } = jest.requireActual<typeof import('../../../app.config')>('../../../app.config');
  delete process.env.EXPO_PUBLIC_WEB_DOMAIN;
  expect(config.ios?.associatedDomains).toEqual(['applinks:nuvra.test']);
  // The filter's data may be one entry or a list; flat() makes a list of both.
  const pages = [config.android?.intentFilters?.[0]?.data ?? []].flat();
  const opensInApp = (link: string) => {
    // Only the path is compared, so "/join?ref=A%20B" is matched as "/join".
    const { pathname } = new URL(link);
    return pages.some(
      ({ path, pathPrefix }) => pathname === path || (pathPrefix && pathname.startsWith(pathPrefix)),
    );
  };
  const shared: ShareRoute[] = [
    { type: 'guild', guildId: 'a' },
    { type: 'prediction', slug: 'a' },
    { type: 'sportsGame', gameId: 'a' },
    { type: 'hip4', eventId: 'a' },
    { type: 'upOrDown', slug: 'a' },
    { type: 'invite', code },
    { type: 'ref', code },
    { type: 'join', code },
    { type: 'socialPost', postId: 'a' },
    { type: 'socialProfile', profileId: 'a' },
    { type: 'dailyBrief', slug: 'a' },
    { type: 'marketDiscussion', roomId: 'a' },
    ...(['home', 'worldCup', 'portfolio', 'cashback', 'points', 'explore'] as const).map((type) => ({
      type,
    })),
  ];
  // Comparing the leftovers with an empty list makes a failure name the links that no filter
  // covers.
  expect(shared.map(generateWebLink).filter((link) => !opensInApp(link))).toEqual([]);
  expect(['/support', '/terms', '/oauth/x', '/'].filter((page) => opensInApp(env.WEB_DOMAIN + page))).toEqual(
    [],
  );
});
