import type { Page } from '@playwright/test';
import type { Sandbox } from '../sandbox/sandbox.ts';
import { allRecords } from '../sandbox/world/traders/records.ts';
import { expect, openApp, shown, takePictures, test } from './app.ts';
import { lookAround } from './marketsTab.ts';
import { expectMadeBy, isTold, NOBODY, noteReads } from './traders.ts';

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

test('a pasted address finds its wallet, and an unknown one says so after one request', async ({
  page,
  sandbox,
  quietConsole,
}) => {
  quietConsole.allow(/404/);
  await lookAround(page);
  await openAnalytics(page);
  await takePictures(page, 'wallets');

  const address = page.getByTestId('trader.lookup.address');
  const fault = page.getByTestId('trader.lookup.error');
  await address.fill('0x12');
  await page.getByTestId('trader.lookup.go').click();
  await expect(fault).toBeVisible();
  await takePictures(page, 'lookup-refused');
  const reads = noteReads(page);
  await address.fill(NOBODY);
  await expect(fault).toHaveText(/Nothing is known of this wallet/);
  // Another try would follow within these seconds.
  await page.waitForTimeout(3000);
  expect(reads.filter((read) => read.includes(NOBODY))).toHaveLength(1);

  const wallet = busyWallet(sandbox);
  await address.fill(wallet);
  await expect(page.getByTestId('trader.lookup.result')).toBeVisible();
  await takePictures(page, 'lookup');
  await page.getByTestId('trader.lookup.view').click();
  await expect(page).toHaveURL(new RegExp(`/prediction/trader/${wallet}$`));
});

test('a trader’s card and page tell what their holdings brought', async ({ page, sandbox }) => {
  await lookAround(page);
  await openAnalytics(page);
  await expect(walletCards(page).first()).toBeVisible();
  const ids = await walletCards(page).evaluateAll((cards) =>
    cards.map((one) => one.getAttribute('data-testid') ?? ''),
  );
  const walletIn = (id: string) => id.split('.').at(-1) ?? '';
  const id = ids.find((one) => isTold(walletIn(one), 'netProfitUsd')) ?? '';
  const card = page.getByTestId(id).filter({ visible: true });
  const wallet = walletIn(id);
  expectMadeBy(sandbox, wallet, await card.getByTestId('trader.card.hero').innerText());
  await card.getByRole('link').click();
  await expect(page).toHaveURL(new RegExp(`/prediction/trader/${wallet}$`));
  const headline = page.getByTestId('prediction.trader.hero.value');
  await expect(headline).toHaveText(/^[+−]\$/);
  expectMadeBy(sandbox, wallet, await headline.innerText());
});

test('a strategy narrows the traders, and removing its chips widens them again', async ({ page }) => {
  await lookAround(page);
  await openAnalytics(page);
  const filter = page.getByTestId('trader.lookup.filter');
  const press = (control: string) => shown(page, `prediction.filters.${control}`).last().click();
  /** Applies what the sheet holds, and tells how many traders fit it. */
  const apply = async () => {
    const answer = page.waitForResponse(/emerging-winners/);
    await press('apply');
    const response = await answer;
    const { total } = (await response.json()) as { total: number | string };
    return { total: Number(total), query: new URL(response.url()).searchParams };
  };

  await filter.click();
  await press('preset.steady-hands');
  await takePictures(page, 'strategy');
  const steady = await apply();
  expect(steady.query.get('preset')).toBe('steady-hands');
  await expect(winnerCards(page).first()).toBeVisible();
  await expect(filter).toHaveAccessibleName('Filter traders, 3 filters in use');
  await takePictures(page, 'scored');
  await winnerCards(page).first().getByTestId('trader.card.confidence').click();
  await expect(shown(page, 'infoDetail').first()).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(shown(page, 'infoDetail')).toHaveCount(0);

  await filter.click();
  await press('summary.sharpe-1.3');
  const wider = await apply();
  expect(wider.total).toBeGreaterThan(steady.total);
  // The strategy would go on narrowing by what was removed.
  expect(wider.query.has('preset')).toBe(false);

  await filter.click();
  await press('summary.profitable-only');
  await press('summary.exclude-bots');
  await press('apply');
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
