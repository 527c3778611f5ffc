import type { Page } from '@playwright/test';
import type { Sandbox } from '../sandbox/sandbox.ts';
import { allRecords } from '../sandbox/world/traders/records.ts';
import { expect, openApp, shown, takePictures, test } from './app.ts';
import { lookAround } from './marketsTab.ts';

test.use({ viewport: { width: 360, height: 740 } });

const walletCards = (page: Page) => page.getByTestId(/^trader\.wallet-card\.0x/);
const winnerCards = (page: Page) => page.getByTestId(/^trader\.winner-card\.0x/);

async function openAnalytics(page: Page) {
  await page.getByTestId('tabBar').getByRole('tab', { name: 'Social' }).click();
  await page.getByTestId('social.section.arena').click();
  await page.getByTestId('social.leaderboard.sources.trigger').click();
  await page.getByRole('menuitem', { name: 'Trader analytics' }).click();
  await expect(walletCards(page).first()).toBeVisible();
}

const busyWallet = (sandbox: Sandbox) => {
  const record = allRecords(sandbox).find(({ open, closed }) => open.length > 2 && closed.length > 12);
  if (!record) throw new Error('Nobody has traded enough');
  return record.trader.wallet;
};

test('a pasted address finds its wallet, and a strategy narrows the traders until its chips are removed', async ({
  page,
  sandbox,
}) => {
  await lookAround(page);
  await openAnalytics(page);
  await takePictures(page, 'wallets');

  const address = page.getByTestId('trader.lookup.address');
  await address.fill('0x12');
  await page.getByTestId('trader.lookup.go').click();
  await expect(page.getByTestId('trader.lookup.error')).toBeVisible();
  await takePictures(page, 'lookup-refused');
  await address.fill(busyWallet(sandbox));
  await expect(page.getByTestId('trader.lookup.result')).toBeVisible();
  await takePictures(page, 'lookup');
  await address.fill('');

  const filter = page.getByTestId('trader.lookup.filter');
  await filter.click();
  await shown(page, 'prediction.filters.preset.steady-hands').last().click();
  await takePictures(page, 'strategy');
  await shown(page, 'prediction.filters.apply').last().click();
  await expect(winnerCards(page).first()).toBeVisible();
  await expect(filter).toHaveAccessibleName('Filter traders, 3 filters in use');
  await takePictures(page, 'scored');
  await winnerCards(page).first().getByTestId('trader.card.confidence').click();
  await expect(shown(page, 'infoDetail').first()).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(shown(page, 'infoDetail')).toHaveCount(0);

  await filter.click();
  for (const chip of ['sharpe-1.3', 'profitable-only', 'exclude-bots']) {
    await shown(page, `prediction.filters.summary.${chip}`).last().click();
  }
  await shown(page, 'prediction.filters.apply').last().click();
  await expect(walletCards(page).first()).toBeVisible();
  await expect(filter).toHaveAccessibleName('Filter traders');
});

test('a trader saved from the sports traders stands in the watchlist', async ({ page, openSignedIn }) => {
  await openSignedIn('/sports');
  await page.getByTestId('sports.explore.traders').scrollIntoViewIfNeeded();
  await page.getByTestId('sports.explore.traders').click();
  const card = page.getByTestId(/^sports\.traders\.0x/).first();
  await expect(card).toBeVisible();
  await takePictures(page, 'sports-traders');
  const wallet = (await card.getAttribute('data-testid'))?.split('.').at(-1);
  await card.getByTestId('trader.card.bookmark').click();
  await expect(page).toHaveURL(/sports/);
  await openApp(page, '/prediction/watchlist');
  await page.getByTestId('prediction.watchlist.kinds.trader').click();
  const saved = page.getByTestId(`prediction.watchlist.item.trader:${wallet}`);
  await expect(saved.getByTestId('trader.card.hero')).toBeVisible();
  await takePictures(page, 'watchlist');
  await saved.getByTestId('trader.card.details').click();
  await expect(page).toHaveURL(new RegExp(`/prediction/trader/${wallet}$`));
});
