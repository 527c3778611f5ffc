import { env, PLAY_STORE_URL } from '@/core/sdk/environment';

/** Where a link leads that the app shares. */
export type ShareRoute = ShareTracking &
  (
    | { type: 'guild'; guildId: string }
    | { type: 'guildInvite'; inviteId: string }
    | { type: 'prediction'; slug: string }
    | { type: 'sportsGame'; gameId: string }
    | { type: 'sportsLeague'; leagueId: string }
    | { type: 'hip4'; eventId: string; outcomeId?: string | number }
    | { type: 'upOrDown'; slug: string; side?: string }
    | { type: 'invite' | 'ref' | 'join'; code: string }
    | { type: 'socialPost'; postId: string }
    | { type: 'socialProfile'; profileId: string }
    | { type: 'dailyBrief'; slug: string }
    | { type: 'socialDigest'; deliveryId: string }
    | { type: 'marketDiscussion'; roomId: string }
    | { type: 'home' | 'worldCup' | 'portfolio' | 'cashback' | 'points' | 'explore' }
  );

/** By whom and with what a link was shared. */
export interface ShareTracking {
  referralCode?: string;
  shareType?: string;
  shareId?: string;
  utmSource?: string;
  utmMedium?: string;
  utmCampaign?: string;
}

const TRACKING_KEYS = [
  ['referralCode', 'ref'],
  ['shareType', 'share_type'],
  ['shareId', 'share_id'],
  ['utmSource', 'utm_source'],
  ['utmMedium', 'utm_medium'],
  ['utmCampaign', 'utm_campaign'],
] as const satisfies readonly [keyof ShareTracking, string][];

/** The website has other addresses for some of the app's own rooms. */
const WEB_PATHS: Readonly<Partial<Record<ShareRoute['type'], string>>> = {
  home: '/portfolio',
  worldCup: '/sports',
  explore: '/predictions',
};

const encoded = encodeURIComponent;

function toPath(route: ShareRoute): string {
  switch (route.type) {
    case 'guild':
      return `/guilds/${encoded(route.guildId)}`;
    case 'guildInvite':
      return `/guilds/invite/${encoded(route.inviteId)}`;
    case 'prediction':
      return `/prediction/${encoded(route.slug)}`;
    case 'sportsGame':
      return `/sports/game/${encoded(route.gameId)}`;
    case 'sportsLeague':
      return `/sports/league/${encoded(route.leagueId)}`;
    case 'hip4': {
      const { eventId, outcomeId } = route;
      const query = outcomeId === undefined ? '' : `?outcomeId=${encoded(outcomeId)}`;
      return `/hip4/${encoded(eventId)}${query}`;
    }
    case 'upOrDown':
      return `/up-or-down/${encoded(route.slug)}${route.side ? `?side=${route.side}` : ''}`;
    case 'invite':
    case 'ref':
      return `/${route.type}/${encoded(route.code)}`;
    case 'join':
      return `/join?ref=${encoded(route.code)}`;
    case 'socialPost':
      return `/prediction/social/post/${encoded(route.postId)}`;
    case 'socialProfile':
      return `/social/profile/${encoded(route.profileId)}`;
    case 'dailyBrief':
      return `/news/${encoded(route.slug)}`;
    case 'socialDigest':
      return `/social/digest/${encoded(route.deliveryId)}`;
    case 'marketDiscussion':
      return `/chat/${encoded(route.roomId)}`;
    case 'home':
      return '/(tabs)/home';
    case 'worldCup':
      return '/(tabs)/sports';
    case 'explore':
      return '/(tabs)/markets';
    case 'points':
      return '/airdrop';
    default:
      return `/${route.type}`;
  }
}

/** Tells the page behind a link who shared it, and with what. The query stands before a place on the page ("#top"). */
export function addTracking(link: string, tracking: ShareTracking): string {
  const query = TRACKING_KEYS.flatMap(([field, key]) => {
    const value = tracking[field];
    return value ? `${key}=${encoded(value)}` : [];
  }).join('&');
  if (!query) return link;
  const end = link.includes('#') ? link.indexOf('#') : link.length;
  const page = link.slice(0, end);
  return `${page}${page.includes('?') ? '&' : '?'}${query}${link.slice(end)}`;
}

/** A guild's links say nothing of who shared them. */
const withTracking = (path: string, route: ShareRoute): string =>
  route.type === 'guild' || route.type === 'guildInvite' ? path : addTracking(path, route);

/** The address within the app. */
export const generateRoutePath = (route: ShareRoute): string => withTracking(toPath(route), route);

/** The address on the website, for people without the app too. */
export const generateWebLink = (route: ShareRoute): string =>
  env.WEB_DOMAIN + withTracking(WEB_PATHS[route.type] ?? toPath(route), route);

/** What is put into a message. */
export const generateShareLink = generateWebLink;

/** Opens the app itself, where it is installed. */
export function generateAppLink(route: ShareRoute): string {
  const path = generateRoutePath(route);
  return `nuvra://${path.startsWith('/(tabs)') ? path : path.slice(1)}`;
}

export const getStoreUrl = (): string => PLAY_STORE_URL;
