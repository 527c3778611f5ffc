import type { Page } from '@playwright/test';
import { balanceOf } from '../sandbox/world/chains/ledger.ts';
import { tokenBySymbol } from '../sandbox/world/chains/tokens.ts';
import { giveUsdce } from '../sandbox/world/venue/venueSetup.ts';
import { expect, openApp, takePictures, test } from './app.ts';
import { lookAround, shownFeed } from './marketsTab.ts';
import { swipe } from './slide.ts';

const feed = (page: Page, mode: string) => page.getByTestId(`prediction.explore.page.${mode}`);
const firstCard = (page: Page, mode: string) =>
  feed(page, mode).getByTestId('prediction.marketFeed.card').first();

test('somebody swipes through the feeds, pins a topic, and opens a category and a subtopic', async ({
  page,
}) => {
  await lookAround(page);
  const pill = page.getByTestId('prediction.explore.modePill.trigger');
  await expect(pill).toHaveText(/Trending/);
  await takePictures(page, 'explore');
  for (const [mode, name] of [
    ['expiring-today', 'Ending'],
    ['newest', 'New'],
  ] as const) {
    await swipe(page, 350, 70);
    await expect(pill).toHaveText(new RegExp(name));
    await expect(firstCard(page, mode)).toBeInViewport();
  }
  await swipe(page, 40, 320);
  await expect(pill).toHaveText(/Ending/);
  await pill.click();
  await takePictures(page, 'explore-menu');
  await page.getByRole('menuitem', { name: 'Trending' }).click();
  await expect(firstCard(page, 'trending')).toBeInViewport();

  await shownFeed(page).hover();
  await page.mouse.wheel(0, 900);
  const context = page.getByTestId('prediction.marketFeed.context');
  await expect(context).toBeVisible();
  await takePictures(page, 'explore-scrolled');
  await context.click();
  await expect(context).toHaveCount(0);

  const topics = feed(page, 'trending').getByTestId(/^prediction\.explore\.topic\./);
  await topics.filter({ hasText: 'Finance' }).click();
  await expect(page).toHaveURL(/\/prediction\/category\/finance$/);
  const category = page.getByTestId('prediction.category');
  await expect(category.getByTestId('prediction.marketFeed.card').first()).toBeVisible();
  await takePictures(page, 'explore-category');
  await category.getByTestId('prediction.explore.moduleFilter.nvidia').click();
  await expect(category.getByTestId('prediction.marketFeed.card')).toHaveCount(1);
  await category.getByTestId('prediction.explore.moduleFilter.nvidia').click();
  await category.getByTestId('prediction.explore.subtopic.commodities').click();
  await expect(page).toHaveURL(/\/prediction\/category\/finance\?subtopic=commodities$/);
  await expect(category.getByText(/^Gold above/).first()).toBeVisible();
  await category.getByTestId('prediction.explore.pin').click();
  await takePictures(page, 'explore-subtopic');

  await openApp(page);
  await expect(topics.first()).toHaveText(/Commodities/);
  await topics.first().click();
  await expect(page).toHaveURL(/\/prediction\/category\/finance\?subtopic=commodities$/);
});

test('converting USDC.e raises cash by exactly the amount shown; with the answer lost it happens once', async ({
  page,
  sandbox,
  openSignedIn,
  quietConsole,
}) => {
  quietConsole.allow(/ERR_INVALID_HTTP_RESPONSE/);
  const person = await openSignedIn();
  const held = (symbol: string) =>
    balanceOf(sandbox, 'polygon', person.venue, tokenBySymbol('polygon', symbol).asset);
  const before = held('pUSD');
  giveUsdce(sandbox, person, 14_990_000n);
  await openApp(page);
  const prompt = page.getByTestId('prediction.usdce.prompt').filter({ visible: true }).first();
  await expect(prompt).toContainText('14.99 USDC.e');
  await takePictures(page, 'usdce-prompt');
  await prompt.click();
  const sheet = (part: string) => page.getByTestId(`prediction.usdce.${part}`).filter({ visible: true });
  await expect(sheet('convert')).toContainText('14.99 USDC.e');
  await takePictures(page, 'usdce-review');
  sandbox.faults.add({ kind: 'lose-answer', path: '/api/polymarket/wallet-tx/execute' });
  await sheet('convert').click();
  await expect(sheet('converted')).toContainText('$14.99');
  await takePictures(page, 'usdce-converted');
  expect([held('pUSD') - before, held('USDC.e')]).toEqual([14_990_000n, 0n]);
  await sheet('done').click();
  await expect(page.getByTestId('prediction.usdce.prompt')).toHaveCount(0);
});
