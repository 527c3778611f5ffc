import { globSync, readFileSync } from 'node:fs';
import type { FundedPerson } from '@sandbox/testing/readyPerson.ts';
import { within } from '@testing-library/react-native';
import { type Href, router } from 'expo-router';
import { dismissAllSheets, presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { GLOBAL_SHEET_REGISTRY } from '@/shell/sheets/registry';
import { launch, ROUTES, settle, shown, signIn, until, visitedRoutes } from './phone';
import { GUARDED_ROUTES, REDIRECTS, ROUTE_SAMPLES, SHEET_SAMPLES } from './samples';

let person: FundedPerson;
beforeAll(async () => {
  person = await signIn();
});
afterEach(dismissAllSheets);

const missingLine = (what: string, table: string) =>
  new Error(`${what}: add a line to ${table} in jest/android/samples.ts`);

/** Something to read, and not the notice that stands in for a modal without its payload. */
function expectContent(view: Parameters<typeof within>[0]) {
  expect(within(view).queryAllByText(/\S/)).not.toHaveLength(0);
  expect(within(view).queryByTestId('actionModal.expired')).toBeNull();
}

test.each(ROUTES)('the route %s opens', async (route) => {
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
});

/** Payloads are types, so only the sources tell which sheets take one. */
const payloadDeclarations = globSync('src/**/*.{ts,tsx}')
  .filter((file) => !file.includes('.test'))
  .flatMap(
    (file) => readFileSync(file, 'utf8').match(/^( *)(export )?interface SheetPayloads \{.*?^\1\}/gms) ?? [],
  )
  .join('\n');
const takesPayload = (id: string) =>
  Object.entries(SHEET_IDS).some(
    ([name, value]) => value === id && payloadDeclarations.includes(`[SHEET_IDS.${name}]`),
  );

test.each([...GLOBAL_SHEET_REGISTRY.keys()])('the sheet %s opens', async (id) => {
  const sample = SHEET_SAMPLES[id];
  if (!sample && takesPayload(id)) throw missingLine(`The sheet "${id}" needs a payload`, 'SHEET_SAMPLES');
  await launch();
  const payload = await sample?.(person);
  // The host tells this once the content is loaded.
  const presented = jest.fn();
  await presentSheet(id, { ...payload, onSheetDidPresent: presented } as never);
  await until('the sheet has come up', () => presented.mock.calls.length > 0);
  await settle();
  expectContent(await shown(`sheet:${id}`));
});

test('no sample is left over from a route that is gone', () => {
  expect(ROUTES).toEqual(expect.arrayContaining(Object.keys({ ...ROUTE_SAMPLES, ...REDIRECTS })));
});
