import type { Href } from 'expo-router';
import { firstParam, type RouteParam } from '@/frame/routeParams';
import { GLOBAL_DESTINATION_ROUTES as TABS } from '@/frame/tabs/destinations';

// Where the links of earlier versions lead today.

export type RouteParams = Partial<Record<string, RouteParam>>;

const SEARCH = '/prediction/search';
const DISCOVER_TRADERS = '/(tabs)/feed/discover';

const word = (param?: RouteParam) => firstParam(param).trim().toLowerCase();

export function getLegacyMarketCompatibilityRoute(
  section?: RouteParam,
  venue?: RouteParam,
  openSearch?: RouteParam,
): string {
  if (word(venue)) return TABS.portfolio;
  if (word(section)) return word(section) === 'search' ? SEARCH : TABS.portfolio;
  return firstParam(openSearch) === '1' || word(openSearch) === 'true' ? SEARCH : TABS.markets;
}

const COPYING = ['copy', 'copied', 'copying', 'copy-trading', 'auto-copy'];

/** The markets tab once held what other tabs hold now. */
export function getLegacyPredictionSectionTarget(params: RouteParams): { pathname: string } {
  const [section, tab] = [word(params.section), word(params.tab)];
  const rows: [matches: boolean, pathname: string][] = [
    [word(params.platform) === 'hyperliquid', TABS.markets],
    [['hip4', 'outcomes', 'hyperliquid', 'perps'].includes(section), TABS.markets],
    [['sport', 'sports', 'worldcup', 'world-cup'].includes(section), TABS.sports],
    [['updown', 'up-or-down'].includes(section), TABS['up-down']],
    [COPYING.includes(section) || COPYING.includes(tab), TABS.feed],
    [['discover', 'leaderboard', 'best-traders'].includes(tab), DISCOVER_TRADERS],
    [['feed', 'social', 'traders'].includes(section), TABS.feed],
  ];
  return { pathname: rows.find(([matches]) => matches)?.[1] ?? TABS.markets };
}

/** Where a link to "/markets" with these parameters arrives. An empty section still hides the tab. */
export function getLegacyMarketsHref({ section, tab, venue, openSearch }: RouteParams): Href {
  return getLegacyMarketCompatibilityRoute(section ?? tab, venue, openSearch) as Href;
}
