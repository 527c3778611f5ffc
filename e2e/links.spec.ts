import type { Page } from '@playwright/test';
import type { Sandbox } from '../sandbox/sandbox.ts';
import { allClans } from '../sandbox/world/social/clans.ts';
import { enterByCode, expect, openApp, shown, signInByCode, signOut, test } from './app.ts';
import { lookAround, outcomes, prompt } from './marketsTab.ts';

const storedLink = (page: Page) =>
  page.evaluate(() => Object.entries(localStorage).find(([key]) => key.endsWith('deferred_deep_link'))?.[1]);
const tab = (page: Page, name: string) => page.getByTestId('tabBar').getByRole('tab', { name });

async function signInToBuy(page: Page, sandbox: Sandbox, email: string) {
  await outcomes(page).first().click();
  await signInByCode(prompt(page), sandbox, email);
  await page.getByTestId('global.dock.balance').waitFor();
}

test('a guest opens a link, signs in and lands there once; the next person does not', async ({
  page,
  sandbox,
  quietConsole,
}) => {
  // The portfolio asks for the orders of an account that is still being set up.
  quietConsole.allow(/status of 403/);
  await lookAround(page);
  await openApp(page, '/portfolio');
  await expect.poll(() => storedLink(page)).toContain('/portfolio');
  await tab(page, 'Markets').click();
  await signInToBuy(page, sandbox, 'ada@example.com');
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

test('a visitor’s link outlasts the sign-in screen', async ({ page, sandbox }) => {
  await openApp(page, '/sports');
  await enterByCode(page, sandbox, 'ada@example.com');
  await expect(page).toHaveURL('/sports');
  await expect(tab(page, 'Sports')).toHaveAttribute('aria-selected', 'true');
});

test('a link to a clan waits until a guest has signed in', async ({ page, sandbox }) => {
  const [clan] = allClans(sandbox);
  const address = `/guilds/${clan?.id}`;
  await lookAround(page);
  await openApp(page, address);
  await expect.poll(() => storedLink(page)).toContain(address);
  await shown(page, 'guild.detail.header.back').click();
  await shown(page, 'guild.home.header.back').click();
  await expect(page).toHaveURL('/feed');
  await tab(page, 'Markets').click();
  await outcomes(page).first().click();
  await signInByCode(prompt(page), sandbox, 'ada@example.com');
  await expect(page).toHaveURL(address);
  await expect(shown(page, 'guild.detail.name')).toHaveText(clan?.name ?? '');
  expect(await storedLink(page)).toBeUndefined();
});

test('a reload is no link, and a link to where somebody is opens nothing', async ({ page, sandbox }) => {
  await lookAround(page);
  await page.reload();
  await expect(outcomes(page).first()).toBeVisible();
  expect(await storedLink(page)).toBeUndefined();

  await openApp(page, '/no/such/page');
  await openApp(page, '/prediction');
  await expect.poll(() => storedLink(page)).toContain('/prediction');
  const entries = await page.evaluate(() => history.length);
  await signInToBuy(page, sandbox, 'ada@example.com');
  await expect.poll(() => storedLink(page)).toBeUndefined();
  await expect(page).toHaveURL('/prediction');
  expect(await page.evaluate(() => history.length)).toBe(entries);
});
