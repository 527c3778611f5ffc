import type { Page } from '@playwright/test';
import { readyPerson } from '../sandbox/testing/readyPerson.ts';
import { accountOfPerson } from '../sandbox/world/hyperliquid/accounts.ts';
import { arrangeAccount } from '../sandbox/world/hyperliquid/arrange.ts';
import { DAY } from '../sandbox/world/markets/catalogue/worldModel.ts';
import { venueMatches } from '../sandbox/world/markets/venueMatches.ts';
import { findEvent } from '../sandbox/world/markets/world.ts';
import { expect, openApp, pressUntil, takePictures, test } from './app.ts';
import { scroll, shownFeed } from './marketsTab.ts';

const part = (page: Page, id: string) => page.getByTestId(`hip4.${id}`);

test('a question is found in the feed, and its third outcome is the one that is traded', async ({
  page,
  openSignedIn,
}) => {
  await openSignedIn();
  const card = shownFeed(page).getByTestId('prediction.marketCard.question-21');
  await shownFeed(page).hover();
  await expect(async () => {
    await scroll(page, 700);
    await expect(card).toBeVisible({ timeout: 300 });
  }).toPass({ intervals: [50], timeout: 60_000 });
  await takePictures(page, 'card');
  const title = 'Which network gains the most users this month?';
  await card.getByRole('link', { name: title }).click();
  await expect(page).toHaveURL('/hip4/question-21');
  await expect(part(page, 'hero')).toContainText(title);
  await expect(part(page, 'marketOdds').locator('canvas')).toBeVisible();
  await takePictures(page, 'question');

  await expect(part(page, 'dock.buy.NO')).toHaveCount(0);
  await part(page, 'outcome.203').click();
  await expect(part(page, 'dock.context')).toContainText('Hyperliquid · ');
  await part(page, 'outcome.203.book').click();
  await expect(
    part(page, 'book')
      .getByRole('button', { name: /^No ask at / })
      .first(),
  ).toBeInViewport();
  await takePictures(page, 'question-chosen');

  await pressUntil(part(page, 'dock.buy.NO'), page.getByTestId('hip4.trade'));
  await expect(page.getByTestId('hip4.trade')).toContainText('Hyperliquid');
  await takePictures(page, 'question-trade');
});

test('price markets show their price: above one, touching one, in a range', async ({
  page,
  openSignedIn,
}) => {
  await openSignedIn('/hip4/outcome-106');
  await expect(part(page, 'overview.chart').locator('canvas')).toBeVisible({ timeout: 20_000 });
  await takePictures(page, 'above');
  await part(page, 'currentAssets').getByRole('button', { name: 'Open SILVER market' }).click();
  await expect(page).toHaveURL('/hip4/outcome-107');
  await expect(part(page, 'overview')).toContainText('Silver above');

  for (const [id, name] of [
    ['outcome-108', 'touch'],
    ['question-25', 'ranges'],
  ]) {
    await openApp(page, `/hip4/${id}`);
    await expect(part(page, 'liveLine').locator('canvas')).toBeVisible({ timeout: 20_000 });
    // The line is drawn from what was watched.
    await page.waitForTimeout(8000);
    await takePictures(page, `${name}`);
  }
});

test('a position and the comparison of venues lead to the event', async ({ page, sandbox, openSignedIn }) => {
  const { id } = readyPerson(sandbox, 'ada@example.com');
  arrangeAccount(sandbox, accountOfPerson(sandbox, id).address, { tokens: { '+3011': '12' } });
  await page.setViewportSize({ width: 360, height: 780 });
  await openSignedIn('/home');
  const row = page.getByTestId('scoreboard.row').filter({ hasText: 'A spot HYPE fund' });
  await row.getByTestId('scoreboard.row.open').click({ timeout: 60_000 });
  await expect(page).toHaveURL(/\/hip4\/outcome-301\?outcomeId=301&side=NO$/);
  await expect(part(page, 'position.NO')).toContainText('12 sh @ ');
  await part(page, 'orderBook.toggle').click();
  await part(page, 'position.NO').scrollIntoViewIfNeeded();
  await takePictures(page, 'held');

  const cluster = venueMatches(sandbox).find(({ family }) => family === 'policy_rate');
  await openApp(page, `/prediction/cross-venue/${cluster?.id}`);
  await page.getByTestId('cross-venue.venue.hyperliquid.open').click();
  await expect(page).toHaveURL('/hip4/question-23');
  await expect(part(page, 'hero')).toContainText('Central bank decision at the next meeting');
});

test('an event that has left the catalogue is known by its name; an unknown one is not found', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  await openSignedIn('/hip4/outcome-302');
  await expect(part(page, 'dock.buy.YES')).toBeVisible({ timeout: 20_000 });
  const event = findEvent(sandbox, 'outcome-302');
  if (event) event.endsAt = sandbox.now() - 40 * DAY;
  await openApp(page, '/hip4/outcome-302');
  await expect(part(page, 'detail.gone')).toContainText('New all-time high for Ethereum this month');
  await expect(part(page, 'trade.active')).toHaveCount(0);
  await takePictures(page, 'gone');

  await openApp(page, '/hip4/outcome-9999');
  await expect(page.getByTestId('prediction.detail.notFound')).toBeVisible();
  await openApp(page, '/hip4/outcome-92');
  await expect(page.getByText('This market has settled: Yes paid 50.0¢, No 50.0¢.')).toBeVisible();
  await expect(part(page, 'marketOdds').locator('canvas')).toBeVisible();
  await page.waitForTimeout(2000);
  await takePictures(page, 'settled');
});
