import type { Locator, Page } from '@playwright/test';
import { expect, openApp, type SandboxLevers, test } from './app.ts';

async function lookAround(page: Page) {
  await openApp(page);
  await page.getByTestId('signIn.guest').click();
  await expect(page.getByTestId('prediction.marketFeed')).toBeVisible();
  await expect(cards(page).first()).toBeVisible();
}

const cards = (page: Page) => page.getByTestId(/^prediction\.marketCard\.outcome/).filter({ visible: true });
/** A sheet's content stands twice in the page: once to be measured. */
const prompt = (page: Page) => page.getByTestId('authPrompt').filter({ visible: true }).last();
const scroll = (page: Page, by: number) => page.mouse.wheel(0, by);
const top = async (place: Locator) => (await place.boundingBox())?.y ?? Number.NaN;

async function signIn(page: Page, sandbox: SandboxLevers, email: string) {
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

test('a guest signs in where they wanted to buy, and buys what they press', async ({ page, sandbox }) => {
  await lookAround(page);
  await cards(page).first().click();
  await expect(prompt(page)).toBeVisible();
  await expect(page.getByTestId('app.screens')).toHaveAttribute('inert');
  await prompt(page).getByRole('button', { name: 'Close' }).click();
  await expect(page.getByTestId('authPrompt')).toHaveCount(0);
  await expect(page.getByTestId('app.screens')).not.toHaveAttribute('inert');

  await cards(page).first().click();
  await signIn(page, sandbox, 'tabs@example.com');
  await expect(page).toHaveURL(/\/prediction$/);

  await page.getByTestId('prediction.marketFeed').hover();
  await scroll(page, 900);
  await page.waitForTimeout(500);
  const outcome = cards(page).nth(3);
  const before = await top(outcome);
  // Prices move: the text is read in the very moment of the press.
  const texts = await outcome.evaluate((button: HTMLElement) => {
    const found = [...button.querySelectorAll('*')].filter(({ children }) => children.length === 0);
    button.click();
    return found.map(({ textContent }) => textContent ?? '').filter(Boolean);
  });
  const [label = '', price = ''] = texts;
  expect(price).toMatch(/^[<>]?[\d.]+¢$/);
  await expect(page.getByTestId('input-action.title')).toHaveText(`Buy ${label}`);
  await expect(page.getByTestId('input-action.amount')).toContainText(price);

  await page.getByTestId('input-action.close').click();
  await expect(page).toHaveURL(/\/prediction$/);
  expect(Math.abs((await top(outcome)) - before)).toBeLessThan(2);
});

test('the tab bar makes room for a list, and a second press goes back to its top', async ({ page }) => {
  await lookAround(page);
  const tab = (name: string) => page.getByTestId('tabBar').getByRole('tab', { name });
  const barWidth = async () => {
    const [first, last] = [await tab('Markets').boundingBox(), await tab('Portfolio').boundingBox()];
    return (last?.x ?? 0) - (first?.x ?? 0);
  };
  const full = await barWidth();
  const first = cards(page).first();
  const start = await top(first);
  await page.getByTestId('prediction.marketFeed').hover();
  await scroll(page, 500);
  await expect.poll(barWidth).toBeLessThan(full - 10);

  await tab('Markets').click();
  await expect.poll(barWidth).toBeCloseTo(full, 0);
  await expect.poll(() => top(first)).toBeCloseTo(start, 0);

  for (const [name, address] of [
    ['Up/Down', 'up-or-down'],
    ['Sports', 'sports'],
    ['Social', 'feed'],
    ['Portfolio', 'home'],
  ] as const) {
    await tab(name).click();
    await expect(page).toHaveURL(new RegExp(`/${address}$`));
    await expect(tab(name)).toHaveAttribute('aria-selected', 'true');
    await expect(page.getByRole('heading', { name }).filter({ visible: true })).toBeVisible();
  }

  // A finger can also slide along the bar.
  const middle = async (name: string) => {
    const { x, y, width, height } = (await tab(name).boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 };
    return [x + width / 2, y + height / 2] as const;
  };
  await page.mouse.move(...(await middle('Portfolio')));
  await page.mouse.down();
  await page.mouse.move(...(await middle('Sports')), { steps: 12 });
  await page.mouse.up();
  await expect(page).toHaveURL(/\/sports$/);
  await expect(tab('Sports')).toHaveAttribute('aria-selected', 'true');
});

test('an old purchase can’t be opened again, and nobody sees the tabs without a way in', async ({ page }) => {
  await openApp(page, '/sports');
  await expect(page).toHaveURL(/\/sign-in$/);
  await page.getByTestId('signIn.guest').click();
  await expect(page).toHaveURL(/\/prediction$/);
  await openApp(page, '/input-action/prediction-buy/prediction-buy-old');
  await expect(page.getByRole('heading', { name: 'This buy modal expired' })).toBeVisible();
  await page.getByRole('button', { name: 'Close' }).click();
  await expect(page).toHaveURL(/\/prediction$/);
});
