import type { FundedPerson } from '@sandbox/testing/readyPerson.ts';
import { type Href, router } from 'expo-router';
import { dismissAllSheets } from '@/frame/sheets/presentSheet';
import { setAppLanguage } from '@/ui/language';
import { expectContent, missingLine } from './content';
import { findHidden, holdSmallPhone, LARGE_TEXT, noteDrawnViews, WORDY } from './layout/drawnViews';
import { openOwnSheets } from './layout/ownSheets';
import { launch, ROUTES, settle, shown, signIn, until, visitedRoutes } from './phone';
import { GUARDED_ROUTES, REDIRECTS, ROUTE_SAMPLES } from './samples';

let person: FundedPerson;
beforeAll(async () => {
  person = await signIn();
});
afterEach(async () => {
  await dismissAllSheets();
  await setAppLanguage('en');
});

test.each(ROUTES)('the route %s opens', async (route) => {
  holdSmallPhone();
  openOwnSheets(false);
  await launch();
  const params = (await ROUTE_SAMPLES[route]?.(person)) ?? {};
  for (const [, name = ''] of route.matchAll(/\[(?:\.\.\.)?(\w+)\]/g)) {
    if (!(name in params)) throw missingLine(`The route "${route}" needs "${name}"`, 'ROUTE_SAMPLES');
  }
  router.push({ pathname: `/${route.replace(/(^|\/)index$/, '')}`, params } as Href);
  const isGuarded = GUARDED_ROUTES.includes(route);
  if (!isGuarded) await until('the route is mounted', () => visitedRoutes.has(route));
  await settle();
  expect(visitedRoutes.has(route)).toBe(!isGuarded);
  expectContent(await shown(`route:${REDIRECTS[route] ?? route}`));
  noteDrawnViews(route);
  holdSmallPhone(LARGE_TEXT);
  await setAppLanguage(WORDY);
  openOwnSheets(true);
  await settle();
  noteDrawnViews(`${route} with large text`);
});

test('a small phone hides nothing of these screens and of their own sheets', () => {
  expect(findHidden()).toEqual([]);
});

test('no sample is left over from a route that is gone', () => {
  expect(ROUTES).toEqual(expect.arrayContaining(Object.keys({ ...ROUTE_SAMPLES, ...REDIRECTS })));
});
