import { venueMatches } from '../sandbox/world/markets/venueMatches.ts';
import { expect, openApp, takePictures, test } from './app.ts';

test('a category page filters its markets and can be saved', async ({ page, openSignedIn }) => {
  await openSignedIn('/prediction/category/politics');
  const category = page.getByTestId('prediction.category');
  const card = (title: string | RegExp) => category.getByText(title);
  const shutdown = card(/^Government shutdown/);
  await expect(shutdown).toBeVisible();
  await takePictures(page, 'category');

  const search = category.getByRole('searchbox');
  // Beside the centred text.
  const { y = 0 } = (await search.boundingBox()) ?? {};
  await page.mouse.click(50, y + 20);
  await expect(search).toBeFocused();
  await search.pressSequentially('norlund election');
  await expect(card(/^Will turnout in the Norlund election/)).toBeVisible();
  await expect(shutdown).toHaveCount(0);
  await takePictures(page, 'category-search');
  // A market of another category.
  await search.fill('border treaty');
  await expect(card('Nothing found')).toBeVisible();
  await category.getByTestId('prediction.marketsList.empty').getByText('Clear search').click();
  await expect(search).toHaveValue('');
  await expect(shutdown).toBeVisible();

  await search.fill('mayor');
  await expect(card('Results for “mayor”')).toBeVisible();
  await page.getByTestId('prediction.category.search.clear').click();
  await expect(search).toHaveValue('');
  await expect(search).toBeFocused();
  await expect(shutdown).toBeVisible();

  await page.getByRole('button', { name: 'Save Politics' }).click();
  await openApp(page, '/prediction/category/politics');
  await expect(page.getByRole('button', { name: 'Remove Politics from saved' })).toBeVisible();

  await openApp(page, '/prediction/category/politics?subtopic=elections');
  await expect(page.getByRole('button', { name: 'Save Elections' })).toBeVisible();
  await expect(card('Who will be the next mayor of Port Halden?')).toBeVisible();
  await expect(shutdown).toHaveCount(0);
  await card('Who will be the next mayor of Port Halden?').click();
  await expect(page).toHaveURL(/\/prediction\/who-will-be-the-next-mayor-of-port-halden$/);
});

test('the comparison shows both venues and where their rules part', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  const cluster = venueMatches(sandbox).find(({ family }) => family === 'policy_rate');
  if (!cluster) throw new Error('The sandbox has no match');
  await openSignedIn(`/prediction/cross-venue/${cluster.id}`);
  for (const venue of ['polymarket', 'hyperliquid'] as const) {
    await expect(page.getByTestId(`cross-venue.venue.${venue}`)).toContainText(cluster[venue].title);
  }
  const links = page.getByTestId('cross-venue.link');
  await expect(links).toContainText(['Partial overlap', 'Same rules', 'Same rules']);
  await takePictures(page, 'comparison');
  await links.last().scrollIntoViewIfNeeded();
  await takePictures(page, 'comparison-rules');

  await page.getByTestId('cross-venue.venue.polymarket.open').click();
  await expect(page).toHaveURL(new RegExp(`/prediction/${cluster.polymarket.slug}$`));

  // Opened by its address, it has no screen below it.
  await openApp(page, `/prediction/cross-venue/${cluster.id}`);
  await page.getByRole('button', { name: 'Go back' }).click();
  await expect(page.getByTestId('tab.markets')).toBeVisible();
});
