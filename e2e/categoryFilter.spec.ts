import { expect, shown, takePictures, test } from './app.ts';

test('a category lists the markets of one venue, or in another order, until that is reset', async ({
  page,
  openSignedIn,
}) => {
  await openSignedIn('/prediction/category/politics');
  const category = page.getByTestId('prediction.category');
  const cards = category.getByTestId('prediction.marketFeed.card');
  const inPolitics = category.getByText(/^Government shutdown/);
  await expect(inPolitics).toBeVisible();
  const first = await cards.first().textContent();

  const filter = category.getByTestId('prediction.category.filter');
  const press = (control: string) => shown(page, `prediction.filters.${control}`).last().click();
  await filter.click();
  await expect(shown(page, 'prediction.filters.sort.liquidity').last()).toBeVisible();
  await expect(shown(page, 'prediction.filters.reset')).toHaveCount(0);
  await takePictures(page, 'filter');
  await press('venue');
  await takePictures(page, 'filter-venues');
  await press('venue.hyperliquid');
  await takePictures(page, 'filter-hyperliquid');
  // Nothing is narrowed before it is applied.
  await expect(inPolitics).toBeAttached();
  await press('apply');
  await expect(inPolitics).toHaveCount(0);
  await expect(cards.first()).toBeVisible();
  await expect(filter).toHaveAccessibleName('Filter markets, 1 filter in use');
  await takePictures(page, 'filter-applied');

  await filter.click();
  await press('reset');
  await press('sort.newest');
  await press('apply');
  await expect(filter).toHaveAccessibleName('Filter markets, 1 filter in use');
  await expect(cards.first()).not.toHaveText(first ?? '');

  await filter.click();
  await press('reset');
  await press('apply');
  await expect(inPolitics).toBeVisible();
  await expect(filter).toHaveAccessibleName('Filter markets');
});
