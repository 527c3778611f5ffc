import type { FundedPerson } from '@sandbox/testing/readyPerson.ts';
import { allClans } from '@sandbox/world/social/clans.ts';
import { crowdMembers } from '@sandbox/world/social/members.ts';
import { dismissAllSheets, presentSheet } from '@/frame/sheets/presentSheet';
import type { SharedSheetId } from '@/frame/sheets/sheetIds';
import { SETTINGS_PAGES } from '@/shell/routes/SettingsRoutes';
import { GLOBAL_SHEET_REGISTRY } from '@/shell/sheets/registry';
import { sandbox } from '../outside';
import { ROUTES } from '../phone';
import { ROUTE_SAMPLES, SHEET_SAMPLES } from '../samples';
import type { Opening } from './drawing';

export interface Page {
  /** A route by its file, an address below a route that serves several pages, or "sheet share-card". */
  name: string;
  /** It may give the app what the page shows, so it is called for every drawing. */
  open(person: FundedPerson): Promise<Opening>;
}

/** Draws next to nothing itself. */
export const PLAINEST = 'settings/legal';

/** Only development builds have these. */
const DEVELOPERS = /^(developer|gallery|design-system|preview|startup-flow-replay)/;

const routes: Page[] = ROUTES.filter((route) => !DEVELOPERS.test(route)).map((route) => ({
  name: route,
  open: async (person) => ({ address: addressOf(route, (await ROUTE_SAMPLES[route]?.(person)) ?? {}) }),
}));

/** One route serves several of these, and its sample opens one. */
const pages: Page[] = [
  ...SETTINGS_PAGES.map((page) => `settings/${page}`),
  ...['guilds/create', `guilds/invite/${allClans(sandbox)[0]?.id}`, 'support/inbox'],
  ...['social/contributions', `social/profile/${crowdMembers()[0]?.profileId}`, 'prediction/social/search'],
].map((name) => ({ name, open: async () => ({ address: `/${name}` }) }));

const sheetIds = [...GLOBAL_SHEET_REGISTRY.keys()] as SharedSheetId[];
const sheets: Page[] = sheetIds.map((id) => ({
  name: `sheet ${id}`,
  async open(person) {
    const payload = await SHEET_SAMPLES[id]?.(person);
    return {
      address: `/${PLAINEST}`,
      async present() {
        await dismissAllSheets();
        await presentSheet(id, payload as never);
      },
    };
  },
}));

export const PAGES: readonly Page[] = [...routes, ...pages, ...sheets];

/** What the path has no place for is in the query. */
function addressOf(route: string, params: Record<string, string | string[]>): string {
  const query = new URLSearchParams();
  let path = `/${route.replace(/\([^)]*\)\//g, '').replace(/(^|\/)index$/, '')}`;
  for (const [name, value] of Object.entries(params)) {
    const text = [value].flat().map(encodeURIComponent).join('/');
    const place = [`[${name}]`, `[...${name}]`].find((one) => path.includes(one));
    if (place) path = path.replace(place, text);
    else query.set(name, String(value));
  }
  return `${path}${query.size > 0 ? `?${query}` : ''}`;
}
