import type { Locator, Page } from '@playwright/test';
import { expect, openApp, type SandboxLevers } from './app.ts';

/** Opens the app as somebody who only wants to look. */
export async function lookAround(page: Page) {
  await openApp(page);
  await page.getByTestId('signIn.guest').click();
  await expect(page.getByTestId('prediction.marketFeed')).toBeVisible();
  await expect(outcomes(page).first()).toBeVisible();
}

export const outcomes = (place: Page | Locator) =>
  place.getByTestId(/^prediction\.marketCard\.outcome/).filter({ visible: true });

/** A sheet's content stands twice in the page: once to be measured. */
export const prompt = (page: Page) => page.getByTestId('authPrompt').filter({ visible: true }).last();

export const scroll = (page: Page, by: number) => page.mouse.wheel(0, by);

export const top = async (place: Locator) => (await place.boundingBox())?.y ?? Number.NaN;

export async function signIn(page: Page, sandbox: SandboxLevers, email: string) {
  await prompt(page).getByRole('textbox').first().fill(email);
  await prompt(page).getByTestId('signIn.sendCode').click();
  await expect(prompt(page).getByTestId('signIn.verify')).toBeVisible();
  const line = (await sandbox.told()).filter((told) => told.includes(email)).at(-1);
  await prompt(page)
    .getByRole('textbox')
    .first()
    .pressSequentially(/(\w{6})$/.exec(line ?? '')?.[1] ?? '');
  await expect(page.getByTestId('authPrompt')).toHaveCount(0);
}

/** The prices that stand on the cards right now. */
const prices = (page: Page) =>
  page
    .getByTestId('tab.markets')
    .innerText()
    .then((text) => text.match(/\d+¢/g)?.join(' ') ?? '');

export async function expectMoving(page: Page) {
  const before = await prices(page);
  expect(before).not.toBe('');
  await expect.poll(() => prices(page), { timeout: 20_000 }).not.toBe(before);
}
