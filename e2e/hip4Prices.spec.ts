import { expect, openApp, takePictures, test } from './app.ts';

test('price markets are filtered, and the gold market’s line moves', async ({ page }) => {
  await openApp(page);
  await page.getByTestId('onboarding.continueAsGuest').click();
  await page.getByTestId('tabBar').getByRole('tab', { name: 'Up/Down' }).click();
  await page.getByTestId('upOrDown.venueSelector').getByRole('radio', { name: 'Hyperliquid' }).click();
  const list = page.getByTestId('upOrDown.hyperliquid.list');
  const cards = list.getByTestId(/^prediction\.marketCard\.(outcome|question)-/);
  await expect(cards.first().getByRole('img', { name: /in the last hour/ })).toBeVisible();
  await takePictures(page, 'prices');

  await list.getByRole('button', { name: 'Round period: 1w' }).click();
  await expect(list.getByRole('link', { name: /^Gold above/ })).toHaveCount(0);
  await list.getByRole('button', { name: 'Round period: All' }).click();
  await list.getByRole('button', { name: 'Asset: All assets' }).click();
  await page.getByRole('menuitem', { name: 'Commodities' }).click();
  await expect(cards).toHaveCount(2);
  await takePictures(page, 'commodities');

  await list.getByRole('link', { name: /^Gold above/ }).click();
  await expect(page).toHaveURL(/\/hip4\/outcome-\d+/);
  const line = page.getByRole('img', { name: /^Live price: \$3,/ });
  await expect(line).toBeVisible({ timeout: 20_000 });
  const price = await line.getAttribute('aria-label');
  await expect(line).not.toHaveAccessibleName(price ?? '');
  await takePictures(page, 'gold');
});
