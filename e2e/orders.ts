import type { Locator, Page } from '@playwright/test';
import { expect, NEXT_READ, pressUntil } from './app.ts';
import { slide } from './slide.ts';

/** A part of the sheet on which orders are made, on every venue. */
export const entry = (page: Page, id: string) => page.getByTestId(`input-action.${id}`);

/** Lets the keypad type there. On a busy machine a browser can lose a press on a form that has only just come up. */
export async function chooseField(page: Page, id: string) {
  const field = entry(page, `field.${id}`);
  await expect(async () => {
    await field.click({ timeout: 2000 });
    await expect(field).toHaveAttribute('aria-pressed', 'true', { timeout: 2000 });
  }).toPass(NEXT_READ);
}

/** Slides until the order is on its way. Prices move, and one that they have left behind is priced anew. */
export async function confirmOrder(page: Page) {
  const submit = entry(page, 'submit');
  await expect(async () => {
    if ((await submit.count()) > 0) {
      await expect(submit).toContainText(/shares? at|Slide to sell/);
      await expect(submit).toBeEnabled();
      await slide(page, submit);
    }
    await expect(submit).toHaveCount(0, { timeout: 10_000 });
  }).toPass(NEXT_READ);
}

/** Opens the sheet by this control, types the amount and confirms. */
export async function order(page: Page, control: Locator, amount: string) {
  await pressUntil(control, entry(page, 'submit'));
  await page.keyboard.type(amount);
  await confirmOrder(page);
}
