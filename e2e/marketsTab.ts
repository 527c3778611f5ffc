import type { Locator, Page } from '@playwright/test';
import { expect, openApp } from './app.ts';

/** Opens the app as somebody who only wants to look. */
export async function lookAround(page: Page) {
  await openApp(page);
  await page.getByTestId('onboarding.continueAsGuest').click();
  await expect(shownFeed(page)).toBeVisible();
  await expect(outcomes(page).first()).toBeVisible();
}

/** The feeds beside the one on screen are out of reach, but drawn. */
const REACHABLE = ':not([inert] *)';

export const shownFeed = (page: Page) =>
  page.getByTestId('prediction.marketFeed').and(page.locator(REACHABLE));

/** What can be pressed on the cards there, such as on one card, which may also stand in a feed beside this one. */
export function outcomes(place: Page | Locator) {
  // Within one element nothing is seen of what is around it.
  const reachable = 'page' in place ? place.and(place.page().locator(REACHABLE)) : place;
  return reachable
    .getByTestId(/^prediction\.marketCard\.outcome/)
    .and(reachable.locator(REACHABLE))
    .filter({ visible: true });
}

export const prompt = (page: Page) => page.getByTestId('authPrompt').filter({ visible: true }).last();

export const scroll = (page: Page, by: number) => page.mouse.wheel(0, by);

export const top = async (place: Locator) => (await place.boundingBox())?.y ?? Number.NaN;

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
