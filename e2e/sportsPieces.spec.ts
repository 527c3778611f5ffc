import { expect, openApp, takePictures, test } from './app.ts';

/** A small phone. */
test.use({ viewport: { width: 360, height: 740 } });

test('somebody finds a league by sport and by name, and keeps it', async ({ page, openSignedIn }) => {
  const row = (id: string) => page.getByTestId(`sports.catalog.league.${id}`);
  await openSignedIn('/sports/leagues');
  await expect(page.getByTestId('sports.catalog.featured')).toBeVisible();
  await takePictures(page, 'leagues');

  await page.getByTestId('sports.catalog.sport.soccer').click();
  await expect(page).toHaveURL(/sport=soccer$/);
  const soccer = page.getByTestId('sports.leagues').last();
  await expect(soccer.getByTestId('sports.catalog.filter.europe')).toBeVisible();
  await expect(soccer.getByTestId('sports.catalog.league.nba')).toHaveCount(0);
  await takePictures(page, 'soccer');
  await soccer.getByTestId('sports.leagues.back').click();
  await expect(page).toHaveURL(/leagues$/);

  await page.getByTestId('sports.leagues.search').fill('nba');
  await expect(row('nba')).toBeVisible();
  await expect(row('epl')).toHaveCount(0);
  await page.getByRole('button', { name: 'Save NBA to watchlist' }).click();
  await page.getByTestId('sports.leagues.search').fill('no such league');
  await page.getByTestId('sports.catalog.clear').click();
  await expect(page.getByTestId('sports.catalog.featured')).toBeVisible();

  await openApp(page, '/sports/leagues?sport=all');
  await page.getByTestId('sports.catalog.filter.favorites').click();
  await expect(row('nba')).toBeVisible();
  await expect(row('epl')).toHaveCount(0);
});
