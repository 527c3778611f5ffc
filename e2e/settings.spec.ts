import { join } from 'node:path';
import type { Page } from '@playwright/test';
import type { Sandbox } from '../sandbox/sandbox.ts';
import { linkSteering } from '../sandbox/services/account/accountLinks.ts';
import { personByEmail } from '../sandbox/world/people/people.ts';
import { profileOf } from '../sandbox/world/people/profiles.ts';
import { enterByCode, expect, newest, openApp, signOut, takePictures, test } from './app.ts';

const adasProfile = (sandbox: Sandbox) =>
  profileOf(sandbox, personByEmail(sandbox, 'ada@example.com').person);

const PHOTO = join(import.meta.dirname, '../assets/images/icon.png');

async function choosePhoto(page: Page, button: string) {
  const chooser = page.waitForEvent('filechooser');
  await newest(page, button).click();
  await (await chooser).setFiles(PHOTO);
}

test('name, photo, language and theme are kept', async ({ page, sandbox, openSignedIn, quietConsole }) => {
  quietConsole.allow(/Failed to load resource/);
  await openSignedIn('/account');
  await takePictures(page, 'account');
  await newest(page, 'account.settings').click();
  await expect(newest(page, 'settings.username')).toBeVisible();
  await takePictures(page, 'settings-home');

  await newest(page, 'settings.username').click();
  const field = newest(page, 'username.field');
  await field.fill('maya');
  await expect(newest(page, 'username.status')).toHaveText('This name is not available');
  await expect(newest(page, 'username.save')).toBeDisabled();
  await field.fill('ada_99');
  await expect(newest(page, 'username.status')).toHaveText('This name is free');
  await takePictures(page, 'settings-username');
  // Somebody was quicker: nothing is saved, and the page says so.
  sandbox.faults.add({ kind: 'error', path: '/api/user', status: 409, times: 2 });
  await newest(page, 'username.save').click();
  await expect(newest(page, 'username.error')).toBeVisible();
  sandbox.faults.clear();
  await newest(page, 'username.save').click();
  await expect(page).toHaveURL('/settings');
  await expect(newest(page, 'settings.username')).toContainText('@ada_99');

  await newest(page, 'settings.avatar').click();
  await choosePhoto(page, 'avatar.photo');
  await expect(newest(page, 'avatar.save')).toBeEnabled();
  await takePictures(page, 'settings-avatar');
  sandbox.faults.add({ kind: 'error', path: '/api/user', status: 500, times: 2 });
  await newest(page, 'avatar.save').click();
  await expect(newest(page, 'avatar.error')).toBeVisible();
  await expect(page).toHaveURL('/settings/avatar');
  sandbox.faults.clear();
  await newest(page, 'avatar.save').click();
  await expect(page).toHaveURL('/settings');
  const { avatar } = adasProfile(sandbox);
  const size = await page.evaluate(async (source) => {
    const image = new Image();
    image.src = source;
    await image.decode();
    return [image.width, image.height];
  }, avatar);
  expect(size).toEqual([512, 512]);

  await newest(page, 'settings.language').click();
  await takePictures(page, 'settings-language');
  await newest(page, 'language-picker.option.fr').click();
  await expect(page).toHaveURL('/settings');
  await expect(newest(page, 'settings.language')).toContainText('French');
  const theme = (name: string) => newest(page, 'settings.theme').getByRole('tab', { name });
  await theme('Sombre').click();

  await page.reload();
  await expect(newest(page, 'settings.username')).toContainText('@ada_99');
  await expect(newest(page, 'settings.language')).toContainText('French');
  await expect(theme('Sombre')).toHaveAttribute('aria-selected', 'true');
  await openApp(page, '/account');
  await expect(newest(page, 'account.name')).toHaveText('@ada_99');
  await expect(newest(page, 'account.avatar').locator('img')).toHaveAttribute('src', avatar);
  // Opened before the profile is there, the page still begins with the present picture.
  await openApp(page, '/settings/avatar');
  await expect(newest(page, 'avatar.preview').locator('img')).toHaveAttribute('src', avatar);
  await expect(newest(page, 'avatar.save')).toBeDisabled();
});

test('accounts are linked and addresses copied', async ({ page, context, sandbox, openSignedIn }) => {
  const ada = await openSignedIn('/settings');
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  Object.assign(adasProfile(sandbox), { x: null, discord: null, telegram: null });
  await openApp(page);
  await page.getByTestId('profileSetup.later').click();
  await openApp(page, '/settings/connected-accounts');
  const row = (id: string) => newest(page, `app-swipe-menu.social-account.${id}`);
  const connect = (id: string) => newest(page, `app-swipe-menu.social-account.${id}.connect`);
  await takePictures(page, 'settings-connected-accounts');

  linkSteering(sandbox).ending = 'declines';
  await connect('x').click();
  await expect(connect('x')).toBeDisabled();
  await expect(connect('x')).toBeEnabled();
  await expect(page.getByRole('alert')).toHaveCount(0);

  linkSteering(sandbox).ending = 'agrees';
  await connect('discord').click();
  await expect(row('discord')).toContainText('Connected as ada');

  const telegram = context.waitForEvent('page');
  await connect('telegram').click();
  const bot = await telegram;
  await bot.getByRole('button', { name: 'Start' }).click();
  await expect(bot.locator('body')).toContainText('Linked');
  await bot.close();
  // The test's browser never hides a page.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await expect(row('telegram')).toContainText('Connected as @ada');
  await takePictures(page, 'settings-connected-accounts-linked');

  await openApp(page, '/settings/wallet-addresses');
  await takePictures(page, 'settings-wallet-addresses');
  const copied = () => page.evaluate(() => navigator.clipboard.readText());
  await newest(page, 'app-swipe-menu.wallet-address.evm.copy').click();
  await expect.poll(copied).toBe(ada.evm);
  await newest(page, 'settings.wallets.manage').click();
  await newest(page, 'settings.wallets.copy.solana').click();
  await expect.poll(copied).toBe(adasProfile(sandbox).solWallet);
  await takePictures(page, 'settings-wallets');
  await newest(page, 'header.back').click();
  await expect(page).toHaveURL('/settings/wallet-addresses');
  await openApp(page, '/settings/legal');
  await takePictures(page, 'settings-legal');
  // Opened by its address, a page still leads back.
  await newest(page, 'header.back').click();
  await expect(page).toHaveURL('/settings');
});

test('a save that is under way stays with whoever began it', async ({ page, sandbox, openSignedIn }) => {
  await openSignedIn('/settings/username');
  await newest(page, 'username.field').fill('ada_late');
  await expect(newest(page, 'username.status')).toHaveText('This name is free');
  sandbox.faults.add({ kind: 'late', path: '/api/user', delayMs: 4000 });
  await newest(page, 'username.save').click();
  await newest(page, 'header.back').click();
  await newest(page, 'settings.logout').click();
  await expect(newest(page, 'signOut')).toBeVisible();
  await takePictures(page, 'settings-sign-out');
  await newest(page, 'signOut.confirm').click();
  await expect(page.getByTestId('onboarding')).toBeVisible();
  await enterByCode(page, sandbox, 'ben@example.com');
  await page.waitForTimeout(4000);
  await openApp(page, '/account');
  await expect(newest(page, 'account.name')).toContainText('ben');
  expect(await page.locator('body').innerText()).not.toContain('ada');
  await signOut(page);
  await expect(page.getByTestId('onboarding')).toBeVisible();
});

test('a guest is offered the way in', async ({ page }) => {
  await openApp(page);
  await page.getByTestId('onboarding.continueAsGuest').click();
  await expect(page.getByTestId('tab.markets')).toBeVisible();
  await openApp(page, '/settings/avatar');
  await expect(page.getByTestId('account.guest')).toBeVisible();
  await takePictures(page, 'account-guest');
  await page.getByTestId('account.signIn').click();
  await expect(page.getByTestId('onboarding')).toBeVisible();
});
