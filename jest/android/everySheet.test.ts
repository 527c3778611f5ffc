import { globSync, readFileSync } from 'node:fs';
import type { FundedPerson } from '@sandbox/testing/readyPerson.ts';
import { dismissAllSheets, presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS, type SharedSheetId } from '@/frame/sheets/sheetIds';
import { GLOBAL_SHEET_REGISTRY } from '@/shell/sheets/registry';
import { setAppLanguage } from '@/ui/language';
import { expectContent, missingLine } from './content';
import { findHidden, holdSmallPhone, LARGE_TEXT, noteDrawnViews, WORDY } from './layout/drawnViews';
import { launch, settle, shown, signIn, until } from './phone';
import { SHEET_SAMPLES } from './samples';

let person: FundedPerson;
beforeAll(async () => {
  person = await signIn();
});
afterEach(async () => {
  await dismissAllSheets();
  await setAppLanguage('en');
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

test.each([...GLOBAL_SHEET_REGISTRY.keys()] as SharedSheetId[])('the sheet %s opens', async (id) => {
  const sample = SHEET_SAMPLES[id];
  if (!sample && takesPayload(id)) throw missingLine(`The sheet "${id}" needs a payload`, 'SHEET_SAMPLES');
  holdSmallPhone();
  await launch();
  const payload = await sample?.(person);
  // The host tells this once the content is loaded.
  const presented = jest.fn();
  await presentSheet(id, { ...payload, onSheetDidPresent: presented } as never);
  await until('the sheet has come up', () => presented.mock.calls.length > 0);
  await settle();
  expectContent(await shown(`sheet:${id}`));
  noteDrawnViews(id);
  holdSmallPhone(LARGE_TEXT);
  await setAppLanguage(WORDY);
  await settle();
  noteDrawnViews(`${id} with large text`);
});

test('a small phone hides nothing of these sheets', () => {
  expect(findHidden()).toEqual([]);
});
