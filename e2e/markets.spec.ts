import type { Page } from '@playwright/test';
import { expect, signInByCode, test } from './app.ts';
import { expectMoving, lookAround, outcomes, prompt, scroll, shownFeed, top } from './marketsTab.ts';

/** The events whose cards are on the screen, from top to bottom. */
const eventsOnScreen = (page: Page) =>
  page.getByTestId('prediction.marketFeed.card').evaluateAll((rows) =>
    rows
      .map((row) => ({ row, box: row.getBoundingClientRect() }))
      .filter(
        ({ row, box }) =>
          row.checkVisibility({ visibilityProperty: true }) &&
          box.bottom > 0 &&
          box.top < innerHeight &&
          box.right > 0 &&
          box.left < innerWidth,
      )
      .sort((one, other) => one.box.top - other.box.top)
      .map(({ row }) => row.firstElementChild?.getAttribute('data-testid') ?? ''),
  );

/** Scrolls until so many events were seen; each may have one place only. */
async function scrollPast(page: Page, count: number) {
  const seen = await eventsOnScreen(page);
  const deadline = Date.now() + 30_000;
  while (seen.length < count && Date.now() < deadline) {
    await scroll(page, 400);
    await page.waitForTimeout(80);
    const now = await eventsOnScreen(page);
    const from = seen.indexOf(now[0] ?? '');
    expect(from, 'the list was left without a gap').toBeGreaterThanOrEqual(0);
    const known = seen.slice(from);
    expect(now.slice(0, known.length)).toEqual(known.slice(0, now.length));
    seen.push(...now.slice(known.length));
    expect(new Set(seen).size).toBe(seen.length);
  }
  expect(seen.length).toBeGreaterThanOrEqual(count);
}

test('a guest looks around, signs in where they wanted to buy, and buys what they press', async ({
  page,
  sandbox,
}) => {
  await lookAround(page);
  await expectMoving(page);

  const trending = await eventsOnScreen(page);
  for (const [mode, name] of [
    ['expiring-today', 'Ending'],
    ['newest', 'New'],
    ['trending', 'Trending'],
  ] as const) {
    await page.getByTestId('prediction.explore.modePill.trigger').click();
    await page.getByRole('menuitem', { name: new RegExp(`^${name}`) }).click();
    const shown = page.getByTestId(`prediction.explore.page.${mode}`);
    await expect(shown.getByTestId('prediction.marketFeed.card').first()).toBeInViewport();
    const isSame = async () => (await eventsOnScreen(page))[0] === trending[0];
    await expect.poll(isSame).toBe(mode === 'trending');
  }

  await shownFeed(page).hover();
  await scrollPast(page, 40);
  await page.waitForTimeout(500);
  const [, card = ''] = await eventsOnScreen(page);
  const outcome = outcomes(page.getByTestId(card)).last();
  const place = await top(outcome);
  await outcome.click();
  await expect(prompt(page)).toBeVisible();
  await signInByCode(prompt(page), sandbox, 'markets@example.com');
  await expect(page.getByTestId('authPrompt')).toHaveCount(0);
  await expect(page).toHaveURL(/\/prediction$/);
  expect(Math.abs((await top(outcome)) - place)).toBeLessThan(2);

  // Prices move: the text is read in the very moment of the press.
  const texts = await outcome.evaluate((button: HTMLElement) => {
    const found = [...button.querySelectorAll('*')].filter(({ children }) => children.length === 0);
    button.click();
    return found.map(({ textContent }) => textContent ?? '').filter(Boolean);
  });
  const [label = '', price = ''] = texts;
  expect(price).toMatch(/^[<>]?[\d.]+¢$/);
  await expect(page.getByTestId('input-action.primary')).toHaveText(label);

  await page.getByTestId('input-action.close').click();
  await expect(page).toHaveURL(/\/prediction$/);
  expect(Math.abs((await top(outcome)) - place)).toBeLessThan(2);
});
