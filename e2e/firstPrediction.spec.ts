import type { Page } from '@playwright/test';
import type { Sandbox } from '../sandbox/sandbox.ts';
import { cashOf } from '../sandbox/world/money/pockets.ts';
import { steerMoney } from '../sandbox/world/money/steering.ts';
import { firstSteps } from '../sandbox/world/people/firstSteps.ts';
import { profileOf } from '../sandbox/world/people/profiles.ts';
import { positionsOf } from '../sandbox/world/venue/venueAccount.ts';
import { expect, openApp, pull, takePictures, test } from './app.ts';
import { outcomes } from './marketsTab.ts';
import { pickNo, slideToBuy, welcome } from './newcomer.ts';

const PICKER = '/prediction/first-prediction';

const openMarkets = (page: Page) => page.getByTestId('tabBar').getByRole('tab', { name: 'Markets' }).click();

/** From a person's first screen to the invitation. */
async function meetInvitation(page: Page, sandbox: Sandbox) {
  firstSteps(sandbox).areDue = true;
  await openApp(page, '/sports');
  await openMarkets(page);
  await page.getByRole('button', { name: 'Skip' }).click();
  await expect(welcome(page, 'start')).toBeVisible();
}

test('somebody new is invited, picks No, reads the rules and buys with Nuvra’s money', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  const { id } = await openSignedIn('/sports');
  const cash = cashOf(sandbox, id);
  await meetInvitation(page, sandbox);
  await takePictures(page, 'invitation');
  await welcome(page, 'start').click();
  await expect(page).toHaveURL(PICKER);
  await expect(welcome(page, 'markets')).toBeVisible();
  await takePictures(page, 'markets');
  await page
    .getByTestId(/^welcome\.rules\./)
    .first()
    .click();
  await expect(welcome(page, 'rules')).toContainText('What counts as Yes?');
  await takePictures(page, 'rules');
  await welcome(page, 'back').click();
  await pickNo(page);
  await takePictures(page, 'review');

  sandbox.faults.add({ kind: 'late', path: /prepare-welcome$/, delayMs: 3000 });
  await slideToBuy(page);
  await expect(welcome(page, 'placing')).toBeVisible();
  await takePictures(page, 'placing');
  steerMoney(sandbox, { stuckIn: 'settling' });
  await expect(welcome(page, 'processing')).toBeVisible();
  await takePictures(page, 'processing');
  steerMoney(sandbox, { stuckIn: null });
  await expect(welcome(page, 'confirmed')).toBeVisible();
  await takePictures(page, 'confirmed');

  const shares = positionsOf(sandbox, id)[0]?.shares.toFixed(2);
  await expect(welcome(page, 'receipt')).toContainText(`${shares} No`);
  expect(cashOf(sandbox, id)).toEqual(cash);
  await welcome(page, 'view-position').click();
  await takePictures(page, 'position');
  await welcome(page, 'explore').click();
  await expect(outcomes(page).first()).toBeVisible();
  await page.getByTestId('tabBar').getByRole('tab', { name: 'Portfolio' }).click();
  await expect(page.getByText(`pays $${shares}`)).toBeVisible();

  await openApp(page, PICKER);
  await expect(welcome(page, 'status')).toContainText('There’s no free prediction for you right now');
  await takePictures(page, 'none-offered');
  await openApp(page, '/prediction');
  await expect(outcomes(page).first()).toBeVisible();
  await page.waitForTimeout(1500);
  await expect(welcome(page, 'notice')).toHaveCount(0);
});

test('whoever says “Not now” is reminded; prices and orders that fail leave another try', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  const { id } = await openSignedIn('/sports');
  await meetInvitation(page, sandbox);
  await welcome(page, 'not-now').click();
  await expect(welcome(page, 'notice')).toBeVisible();
  await takePictures(page, 'notice');
  await welcome(page, 'notice.open').click();

  await pickNo(page);
  await pull(sandbox, '/welcome', { mishap: 'worse-price' });
  await slideToBuy(page);
  await expect(welcome(page, 'expired')).toBeVisible();
  await takePictures(page, 'expired');
  await welcome(page, 'refresh').click();
  await expect(welcome(page, 'confirm')).toBeEnabled();
  steerMoney(sandbox, { endsIn: 'unfilled' });
  await slideToBuy(page);
  await expect(welcome(page, 'no-fill')).toBeVisible();
  await takePictures(page, 'no-fill');
  await welcome(page, 'again').click();
  await expect(page.getByText('your existing $1.10 Nuvra credit')).toBeVisible();
  await pickNo(page);
  await takePictures(page, 'review-with-credit');

  steerMoney(sandbox, { endsIn: 'manual_review' });
  await slideToBuy(page);
  await expect(page.getByText('We need to check your prediction')).toBeVisible();
  await takePictures(page, 'manual-review');
  await welcome(page, 'explore').click();
  await expect(welcome(page, 'notice')).toHaveCount(0);
  expect(positionsOf(sandbox, id)).toEqual([]);
});

test('the notice goes for good, and whoever has stopped trading is offered nothing', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  const person = await openSignedIn('/sports');
  await meetInvitation(page, sandbox);
  await welcome(page, 'not-now').click();
  await welcome(page, 'notice.dismiss').click();
  await expect(welcome(page, 'notice')).toHaveCount(0);

  profileOf(sandbox, person).tradingRestriction = { scope: 'polymarket', reason: 'self_exclusion' };
  await openApp(page, PICKER);
  await expect(welcome(page, 'status')).toContainText('trading is turned off');
  await takePictures(page, 'self-excluded');
});

const PURCHASES = '/api/v1/predictions/purchases/';

for (const lost of ['prepare-welcome', 'execute', 'status'] as const) {
  test(`with the answer lost at ${lost}, also across a reload, it is bought once`, async ({
    page,
    sandbox,
    openSignedIn,
    quietConsole,
  }) => {
    quietConsole.allow(/ERR_|Failed to load/);
    const { id } = await openSignedIn('/sports');
    firstSteps(sandbox).areDue = true;
    await openApp(page, PICKER);
    await pickNo(page);

    const path = PURCHASES + (lost === 'status' ? 'execute' : lost);
    sandbox.faults.add({ kind: 'lose-answer', path });
    // Nobody can tell how it went, until the app is open again.
    const reconnect = sandbox.faults.add({
      kind: 'unreachable',
      path: PURCHASES,
      method: 'GET',
      times: Infinity,
    });
    if (lost !== 'status') reconnect();
    await slideToBuy(page);
    if (lost === 'prepare-welcome') {
      await expect(page.getByText('Nothing was bought.')).toBeVisible();
      expect(positionsOf(sandbox, id)).toEqual([]);
      await slideToBuy(page);
    }
    await expect(welcome(page, 'processing')).toBeVisible();
    await openApp(page, PICKER);
    if (lost === 'status') {
      await expect(welcome(page, 'processing')).toBeVisible();
      await takePictures(page, 'resumed');
      reconnect();
    }
    await expect(welcome(page, 'confirmed').or(welcome(page, 'no-fill'))).toBeVisible();
    await expect(welcome(page, 'receipt')).toContainText(
      `${positionsOf(sandbox, id)[0]?.shares.toFixed(2)} No`,
    );
    expect(positionsOf(sandbox, id)).toHaveLength(1);
    await takePictures(page, 'confirmed-after-reload');
  });
}
