import { writeFileSync } from 'node:fs';
import { givePosition } from '@sandbox/testing/givePosition.ts';
import type { FundedPerson } from '@sandbox/testing/readyPerson.ts';
import { findEvent, settleMarket } from '@sandbox/world/markets/world.ts';
import { type Href, router } from 'expo-router';
import { dismissAllSheets, presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS, type SharedSheetId } from '@/frame/sheets/sheetIds';
import { GLOBAL_SHEET_REGISTRY } from '@/shell/sheets/registry';
import { setAppLanguage } from '@/ui/language';
import { holdSmallPhone, noteDrawnViews, screens } from './layout/drawnViews';
import { openOwnSheets } from './layout/ownSheets';
import { launch, ROUTES, settle, signIn, until } from './phone';
import { ROUTE_SAMPLES, SHEET_SAMPLES } from './samples';
import { sandbox } from './outside';

const LANG = process.env.CUT_LANG ?? 'pt-BR';
let person: FundedPerson;
beforeAll(async () => {
  person = await signIn();
  await setAppLanguage(LANG as never);
  const { id } = person;
  givePosition(sandbox, id, { market: findEvent(sandbox, 'who-will-be-the-next-mayor-of-port-halden')?.markets[0], outcome: 0, shares: 12345.67, price: 0.31 });
  givePosition(sandbox, id, { market: findEvent(sandbox, 'will-turnout-in-the-norlund-election-exceed-70')?.markets[0], outcome: 1, shares: 120.5 });
  const won = givePosition(sandbox, id, { shares: 300 }).market;
  const lost = givePosition(sandbox, id, { shares: 30 }).market;
  settleMarket(sandbox, won, 0);
  settleMarket(sandbox, lost, 1);
});
afterEach(dismissAllSheets);
afterAll(() => writeFileSync(`/tmp/cut-screens-${LANG}.json`, JSON.stringify(screens)));

async function noteAll(name: string) {
  noteDrawnViews(`${name} 1`);
  for (const scale of [1.3, 2]) {
    holdSmallPhone(scale);
    await settle();
    noteDrawnViews(`${name} ${scale}`);
  }
}

test.each(ROUTES)('the route %s opens', async (route) => {
  holdSmallPhone();
  openOwnSheets(true);
  await launch();
  const params = (await ROUTE_SAMPLES[route]?.(person)) ?? {};
  router.push({ pathname: `/${route.replace(/(^|\/)index$/, '')}`, params } as Href);
  await settle();
  await noteAll(route);
});

test.each([...GLOBAL_SHEET_REGISTRY.keys()] as SharedSheetId[])('the sheet %s opens', async (id) => {
  const sample = SHEET_SAMPLES[id];
  holdSmallPhone();
  await launch();
  const payload = await sample?.(person);
  const presented = jest.fn();
  await presentSheet(id, { ...payload, onSheetDidPresent: presented } as never);
  await until('the sheet has come up', () => presented.mock.calls.length > 0);
  await settle();
  await noteAll(id);
});
