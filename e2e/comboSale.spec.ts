/*
 * Follows a held combo to its two ends: sold early for a quoted price, or paid out after all its
 * picks have won. The combo is put straight into the sandbox before signing in, so no purchase is
 * needed. In both tests cash is read twice beforehand, from the sandbox and from the page, and
 * both must have risen by the same amount in the end.
 */
import type { Page } from '@playwright/test';
import { readyPerson } from '../sandbox/testing/readyPerson.ts';
import { settleMarket } from '../sandbox/world/markets/world.ts';
import { steerMoney } from '../sandbox/world/money/steering.ts';
import { combosOf, giveCombo, payWonCombos } from '../sandbox/world/venue/heldCombos.ts';
import { venueCashOf } from '../sandbox/world/venue/venueAccount.ts';
import { expect, NEXT_READ, newest, openApp, pressUntil, takePictures, test } from './app.ts';

const EMAIL = 'ada@example.com';

const row = (page: Page) => page.getByTestId('scoreboard.row').filter({ visible: true });
/**
 * Drops the dollar sign and the commas, so "$1,234.50" becomes 1234.5.
 */
const shownCash = async (page: Page) =>
  Number((await page.getByTestId('global.dock.balance').innerText()).replace(/[$,]/g, ''));

async function openSale(page: Page) {
  await pressUntil(row(page).getByTestId('scoreboard.row.open'), newest(page, 'position-sheet'));
  await pressUntil(newest(page, 'prediction.position.sell'), newest(page, 'combo.sell'));
}

test('a held combo is sold for at least what was shown, also when the page is reloaded meanwhile', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  const { id } = readyPerson(sandbox, EMAIL);
  giveCombo(sandbox, id, { picks: 3, shares: 40 });
  await page.setViewportSize({ width: 360, height: 780 });
  await openSignedIn('/home');
  await expect(row(page)).toHaveCount(1, NEXT_READ);
  // The sandbox counts in millionths of a dollar and the page in dollars, hence two starting
  // values.
  const [before, shownBefore] = [venueCashOf(sandbox, id).total, await shownCash(page)];

  await openSale(page);
  await takePictures(page, 'estimate');
  const confirm = newest(page, 'combo.sell.confirm');
  await confirm.click();
  // The first press only fetches a quote. The amount on the button is the one the sale is measured
  // against.
  await expect(confirm).toHaveText(/^Sell for \$\d+\.\d\d$/, NEXT_READ);
  await takePictures(page, 'quote');
  const least = Number((await confirm.innerText()).replace('Sell for $', ''));

  // Holds the sale at this stage before it is confirmed, so that the reload surely falls in the
  // middle of it.
  steerMoney(sandbox, { stuckIn: 'accepting_quote' });
  await confirm.click();
  await expect(newest(page, 'combo.sell.status')).toHaveText('Your combo is being sold.', NEXT_READ);
  await takePictures(page, 'selling');
  await openApp(page, '/home');
  await openSale(page);
  await expect(newest(page, 'combo.sell.status')).toHaveText('Your combo is being sold.', NEXT_READ);

  await takePictures(page, 'reopened');
  // Lets the held sale go on; the page opened after the reload must notice by itself.
  steerMoney(sandbox, { stuckIn: null });
  await expect(page.getByText(/^Combo sold for/).first()).toBeVisible(NEXT_READ);
  await expect(newest(page, 'combo.sell')).toHaveCount(0);
  await expect(newest(page, 'position-sheet')).toHaveCount(0);
  await expect(row(page)).toHaveCount(0, NEXT_READ);
  // Subtracted as whole units first and turned into dollars afterwards, so that no precision is
  // lost on large balances.
  const earned = Number(venueCashOf(sandbox, id).total - before) / 1e6;
  expect(earned).toBeGreaterThanOrEqual(least);
  // Selling may bring slightly more than was quoted, but less than 2% more: for $20.00 the result
  // has to stay below $20.40.
  expect(earned).toBeLessThan(least * 1.02);
  // One digit allows a difference of under 5 cents, enough for the rounding of the shown balance.
  await expect.poll(async () => (await shownCash(page)) - shownBefore, NEXT_READ).toBeCloseTo(earned, 1);
  await takePictures(page, 'sold');
});

test('a combo whose picks have all won is there until it has paid by itself', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  const { id } = readyPerson(sandbox, EMAIL);
  giveCombo(sandbox, id, { picks: 2, shares: 25 });
  await page.setViewportSize({ width: 360, height: 780 });
  await openSignedIn('/home');
  await expect(row(page)).toHaveCount(1, NEXT_READ);
  const [before, shownBefore] = [venueCashOf(sandbox, id).total, await shownCash(page)];

  // Each leg's market is settled on the outcome that was picked, so the whole combo wins.
  for (const { market, outcome } of combosOf(sandbox, id)[0]?.legs ?? [])
    settleMarket(sandbox, market, outcome);
  await expect(row(page)).toContainText('Being paid out', NEXT_READ);
  await expect(row(page)).toContainText('$25.00');
  await takePictures(page, 'being-paid-out');
  payWonCombos(sandbox, Number.POSITIVE_INFINITY);
  await expect(row(page)).toHaveCount(0, NEXT_READ);
  // 25 shares at $1 each are 25,000,000 units, credited without a press by the holder.
  expect(venueCashOf(sandbox, id).total - before).toBe(25_000_000n);
  await expect.poll(async () => (await shownCash(page)) - shownBefore, NEXT_READ).toBeCloseTo(25, 1);
  await page.getByTestId('portfolio.tab.activity').click();
  await expect(page.getByTestId('portfolio.activity.entry').first()).toContainText('Combo', NEXT_READ);
  await takePictures(page, 'won');
});
