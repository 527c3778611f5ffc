import type { Page } from '@playwright/test';
import { deposits, payInto } from '../sandbox/world/money/depositIntents.ts';
import { expect, openApp, shown, takePictures, test } from './app.ts';

const ADDRESSES = /\/deposit-intents$/;

const dock = (page: Page, part: string) => page.getByTestId(`global.dock.${part}`).filter({ visible: true });
/** The card breaks a long address into lines. */
const shownAddress = async (page: Page) =>
  (await shown(page, 'funding.address.address').innerText()).replace(/\s/g, '');

async function chooseNetwork(page: Page, key: string) {
  await shown(page, 'funding.route.network').click();
  await shown(page, `funding.network.${key}`).click();
}

test('a new person sets up trading, gets an address, pays, and sees the money arrive', async ({
  page,
  sandbox,
  openSignedIn,
  quietConsole,
}) => {
  test.setTimeout(180_000);
  quietConsole.allow(/status of 503/);
  // The app sets new accounts up by itself. Here that fails until the person asks for it.
  const fault = {
    kind: 'error',
    path: /setup\/execute$/,
    status: 503,
    times: Number.POSITIVE_INFINITY,
  } as const;
  const mendSetup = sandbox.faults.add(fault);
  await page.setViewportSize({ width: 360, height: 740 });
  const { id } = await openSignedIn('/prediction', { ready: false });
  const addressFor = (networkKey: string) =>
    [...deposits(sandbox).intents.values()].findLast(
      ({ ownerId, route }) => ownerId === id && route.networkKey === networkKey,
    )?.depositAddress;

  // A link leads here without any setup: there is no address before there is an account.
  await openApp(page, '/funding/deposit?destination=polymarket');
  await takePictures(page, 'methods');
  await shown(page, 'funding.predict.crypto').click();
  await expect(shown(page, 'funding.setup')).toBeVisible();
  await takePictures(page, 'setup-first');
  expect(deposits(sandbox).intents.size).toBe(0);

  await openApp(page, '/prediction');
  await expect(dock(page, 'account.attention')).toBeVisible();
  await dock(page, 'funds').click();
  const retry = shown(page, 'tradingSetup').getByRole('button', { name: 'Retry' });
  await expect(retry).toBeVisible();
  mendSetup();
  await retry.click();
  await shown(page, 'tradingSetup.done').click({ timeout: 30_000 });
  await expect(shown(page, 'tradingSetup')).toHaveCount(0);
  const cash = async () => Number((await dock(page, 'balance').innerText()).replace(/[$,]/g, ''));
  await expect.poll(cash).toBeGreaterThan(0);
  const before = await cash();

  await dock(page, 'funds').click();
  await takePictures(page, 'chooser');
  await shown(page, 'predict-funding.entry.deposit-crypto').click();
  await expect(shown(page, 'funding.address.route')).toContainText('Send USDC on Solana');
  const solanaAddress = await shownAddress(page);
  expect(solanaAddress).toBe(addressFor('solana-usdc'));
  await takePictures(page, 'address');

  // The answer for one network comes after that for the next.
  await shown(page, 'funding.route.network').click();
  await expect(shown(page, 'funding.network-picker')).toBeVisible();
  await takePictures(page, 'networks');
  sandbox.faults.add({ kind: 'late', method: 'POST', path: ADDRESSES, delayMs: 3000 });
  const lateAnswer = page.waitForResponse((answer) => ADDRESSES.test(answer.url()));
  await shown(page, 'funding.network.polygon-usdc').click();
  await expect(shown(page, 'funding.address.requesting')).toBeVisible();
  await takePictures(page, 'requesting');
  await chooseNetwork(page, 'base-usdc');
  await expect(shown(page, 'funding.address.route')).toContainText('Send USDC on Base');
  await lateAnswer;
  await page.waitForTimeout(500);
  const baseAddress = await shownAddress(page);
  expect(baseAddress).toBe(addressFor('base-usdc'));
  expect([solanaAddress, addressFor('polygon-usdc')]).not.toContain(baseAddress);

  payInto(sandbox, baseAddress, '25');
  const check = shown(page, 'funding.receipts.check');
  await check.click();
  await expect(shown(page, 'funding.status')).toContainText('Deposit detected');
  await expect(shown(page, 'funding.deposit-pending')).toContainText('25 USDC on the way');
  await shown(page, 'funding.deposit-pending').scrollIntoViewIfNeeded();
  await takePictures(page, 'detected');
  await shown(page, 'funding.receipts').scrollIntoViewIfNeeded();
  await takePictures(page, 'receipts');
  const arrivals = page.getByText('Deposit arrived', { exact: true });
  await expect(arrivals).toBeVisible({ timeout: 40_000 });
  await expect(shown(page, 'funding.transfer')).toHaveCount(0);
  await expect(arrivals).toHaveCount(1);
  const dollars = (before + 25).toLocaleString('en-US', { style: 'currency', currency: 'USD' });
  await expect(shown(page, 'predict-funding.entry.intro')).toContainText(dollars);
  await takePictures(page, 'arrived');

  // The next visit starts where this one ended.
  await shown(page, 'predict-funding.entry.deposit-crypto').click();
  await expect(shown(page, 'funding.address.route')).toContainText('Send USDC on Base');
  await shown(page, 'funding.header.close').click();
  await shown(page, 'predict-funding.entry.close').click();
  await expect(dock(page, 'balance')).toHaveText(dollars);
  await expect(arrivals).toHaveCount(0, { timeout: 10_000 });
});
