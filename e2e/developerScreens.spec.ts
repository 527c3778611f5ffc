import type { Page } from '@playwright/test';
import { expect, newest, openApp, takePictures, test } from './app.ts';

const part = (page: Page, id: string) => newest(page, `developer.${id}`);

test('toasts replace one another, or lie on one another and have their turn', async ({
  page,
  openSignedIn,
}) => {
  await openSignedIn('/developer/toasts');
  const steps = page.getByText(/^Step \d:/);
  await part(page, 'toast.replace').click();
  for (const step of ['Step 1: Submitting...', 'Step 2: Confirming...', 'Step 3: Done!']) {
    await expect(steps).toHaveText([step]);
  }
  await expect(steps).toHaveCount(0);

  await part(page, 'toast.infoAction').click();
  await page.getByRole('button', { name: 'Undo' }).click();
  await expect(page.getByText('Copy trading disabled')).toBeVisible();
  await expect(page.getByText('Copy trading enabled')).toBeVisible();
  await expect(page.getByText(/^Copy trading/)).toHaveCount(0, { timeout: 10_000 });

  await part(page, 'toast.rapid').click();
  await expect(page.getByText(/^Toast \d —/)).toHaveCount(5);
  await takePictures(page, 'lab-toasts');
  const toast = (number: number) => page.getByRole('alert').filter({ hasText: `Toast ${number} —` });
  await toast(4).getByRole('button', { name: 'Dismiss' }).click();
  await expect(toast(4)).toHaveCount(0);
  await toast(3).click({ trial: true });
  const { x, y } = (await toast(3).boundingBox()) ?? { x: 0, y: 0 };
  await page.mouse.move(x + 150, y + 30);
  await page.mouse.down();
  await page.mouse.move(x + 150, y - 10, { steps: 5 });
  await page.mouse.up();
  await expect(toast(3)).toHaveCount(0, { timeout: 1500 });
  await toast(2).click({ trial: true });
  await expect(page.getByText(/^Toast \d —/)).toHaveCount(0);
});

test('an update is downloaded and asked for, without one', async ({ page, openSignedIn }) => {
  await openSignedIn('/developer/updates');
  await part(page, 'updates.download').click();
  await expect(page.getByText('Downloading update…')).toBeVisible();
  await expect(page.getByText('Update ready')).toBeVisible();
  await takePictures(page, 'lab-update-ready');
  await newest(page, 'app.update.restart').click();
  await expect(page.getByText('Tap a button below to preview')).toBeVisible();
  const wall = page.getByTestId('app.update.required');
  for (const [overlay, text] of [
    ['ota', 'A critical update is available'],
    ['store', 'Nuvra v3.0 is required.'],
  ] as const) {
    await part(page, `updates.${overlay}`).click();
    await expect(wall).toContainText(text);
    await takePictures(page, `lab-update-${overlay}`);
    await page.getByTestId('app.update.action').click();
    await expect(wall).toHaveCount(0);
  }
});

test('a share card hides what is private', async ({ page, openSignedIn }) => {
  await openSignedIn('/developer/share-cards');
  const card = newest(page, 'share-card');
  await part(page, 'shareCards.record').click();
  await expect(card).toContainText('+$1,284.50');
  await takePictures(page, 'lab-share-card');
  await part(page, 'shareCards.privacy').click();
  await expect(card).not.toContainText('1,284.50');
  await takePictures(page, 'lab-share-card-private');
  await part(page, 'shareCards.stadium').click();
  await expect(card).toContainText('Wolverhampton Wanderers');
  await newest(page, 'developer.shareCards.stadium').scrollIntoViewIfNeeded();
  await takePictures(page, 'lab-share-card-game');
});

test('the other designs are drawn, and their buttons lead nowhere', async ({ page, openSignedIn }) => {
  await openSignedIn('/developer/referrals');
  await expect(page.getByTestId('referrals.tier')).toHaveText(
    ['Bronze', 'Silver', 'Gold', 'Diamond', 'Apex'].map((tier) => new RegExp(tier)),
  );
  await page.getByTestId('referrals.controls.invite').first().click();
  await expect(page).toHaveURL('/developer/referrals');
  await takePictures(page, 'lab-referrals');

  await openApp(page, '/developer/wallet-hero');
  await expect(part(page, 'walletHero')).toContainText('+134.44%');
  await takePictures(page, 'lab-wallet-hero');

  await openApp(page, '/developer/loading');
  await part(page, 'loading.84').click();
  await part(page, 'loading.1.25×').click();
  await expect(part(page, 'loading')).toContainText('1280 ms');
  await part(page, 'loading.Black').click();
  await takePictures(page, 'lab-loading');
  await part(page, 'loading.Whole screen').click();
  await expect(newest(page, 'app.loading')).toBeVisible();
  await takePictures(page, 'lab-loading-screen');
  await newest(page, 'header.back').click();
  await expect(page).toHaveURL('/developer-menu');
});
