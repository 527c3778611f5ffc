import type { Page } from '@playwright/test';
import { findEvent, settleMarket } from '../sandbox/world/markets/world.ts';
import { enterByCode, expect, openApp, pressUntil, takePictures, test } from './app.ts';
import { outcomes } from './marketsTab.ts';

const interests = (page: Page, id: string) => page.getByTestId(`prediction-interests.${id}`);
const forYou = (page: Page) => page.getByTestId('prediction.explore.page.for-you');
/** A feed that found nothing of the person's own says so above what is trending. */
const fallback = (page: Page) => forYou(page).getByTestId('prediction.marketFeed.forYouFallback');
const firstTitle = (page: Page) =>
  forYou(page).getByTestId('prediction.marketFeed.card').first().getByRole('link').first();

/** The first card of the feed that the app opens with. */
const firstCard = (page: Page) =>
  page.getByTestId('prediction.explore.page.trending').getByTestId('prediction.marketFeed.card').first();

async function openForYou(page: Page) {
  const pill = page.getByTestId('prediction.explore.modePill.trigger');
  await expect(firstCard(page)).toBeVisible();
  const choice = page.getByRole('menuitem', { name: 'For You' });
  // Whoever has just signed in may see the screen built anew.
  await pressUntil(pill, choice);
  await choice.click();
  await expect(firstTitle(page)).toBeInViewport();
}

/** Leaves exactly these topics chosen. */
async function choose(page: Page, ...topics: string[]) {
  await forYou(page).getByTestId('prediction.explore.tune').click();
  await interests(page, 'topic.crypto').waitFor();
  for (const topic of await page.getByRole('checkbox').all()) {
    const isWanted = topics.includes((await topic.getAttribute('aria-label')) ?? '');
    if ((await topic.getAttribute('aria-checked')) !== String(isWanted)) await topic.click();
  }
}

/** A small phone. */
test.use({ viewport: { width: 360, height: 640 } });

test('somebody’s For You feed follows their interests, on another device too', async ({
  page,
  browser,
  sandbox,
  openSignedIn,
}) => {
  await openSignedIn();
  await openForYou(page);
  await expect(fallback(page)).toBeVisible();
  await choose(page, 'Crypto', 'Politics');
  await interests(page, 'refine.politics').click();
  await takePictures(page, 'interests');
  await interests(page, 'refine.crypto').click();
  await page.getByRole('button', { name: 'Bitcoin, Crypto' }).click();
  await interests(page, 'topic.politics').click();
  await interests(page, 'save').click();
  await expect(interests(page, 'save')).toHaveCount(0);
  await expect(fallback(page)).toHaveCount(0);
  await expect(firstTitle(page)).toHaveText(/bitcoin/i);

  // The other device reads the interests, then this one changes them again.
  const context = await browser.newContext();
  const other = await context.newPage();
  await openApp(other);
  await enterByCode(other, sandbox, 'ada@example.com');
  await openForYou(other);
  await expect(firstTitle(other)).toHaveText(/bitcoin/i);
  await choose(page, 'Economy');
  await interests(page, 'save').click();
  await expect(interests(page, 'save')).toHaveCount(0);
  await choose(other, 'Culture');
  await interests(other, 'save').click();
  await expect(interests(other, 'save')).toHaveCount(0);
  await expect(firstTitle(other)).not.toHaveText(/bitcoin/i);
  const chosen = await firstTitle(other).innerText();

  await openApp(page);
  await openForYou(page);
  await expect(firstTitle(page)).toHaveText(chosen);
  await context.close();
});

test('what somebody saved opens from the watchlist, goes with a swipe, and ends with its result', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  await openSignedIn();
  const card = firstCard(page);
  const title = await card.getByRole('link').first().innerText();
  await card.getByTestId('prediction.marketCard.bookmark').click();
  await openApp(page, '/prediction/category/politics');
  await page.getByTestId('prediction.category.bookmark').click();
  await openApp(page);
  await page.getByTestId('prediction.header.watchlist').click();
  await expect(page).toHaveURL(/\/prediction\/watchlist$/);

  const watchlist = page.getByTestId('prediction.watchlist');
  await expect(outcomes(watchlist).first()).toBeVisible();
  await expect(watchlist.getByTestId('prediction.dock')).toBeVisible();
  await takePictures(page, 'watchlist-markets');
  await watchlist.getByRole('link', { name: title }).click();
  await expect(page.getByTestId('prediction.marketDetail').getByText(title).first()).toBeVisible();
  const slug = new URL(page.url()).pathname.split('/').at(-1) ?? '';
  await page.goBack();

  await watchlist.getByTestId('prediction.watchlist.kinds.category').click();
  const category = watchlist.getByTestId('prediction.watchlist.item.prediction:category:politics');
  await takePictures(page, 'watchlist-categories');
  await category.click();
  await expect(page).toHaveURL(/\/prediction\/category\/politics$/);
  await page.goBack();
  await watchlist.getByTestId('prediction.watchlist.kinds.category').click();
  const { x, y, width, height } = (await category.boundingBox()) ?? { x: 0, y: 0, width: 0, height: 0 };
  await page.mouse.move(x + width - 20, y + height / 2);
  await page.mouse.down();
  await page.mouse.move(x + 10, y + height / 2, { steps: 12 });
  await page.mouse.up();
  await takePictures(page, 'watchlist-swiped');
  await watchlist.getByTestId('prediction.watchlist.remove').click();
  await expect(watchlist.getByTestId('prediction.watchlist.empty.category')).toBeVisible();

  const [winner] = findEvent(sandbox, slug)?.markets ?? [];
  if (!winner) throw new Error(`There is no market "${slug}"`);
  settleMarket(sandbox, winner, 0);
  await openApp(page, '/prediction/watchlist');
  await expect(watchlist.getByText(title)).toBeVisible();
  await expect(watchlist.getByText(/^Result: ./)).toBeVisible();
  await expect(outcomes(watchlist)).toHaveCount(0);
  await takePictures(page, 'watchlist-settled');
  await watchlist.getByTestId('prediction.watchlist.tabs.sports').click();
  await expect(watchlist.getByTestId('prediction.watchlist.empty.sports')).toBeVisible();
  await takePictures(page, 'watchlist-sports');
});
