import type { Page } from '@playwright/test';
import { awardXp, unacknowledgedAwards } from '../sandbox/world/people/xpLedger.ts';
import { enterByCode, expect, openApp, pull, signInByCode, signOut, takePictures, test } from './app.ts';
import { lookAround, outcomes } from './marketsTab.ts';

const xpToasts = (page: Page) => page.getByText(/^\+\d+ XP/);

test('an award shows one toast and is acknowledged, also after a cut socket, and only to its owner', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  const ada = await openSignedIn('/prediction');
  const owed = () => unacknowledgedAwards(sandbox, ada.id).length;
  // The toast is there for three seconds, in which the page must not be busy with its markets.
  await expect(outcomes(page).first()).toBeVisible();
  await page.evaluate(() => new Promise((resolve) => requestIdleCallback(resolve)));
  await pull(sandbox, '/xp', { email: ada.email, xp: 25, label: 'Daily check-in', deepLink: '/account' });
  await page.getByRole('button', { name: '+25 XP · Daily check-in' }).click();
  await expect(page).toHaveURL('/account');
  await expect.poll(owed).toBe(0);
  await expect(xpToasts(page)).toHaveCount(0);

  sandbox.cutSockets();
  awardXp(sandbox, ada.id, 'gift', 40, 'While away');
  await expect(xpToasts(page)).toHaveText(['+40 XP · While away'], { timeout: 20_000 });
  await expect.poll(owed).toBe(0);
  await takePictures(page, 'xp-toast');

  await signOut(page);
  await page.getByTestId('onboarding').waitFor();
  awardXp(sandbox, ada.id, 'gift', 7, 'For Ada');
  await enterByCode(page, sandbox, 'ben@example.com');
  await pull(sandbox, '/xp', { email: 'ben@example.com', xp: 9, label: 'For Ben' });
  await expect(xpToasts(page)).toHaveText(['+9 XP · For Ben']);
  expect(owed()).toBe(1);
});

test('going offline shows the sheet, until the network is back', async ({ page, context, quietConsole }) => {
  quietConsole.allow(/Failed to load resource|Loading module|WebSocket/);
  const sheet = page.getByTestId('app.offline').filter({ visible: true }).last();
  await lookAround(page);
  await context.setOffline(true);
  await expect(sheet).toContainText('You’re offline');
  await takePictures(page, 'offline');

  const first = await sheet.elementHandle();
  await sheet.getByRole('button', { name: 'Try again' }).click();
  await expect.poll(() => first?.isVisible()).toBe(false);
  await expect(sheet).toBeVisible();

  await context.setOffline(false);
  await expect(page.getByTestId('app.offline')).toHaveCount(0);
  await page.getByRole('tab', { name: 'Sports' }).click();
  await expect(page).toHaveURL('/sports');
});

test('a failed profile offers a retry', async ({ page, sandbox, quietConsole }) => {
  quietConsole.allow(/Failed to load resource/);
  sandbox.faults.add({ kind: 'error', path: '/api/auth/me', status: 503, times: 100 });
  await openApp(page);
  await page.getByTestId('onboarding.email').click();
  await signInByCode(page.getByTestId('signIn'), sandbox, 'ada@example.com');
  const error = page.getByTestId('app.error').filter({ visible: true });
  await expect(error).toContainText('We hit a snag', { timeout: 20_000 });
  await takePictures(page, 'auth-error');
  sandbox.faults.clear();
  await page.getByRole('button', { name: 'Retry' }).click();
  await expect(outcomes(page).first()).toBeVisible();
});

test('forceOTA without an update blocks nothing, and a raised minimum version does', async ({
  page,
  sandbox,
  quietConsole,
}) => {
  // The clock is put forward, and an icon font that is still loading then counts as late.
  quietConsole.allow(/font family "ionicons" timed out/);
  const wall = page.getByTestId('app.update.required');
  /** The person comes back when the record is out of date. */
  async function returnLater() {
    const answered = page.waitForResponse(/\/app-versions$/);
    await page.clock.fastForward(301_000);
    await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
    await answered;
  }
  await page.clock.install();
  const loaded = page.waitForResponse(/AppUpdates-/);
  await lookAround(page);
  await loaded;

  await pull(sandbox, '/app-versions', { forceOTA: true });
  await returnLater();
  await outcomes(page).first().click();
  await expect(page.getByTestId('authPrompt').filter({ visible: true }).last()).toBeVisible();
  await expect(wall).toHaveCount(0);

  await pull(sandbox, '/app-versions', { minRequiredVersion: '1.2' });
  await returnLater();
  await expect(wall).toContainText('A new version of Nuvra is available in the store.');
  await expect(page.getByTestId('authPrompt')).toHaveCount(0);
  await takePictures(page, 'update-required');
  await page.keyboard.press('Escape');
  await wall.getByRole('button', { name: 'Go to Store' }).click({ trial: true });

  await page.reload();
  await expect(wall).toBeVisible({ timeout: 20_000 });
});

test('the gallery shows the update banner', async ({ page }) => {
  await openApp(page, '/gallery');
  await page.getByTestId('app.update.restart').scrollIntoViewIfNeeded();
  await expect(page.getByRole('progressbar', { name: 'Downloading update…' })).toBeVisible();
  await takePictures(page, 'update-banner');
});
