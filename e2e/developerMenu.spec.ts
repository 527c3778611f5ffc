import type { Page } from '@playwright/test';
import { arrangeAccount } from '../sandbox/world/hyperliquid/arrange.ts';
import { rampOrdersOf } from '../sandbox/world/ramp/rampOrders.ts';
import { steerRamp } from '../sandbox/world/ramp/rampSteering.ts';
import { venueAccountOf } from '../sandbox/world/venue/venueAccount.ts';
import { expect, newest, openApp, pressUntil, takePictures, test } from './app.ts';
import { slide } from './slide.ts';

const part = (page: Page, id: string) => newest(page, `developer.${id}`);
const round = (page: Page, id: string) => newest(page, `upOrDown.${id}`);

test('a feature that is switched off here stays off until the reset', async ({ page, openSignedIn }) => {
  await openSignedIn('/settings');
  await newest(page, 'settings.developer-menu').click();
  await expect(part(page, 'flag.seasonXp')).toContainText('Server: on');
  await takePictures(page, 'developer-menu');
  await part(page, 'flag.seasonXp').click();
  await expect(part(page, 'flags')).toContainText('1 override(s) active');
  await takePictures(page, 'developer-flags');

  const expectAirdrop = async (isOffered: boolean) => {
    await newest(page, 'right-edge-menu.handle').click();
    await expect(newest(page, 'right-edge-menu.settings')).toBeVisible();
    await expect(page.getByTestId('right-edge-menu.airdrop')).toHaveCount(isOffered ? 1 : 0);
  };
  await openApp(page, '/up-or-down');
  await expectAirdrop(false);
  await page.reload();
  await expectAirdrop(false);
  await openApp(page, '/developer-menu');
  await part(page, 'flags.reset').click();
  await expect(part(page, 'flags')).toContainText('Using server values');
  await openApp(page, '/up-or-down');
  await expectAirdrop(true);
});

test('connections and the figures of the account are those of the moment', async ({
  page,
  sandbox,
  openSignedIn,
  quietConsole,
}) => {
  quietConsole.allow(/WebSocket|ERR_/);
  const { evm } = await openSignedIn('/prediction');
  arrangeAccount(sandbox, evm, { abstraction: 'unifiedAccount', perps: '120', spot: '30.5', builderFee: 10 });
  await openApp(page, '/developer-menu');
  const account = part(page, 'account');
  await expect(account).toContainText('UI Available to Trade$150.50');
  await expect(account).toContainText('mode isUnifiedyes');
  await expect(account).toContainText('builder fee approvedyes (0.0100%)');
  arrangeAccount(sandbox, evm, { abstraction: 'disabled' });
  await part(page, 'account.refresh').click();
  await expect(account).toContainText('UI Available to Trade$120.00');
  await takePictures(page, 'developer-account');

  const sockets = part(page, 'sockets');
  await expect(async () => {
    await part(page, 'sockets.refresh').click();
    await expect(sockets).toContainText('Nuvra Transportconnected', { timeout: 500 });
  }).toPass();
  sandbox.faults.add({ kind: 'unreachable', path: '/', times: Number.POSITIVE_INFINITY });
  sandbox.cutSockets();
  await expect(sockets).toContainText('Nuvra Transportconnected');
  await part(page, 'sockets.refresh').click();
  await expect(sockets).toContainText('0/3 connected');
  sandbox.faults.clear();
  await takePictures(page, 'developer-sockets');
});

test("Mercuryo's test page opens once, and only from its own host", async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  const { id } = await openSignedIn('/developer-menu');
  let openings = 0;
  page.on('request', (request) => {
    if (request.url().endsWith('/ramp/orders/widget-url')) openings += 1;
  });
  const checkout = newest(page, 'ramp.checkout');
  steerRamp(sandbox, id, { hasForeignPreview: true });
  await part(page, 'mercuryo').click();
  await expect(page.getByText('Mercuryo returned an invalid sandbox preview')).toBeVisible();
  await expect(part(page, 'mercuryo')).not.toContainText('Opening');
  steerRamp(sandbox, id, { hasForeignPreview: false, hasUnsafeReturn: true });
  await part(page, 'mercuryo').click();
  await expect(page.getByText('Onramp checkout is temporarily unavailable')).toBeVisible();
  await expect(checkout).toHaveCount(0);

  await expect(part(page, 'mercuryo')).not.toContainText('Opening');
  steerRamp(sandbox, id);
  openings = 0;
  await part(page, 'mercuryo').dblclick();
  await expect(checkout).toContainText('Mercuryo Sandbox');
  await expect(page.frameLocator('iframe').last().getByText('Nothing can be bought here.')).toBeVisible();
  await takePictures(page, 'developer-mercuryo');
  expect(openings).toBe(1);
  expect(rampOrdersOf(sandbox, id)).toEqual([]);
});

test('a round can be tried out without an order', async ({ page, sandbox, openSignedIn }) => {
  const { id } = await openSignedIn('/developer-menu');
  const open = (scenario: string) =>
    pressUntil(newest(page, `dev.upOrDown.${scenario}`), part(page, 'round'));
  const back = () => page.goBack();
  await open('live');
  await round(page, 'up').click();
  await slide(page, round(page, 'placeBet'));
  await expect(page.getByText('Simulated bet: no order was sent')).toBeVisible();
  await takePictures(page, 'developer-round');
  await back();
  await open('live-position');
  await expect(round(page, 'existingPosition')).toContainText('UP · 20.00 shares');
  await round(page, 'sell').click();
  await slide(page, round(page, 'confirmSale'));
  await expect(page.getByText('Simulated sale: no order was sent')).toBeVisible();
  await back();
  await open('lost');
  await expect(round(page, 'result')).toContainText('$10.00');
  await back();
  await open('won');
  await expect(round(page, 'result')).toContainText('+$10.00');
  await takePictures(page, 'developer-round-won');
  await round(page, 'nextRound').click();
  await expect(round(page, 'up')).toBeVisible();
  expect(venueAccountOf(sandbox, id).orders).toEqual([]);
  const left = await page.evaluate(() => JSON.stringify({ ...localStorage }));
  expect(left).not.toContain('simulated');
});

test('the wallets of this device are forgotten, and nothing else', async ({ page, openSignedIn }) => {
  await openSignedIn('/developer-menu');
  const wallets = part(page, 'wallets');
  await expect(wallets).toContainText('Environmenttest');
  await expect(wallets).not.toContainText('missing');
  await part(page, 'wallets.dropSolana').click();
  await expect(wallets).toContainText('Solana walletmissing');
  await expect(part(page, 'wallets.dropSolana')).toBeDisabled();
  await expect(page.getByText('Local MPC Solana wallet removed')).toBeVisible();
});

test('whoever is not signed in gets the menu, and old previews lead into the app', async ({ page }) => {
  await openApp(page, '/developer-menu');
  await expect(part(page, 'account')).toContainText('No wallet');
  await takePictures(page, 'developer-menu-visitor');
  await newest(page, 'dev.upOrDown.won').click();
  await expect(round(page, 'result')).toContainText('+$10.00');
  await openApp(page, '/preview/button-showcase');
  await expect(page.getByTestId('onboarding')).toBeVisible();
  await page.getByTestId('onboarding.continueAsGuest').click();
  for (const [path, target] of [
    ['/design-system?section=controls', '/prediction'],
    ['/preview/motion-showcase', '/prediction'],
    ['/preview/moonpay-review', '/home'],
    ['/preview/ramp-review?flow=sell', '/home'],
    ['/preview/withdraw?state=done', '/home'],
    ['/preview/execution', '/home'],
    ['/preview/order-entry?side=buy', '/prediction'],
    ['/preview/header', '/sports'],
    ['/preview/sports-design', '/prediction'],
    ['/preview/ws-simulator', '/prediction'],
    // Guests have an account page in place of settings.
    ['/preview/settings-design', '/account'],
  ] as const) {
    await openApp(page, path);
    await expect(page).toHaveURL(target);
  }
});
