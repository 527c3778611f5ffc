import { expect, openApp, test } from './app.ts';
import { lookAround, outcomes, prompt, scroll, shownFeed, top } from './marketsTab.ts';

test('a sheet takes the screen behind it away until it is closed', async ({ page }) => {
  await lookAround(page);
  await outcomes(page).first().click();
  await expect(prompt(page)).toBeVisible();
  await expect(page.getByTestId('app.screens')).toHaveAttribute('inert');
  await prompt(page).getByRole('button', { name: 'Close' }).click();
  await expect(page.getByTestId('authPrompt')).toHaveCount(0);
  await expect(page.getByTestId('app.screens')).not.toHaveAttribute('inert');
  await outcomes(page).first().click();
  await expect(prompt(page)).toBeVisible();
});

test('the tab bar makes room for a list, and a second press goes back to its top', async ({ page }) => {
  await lookAround(page);
  const tab = (name: string) => page.getByTestId('tabBar').getByRole('tab', { name });
  const barWidth = async () => {
    const [first, last] = [await tab('Markets').boundingBox(), await tab('Portfolio').boundingBox()];
    return (last?.x ?? 0) - (first?.x ?? 0);
  };
  const full = await barWidth();
  const first = outcomes(page).first();
  const start = await top(first);
  await shownFeed(page).hover();
  await scroll(page, 500);
  await expect.poll(barWidth).toBeLessThan(full - 10);

  await tab('Markets').click();
  await expect.poll(barWidth).toBeCloseTo(full, 0);
  await expect.poll(() => top(first)).toBeCloseTo(start, 0);

  for (const [name, address, heading = name] of [
    ['Up/Down', 'up-or-down'],
    ['Sports', 'sports', /live games?/i],
    ['Social', 'feed', /moving now/i],
    ['Portfolio', 'home'],
  ] as const) {
    await tab(name).click();
    await expect(page).toHaveURL(new RegExp(`/${address}$`));
    await expect(tab(name)).toHaveAttribute('aria-selected', 'true');
    await expect(page.getByRole('heading', { name: heading }).filter({ visible: true })).toBeVisible();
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
  await expect(page.getByTestId('onboarding')).toBeVisible();
  await expect(page).toHaveURL('/');
  await page.getByTestId('onboarding.continueAsGuest').click();
  await expect(page).toHaveURL(/\/sports$/);
  await openApp(page, '/input-action/prediction-buy/prediction-buy-old');
  await expect(page.getByRole('heading', { name: 'This buy modal expired' })).toBeVisible();
  await page.getByRole('button', { name: 'Close' }).click();
  await expect(page).toHaveURL(/\/prediction$/);
});
