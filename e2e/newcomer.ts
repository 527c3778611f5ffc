import type { Page } from '@playwright/test';
import { expect } from './app.ts';
import { slide } from './slide.ts';

/** A part of the first prediction, which is on the house. A notice stands in every feed, and one of them is in sight. */
export const welcome = (page: Page, id: string) =>
  page.getByTestId(`welcome.${id}`).and(page.locator(':not([inert] *)'));

/** Chooses a name on the first screen after signing in. */
export async function claimName(page: Page, name: string) {
  await page.getByTestId('profileSetup.username').fill(name);
  await expect(page.getByText('This name is free')).toBeVisible();
  await page.getByTestId('profileSetup.claim').click();
}

/** Picks "No" in the first of the markets on offer. */
export async function pickNo(page: Page) {
  await page
    .getByTestId(/^welcome\.pick\..*\.1$/)
    .first()
    .click();
  await expect(welcome(page, 'confirm')).toBeEnabled();
}

export const slideToBuy = (page: Page) => slide(page, welcome(page, 'confirm'));
