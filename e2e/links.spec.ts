import type { Page } from '@playwright/test';
import { allClans } from '../sandbox/world/social/clans.ts';
import { enterByCode, expect, openApp, shown, signInByCode, signOut, test } from './app.ts';
import { lookAround, outcomes, prompt } from './marketsTab.ts';

const storedLink = (page: Page) =>
  page.evaluate(() => Object.entries(localStorage).find(([key]) => key.endsWith('deferred_deep_link'))?.[1]);
const tab = (page: Page, name: string) => page.getByTestId('tabBar').getByRole('tab', { name });

test('a guest’s link opens at once, and not again over what they sign in for', async ({ page, sandbox }) => {
  await lookAround(page);
  await openApp(page, '/sports');
  await expect(tab(page, 'Sports')).toHaveAttribute('aria-selected', 'true');
  expect(await storedLink(page)).toBeUndefined();
  await tab(page, 'Markets').click();
  await outcomes(page).first().click();
  await signInByCode(prompt(page), sandbox, 'ada@example.com');
  await page.getByTestId('global.dock.balance').waitFor();
  await page.waitForTimeout(2000);
  await expect(page).toHaveURL('/prediction');
});

test('a visitor’s link opens once they are in; the next person does not get it', async ({
  page,
  sandbox,
  quietConsole,
}) => {
  // The portfolio asks for the orders of an account that is still being set up.
  quietConsole.allow(/status of 403/);
  await openApp(page, '/portfolio');
  await expect.poll(() => storedLink(page)).toContain('/portfolio');
  // A reload is no link.
  await page.reload();
  await enterByCode(page, sandbox, 'ada@example.com');
  await expect(page).toHaveURL('/home');
  await expect(page.getByTestId('tabBar')).toHaveCount(1);
  expect(await storedLink(page)).toBeUndefined();

  await page.getByTestId('portfolio.header.avatar').click();
  await page.getByTestId('app-swipe-menu.account').click();
  await signOut(page);
  await enterByCode(page, sandbox, 'ben@example.com');
  await expect(outcomes(page).first()).toBeVisible();
  expect(await storedLink(page)).toBeUndefined();
  await expect(page).toHaveURL('/prediction');
});

test('a visitor who only looks around is led to their link', async ({ page }) => {
  await openApp(page, '/sports');
  await page.getByTestId('onboarding.continueAsGuest').click();
  await expect(page).toHaveURL('/sports');
  await expect(tab(page, 'Sports')).toHaveAttribute('aria-selected', 'true');
  expect(await storedLink(page)).toBeUndefined();
});

test('a link to a clan waits until a visitor has signed in', async ({ page, sandbox }) => {
  const [clan] = allClans(sandbox);
  const address = `/guilds/${clan?.id}`;
  await openApp(page, address);
  await enterByCode(page, sandbox, 'ada@example.com');
  await expect(page).toHaveURL(address);
  await expect(shown(page, 'guild.detail.name')).toHaveText(clan?.name ?? '');
  expect(await storedLink(page)).toBeUndefined();
});

test('a link to where somebody arrives anyway opens nothing', async ({ page, sandbox }) => {
  await openApp(page, '/prediction');
  await enterByCode(page, sandbox, 'ada@example.com');
  await expect.poll(() => storedLink(page)).toBeUndefined();
  await expect(page).toHaveURL('/prediction');
  await expect(page.getByTestId('tabBar')).toHaveCount(1);
});
