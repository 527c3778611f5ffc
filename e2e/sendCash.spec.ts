import type { Page } from '@playwright/test';
import type { Sandbox } from '../sandbox/sandbox.ts';
import { bridgeRequests, steerBridges } from '../sandbox/services/chains/bridgeRequests.ts';
import { steerQuotes } from '../sandbox/services/chains/relayQuotes.ts';
import { type FundedPerson, fundedPerson } from '../sandbox/testing/readyPerson.ts';
import { tokenBySymbol } from '../sandbox/world/chains/tokens.ts';
import { enterByCode, expect, openApp, pressUntil, signOut, takePictures, test } from './app.ts';
import { ARRIVAL, moneyOf } from './money.ts';
import { confirmSend, enterAmount, enterRecipient, sendStep } from './payments.ts';
import { slide } from './slide.ts';

// The smallest phone: what fits here fits everywhere.
test.use({ viewport: { width: 360, height: 640 } });

/** What somebody has in cash, and what Maya has received on Base. */
const balancesOf = (sandbox: Sandbox, sender: FundedPerson) => ({
  cash: moneyOf(sandbox, sender).polymarket,
  maya: moneyOf(sandbox, fundedPerson(sandbox, 'maya@nuvra.example')).base,
});

/** As a button in the app does, so that there is a screen to go back to. */
const openInApp = (page: Page, path: string) =>
  page.evaluate((address) => {
    history.pushState(null, '', address);
    dispatchEvent(new PopStateEvent('popstate'));
  }, path);

test('cash goes to a username, once, and the name heads the recents', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  test.setTimeout(240_000);
  const person = await openSignedIn('/home');
  const before = balancesOf(sandbox, person);
  await openInApp(page, '/send');
  await pressUntil(sendStep(page, 'recipient.source'), sendStep(page, 'source-sheet'));
  await takePictures(page, 'source');
  await sendStep(page, 'source-sheet.close').click();
  await enterRecipient(page);
  await takePictures(page, 'network');
  await pressUntil(sendStep(page, 'network-base'), sendStep(page, 'cash.amount'));
  await page.keyboard.type('1');
  await expect(sendStep(page, 'cash.amount.hint')).toContainText('at least $2.00');
  await takePictures(page, 'amount');
  await page.keyboard.press('Backspace');
  await enterAmount(page, '25');
  await expect(sendStep(page, 'cash.confirm')).toBeEnabled(ARRIVAL);
  await takePictures(page, 'review');

  // Nobody leaves while the payment is being made, and a second slide does nothing.
  sandbox.faults.add({ kind: 'late', path: /wallet-tx\/execute$/, delayMs: 4000 });
  await slide(page, sendStep(page, 'cash.confirm'));
  await sendStep(page, 'cash.confirm').press('Enter');
  await page.evaluate(() => history.back());
  await expect(page.getByTestId('transfer.header.close')).toBeDisabled();
  await expect(sendStep(page, 'result')).toContainText('On its way', ARRIVAL);
  await takePictures(page, 'on-its-way');
  await expect(sendStep(page, 'result')).toContainText('Delivered', ARRIVAL);
  await takePictures(page, 'delivered');
  const after = balancesOf(sandbox, person);
  expect(before.cash - after.cash).toBe(25);
  expect(after.maya - before.maya).toBeCloseTo(24.92, 1);

  await sendStep(page, 'result.done').click();
  await expect(sendStep(page, 'modal')).toHaveCount(0);
  await openInApp(page, '/send');
  await expect(page.getByText('maya.nuvra')).toBeVisible();
  await takePictures(page, 'recents');
  // Somebody else's address, made to begin and end like Maya's.
  const { evm } = fundedPerson(sandbox, 'maya@nuvra.example');
  await sendStep(page, 'recipient.input').fill(
    `${evm.slice(0, 6)}${'1'.repeat(32)}${evm.slice(-4)}`.toLowerCase(),
  );
  await expect(sendStep(page, 'recipient')).toContainText('This address looks like');
  await expect(sendStep(page, 'recipient.continue')).toBeDisabled();
  await takePictures(page, 'lookalike');
  await sendStep(page, 'recipient.acknowledge').click();
  await expect(sendStep(page, 'recipient.continue')).toBeEnabled();
  await sendStep(page, 'recipient.input').fill('');
  await page.getByText('maya.nuvra').click();
  await expect(sendStep(page, 'recipient.accepted')).toContainText('USDC on Base');
  await takePictures(page, 'recipient');

  await openApp(page, '/account');
  await signOut(page);
  await enterByCode(page, sandbox, 'ben@example.com');
  await openApp(page, '/send');
  await expect(sendStep(page, 'recipient.input')).toBeVisible();
  await expect(page.getByText('maya.nuvra')).toHaveCount(0);
});

test('neither a token’s contract nor an address of another family can be paid', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  await openSignedIn('/send');
  const usdc = tokenBySymbol('base', 'USDC').asset;
  await sendStep(page, 'recipient.input').fill(usdc);
  await expect(sendStep(page, 'recipient')).toContainText('contract, not a wallet');
  await expect(sendStep(page, 'recipient.continue')).toBeDisabled();

  await openApp(page, `/send?tokenAddress=${usdc}&chain=base`);
  await sendStep(page, 'recipient.input').fill(fundedPerson(sandbox, 'maya@nuvra.example').solana);
  await expect(sendStep(page, 'recipient')).toContainText('can’t receive on Base');
  await expect(sendStep(page, 'recipient.continue')).toBeDisabled();
});

test('after lost answers and a reload, the same send stays locked until its end is known', async ({
  page,
  sandbox,
  openSignedIn,
  quietConsole,
}) => {
  test.setTimeout(240_000);
  quietConsole.allow(/Failed to load resource|ERR_/);
  const person = await openSignedIn('/send');
  const before = balancesOf(sandbox, person);
  steerBridges(sandbox, person.id, 'pending');
  for (const path of [/wallet-tx\/execute$/, /relay\/status/])
    sandbox.faults.add({ kind: 'lose-answer', path });
  await enterRecipient(page);
  await enterAmount(page, '25');
  await confirmSend(page);
  await expect(sendStep(page, 'result')).toContainText('On its way', ARRIVAL);

  await openApp(page, '/send');
  await enterRecipient(page);
  await enterAmount(page, '25');
  await confirmSend(page);
  await expect(sendStep(page, 'cash.review.error')).toContainText('already sent this amount', ARRIVAL);
  await takePictures(page, 'locked');
  expect(before.cash - balancesOf(sandbox, person).cash).toBe(25);

  // Once the bridge has given the money back, the same can be sent again.
  steerBridges(sandbox, person.id, 'refunds');
  const ends = () => [...bridgeRequests(sandbox).values()].map(({ end }) => end);
  await expect.poll(ends, ARRIVAL).toContain('refund');
  steerBridges(sandbox, person.id);
  await confirmSend(page);
  await expect(sendStep(page, 'result')).toContainText('On its way', ARRIVAL);
  // Closed while it is under way, it is told of elsewhere.
  await sendStep(page, 'result.done').click();
  await expect(page.getByText('Transfer complete!')).toBeVisible(ARRIVAL);
  expect(balancesOf(sandbox, person).maya - before.maya).toBeCloseTo(24.92, 1);

  steerQuotes(sandbox, person.id, 'other-recipient');
  await openApp(page, '/send');
  await enterRecipient(page);
  await enterAmount(page, '20');
  await expect(sendStep(page, 'cash.review.error')).toContainText('different transfer', ARRIVAL);
  await expect(sendStep(page, 'cash.confirm')).toBeDisabled();
  await takePictures(page, 'no-quote');
});
