import type { Page } from '@playwright/test';
import { PHRASE_WITHOUT_ACCOUNTS, walletLinksOf } from '../sandbox/services/linkedAccounts/walletLinks.ts';
import { linkTestAccounts } from '../sandbox/testing/linkTestAccounts.ts';
import { linkedAccountsOf, TEST_KEY, TEST_PHRASE } from '../sandbox/world/venue/linkedAccounts.ts';
import { expect, openApp, signOut, takePictures, test } from './app.ts';

const shown = (page: Page, testId: string) =>
  page.getByTestId(`connectedAccounts.${testId}`).filter({ visible: true });

/** A click on a sheet that is still coming up would miss. */
async function press(page: Page, testId: string) {
  await expect(shown(page, testId)).toBeInViewport({ ratio: 0.9 });
  await shown(page, testId).click();
}

/** Types into the open import sheet and imports. */
async function importText(page: Page, text: string) {
  await expect(shown(page, 'import.submit')).toBeInViewport({ ratio: 0.9 });
  await shown(page, 'import.field').fill(text);
  await shown(page, 'import.submit').click();
}

async function openImport(page: Page) {
  await press(page, 'switcher.add');
  await press(page, 'add.crypto');
}

/** The names of the keys that this browser holds for linked accounts. With `remove`, it loses them. */
const deviceKeys = (page: Page, { remove = false } = {}) =>
  page.evaluate(
    (removes) =>
      new Promise<string[]>((resolve, reject) => {
        const opening = indexedDB.open('nuvra-secrets');
        opening.onerror = () => reject(opening.error);
        opening.onsuccess = () => {
          const store = opening.result.transaction('secrets', 'readwrite').objectStore('secrets');
          const listing = store.getAllKeys();
          listing.onsuccess = () => {
            const names = listing.result.map(String).filter((name) => name.includes('device-signer'));
            if (removes) for (const name of names) store.delete(name);
            store.transaction.oncomplete = () => {
              opening.result.close();
              resolve(names);
            };
          };
        };
      }),
    remove,
  );

/** Everything that the page has stored as text. */
const storedTexts = (page: Page) =>
  page.evaluate(() => JSON.stringify([{ ...localStorage }, { ...sessionStorage }, location.href]));

test('a phrase brings its accounts, which are chosen, imported again and unlinked; it goes nowhere else', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  const sent: string[] = [];
  page.on('request', (request) => sent.push(`${request.url()} ${request.postData() ?? ''}`));
  page.on('console', (message) => sent.push(message.text()));
  const ada = await openSignedIn('/connected-accounts');
  await expect(shown(page, 'switcher.mpc')).toBeInViewport({ ratio: 1 });
  await press(page, 'switcher.add');
  await expect(shown(page, 'add.crypto')).toBeInViewport({ ratio: 1 });
  await takePictures(page, 'add-source');
  await press(page, 'add.crypto');
  await importText(page, `${TEST_PHRASE} twice`);
  await expect(shown(page, 'import.error')).toHaveText('Enter a valid recovery phrase.');
  await takePictures(page, 'import-bad-phrase');
  expect(await deviceKeys(page)).toEqual([]);

  await importText(page, ` ${TEST_PHRASE.toUpperCase()}\n`);
  await expect(shown(page, 'success')).toContainText('2 Polymarket accounts are linked.');
  await expect(shown(page, 'import.field')).toHaveCount(0);
  await takePictures(page, 'connected-accounts');
  const [first, second] = linkedAccountsOf(sandbox, ada.id);
  if (!first || !second) throw new Error('Nothing was linked');

  await press(page, 'switcher.open');
  await expect(shown(page, `switcher.${second.accountId}`)).toContainText('Ready to trade');
  await takePictures(page, 'account-switcher');
  await press(page, `switcher.${second.accountId}`);
  await expect(shown(page, 'switcher.open')).toContainText('Trading accountPolymarket account 2');

  // As on a new phone.
  expect(await deviceKeys(page, { remove: true })).toHaveLength(2);
  await openApp(page, '/connected-accounts');
  await expect(shown(page, `switcher.${second.accountId}`)).toContainText('Re-import to trade');
  const size = page.viewportSize() ?? { width: 390, height: 844 };
  await page.setViewportSize({ width: 360, height: 740 });
  await takePictures(page, 'account-switcher-narrow');
  await page.setViewportSize(size);
  await press(page, `switcher.${second.accountId}`);
  await importText(page, PHRASE_WITHOUT_ACCOUNTS);
  await expect(shown(page, 'import.error')).toHaveText(
    'This wallet does not control Polymarket account 2. Import the original wallet for this account.',
  );
  await takePictures(page, 'import-wrong-wallet');
  expect(await deviceKeys(page)).toEqual([]);
  await importText(page, TEST_PHRASE);
  await expect(shown(page, 'success')).toContainText(
    'Polymarket account 2 is ready to trade on this device.',
  );
  expect(await deviceKeys(page)).toHaveLength(2);

  const answers = [true, true];
  page.on('dialog', (dialog) => dialog.accept(String(answers.pop())));
  for (const { accountId } of [second, first]) {
    await press(page, 'switcher.open');
    await press(page, `switcher.manage.${accountId}`);
    await expect(shown(page, 'manage.unlink')).toBeInViewport({ ratio: 1 });
    if (accountId === second.accountId) await takePictures(page, 'manage-account');
    await press(page, 'manage.unlink');
    await expect(shown(page, 'manage.unlink')).toHaveCount(0);
  }
  expect(linkedAccountsOf(sandbox, ada.id)).toEqual([]);
  // The last account of a key takes it along.
  await expect.poll(() => deviceKeys(page)).toEqual([]);
  await expect(shown(page, 'switcher.open')).toContainText('Overview');

  const everything = `${sent.join('\n')}${await storedTexts(page)}`.toLowerCase();
  expect(everything).toContain('wallet-links');
  expect(everything).not.toContain(TEST_PHRASE.slice(0, 16));
  expect(everything).not.toContain(TEST_KEY.slice(2));
});

test('somebody who signed up on Polymarket by email brings the key that its page hands out', async ({
  page,
  context,
  sandbox,
  openSignedIn,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  const ada = await openSignedIn('/connected-accounts?add=1');
  const opening = context.waitForEvent('page');
  await press(page, 'add.email');
  const exportPage = await opening;
  await exportPage.getByRole('button', { name: 'Copy' }).click();
  await exportPage.getByText('Copied').waitFor();
  await exportPage.close();
  await press(page, 'import.paste');
  await expect(shown(page, 'import.field')).toHaveValue(/^0x/);
  await takePictures(page, 'import-exported-key');
  await press(page, 'import.submit');
  await expect(shown(page, 'success')).toContainText('1 Polymarket account is linked.');
  expect(linkedAccountsOf(sandbox, ada.id)).toMatchObject([{ walletType: 'magic_proxy' }]);
});

test('a link whose answer is lost is found; one that its owner walks out on leaves no key', async ({
  page,
  context,
  sandbox,
  openSignedIn,
  quietConsole,
}) => {
  quietConsole.allow(/Failed to load resource/);
  const ada = await openSignedIn('/connected-accounts');
  // A browser may repeat a request whose connection was cut.
  const path = /\/wallet-links$/;
  const mend = sandbox.faults.add({ kind: 'lose-answer', method: 'POST', path, times: Infinity });
  await openImport(page);
  await importText(page, PHRASE_WITHOUT_ACCOUNTS);
  await expect(shown(page, 'success')).toContainText(
    'Your wallet is connected. No existing Polymarket account was found.',
  );
  mend();
  expect(walletLinksOf(sandbox, ada.id)).toHaveLength(1);
  expect(await deviceKeys(page)).toHaveLength(2);
  await deviceKeys(page, { remove: true });

  const [account] = linkTestAccounts(sandbox, ada.id, { ready: false });
  await openApp(page, `/connected-accounts?reimport=1&accountId=${account.accountId}`);
  let goOn = () => {};
  const hasLeft = new Promise<void>((resolve) => {
    goOn = resolve;
  });
  await page.route(/provider-authentication\/challenge$/, async (route) => {
    await hasLeft;
    await route.continue();
  });
  await importText(page, TEST_PHRASE);
  await expect.poll(() => deviceKeys(page)).toHaveLength(2);
  const other = await context.newPage();
  await openApp(other, '/account');
  await signOut(other);
  await expect(shown(page, 'signedOut')).toBeVisible();
  goOn();
  await expect.poll(() => deviceKeys(page)).toEqual([]);
  expect(await page.locator('body').innerHTML()).not.toContain(TEST_PHRASE.slice(0, 16));
});
