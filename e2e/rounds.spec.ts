import type { Page } from '@playwright/test';
import { endRound, roundAt } from '../sandbox/world/markets/roundRecords.ts';
import { venueAccountOf } from '../sandbox/world/venue/venueAccount.ts';
import { expect, openApp, pressUntil, takePictures, test } from './app.ts';
import { slide } from './slide.ts';

const part = (page: Page, id: string) => page.getByTestId(`upOrDown.${id}`).filter({ visible: true });
const card = (page: Page, series: string) => part(page, `card.${series}`);
const tab = (page: Page, name: string) => page.getByTestId('tabBar').getByRole('tab', { name });

test('a guest finds moving rounds by length and by coin, and is asked to sign in for a bet', async ({
  page,
}) => {
  await openApp(page);
  await page.getByTestId('signIn.guest').click();
  await tab(page, 'Up/Down').click();
  const bitcoin = card(page, 'BTC:1h');
  await part(page, 'view.1h').click();
  await expect(bitcoin).toContainText('Live');
  const before = await bitcoin.innerText();
  await expect.poll(() => bitcoin.innerText()).not.toBe(before);
  await takePictures(page, 'rounds');
  await bitcoin.getByTestId('upOrDown.card.up').click();
  await expect(page.getByText('Trade Up or Down').filter({ visible: true }).first()).toBeVisible();
  await takePictures(page, 'rounds-guest-bet');
  await page.keyboard.press('Escape');

  await part(page, 'view.BTC').click();
  await expect(card(page, 'BTC:15m')).toBeVisible();
  await expect(card(page, 'ETH:1h')).toHaveCount(0);
  await takePictures(page, 'rounds-bitcoin');
  await page.setViewportSize({ width: 360, height: 640 });
  await takePictures(page, 'rounds-360');
  await page.setViewportSize({ width: 270, height: 640 });
  await takePictures(page, 'rounds-narrow');
  await page.setViewportSize({ width: 390, height: 844 });
  await card(page, 'BTC:15m').getByRole('link').click();
  for (const at of [50, 100, 200, 400]) {
    await page.waitForTimeout(at);
    await page.screenshot({ path: `/tmp/w/rl/open-${at}.png` });
  }
  await expect(page).toHaveURL(/\/up-or-down\/btc-updown-15m-\d+$/);
  await expect(part(page, 'up')).toContainText('¢');
  await takePictures(page, 'round');
});

test('one press on a side leads to the bet, and a saved series always to the round that runs', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  const round = roundAt(sandbox, 'ETH', 'daily');
  if (!round) throw new Error('Ethereum has no daily round');
  const { id } = await openSignedIn('/up-or-down');
  await part(page, 'view.daily').click();
  const ethereum = card(page, 'ETH:daily');
  await ethereum.getByTestId('upOrDown.card.save').click();
  await ethereum.getByTestId('upOrDown.card.down').click();
  await expect(page.getByText('Bet on Down')).toBeVisible();
  await takePictures(page, 'round-from-list');
  await expect(part(page, 'placeBet')).toContainText('Slide to bet $10.00 on Down');
  await slide(page, part(page, 'placeBet'));
  await expect(part(page, 'receipt')).toContainText('Spent');
  expect(venueAccountOf(sandbox, id).orders).toHaveLength(1);

  await page.goBack();
  const next = endRound(sandbox, round, 'UP');
  await part(page, 'view.saved').click();
  await takePictures(page, 'rounds-saved');
  await card(page, 'ETH:daily').getByRole('link').click();
  await expect(page).toHaveURL(new RegExp(`${next?.slug}$`));
  await page.waitForTimeout(2000);
  await takePictures(page, 'round-next');
  await part(page, 'share').click();
  await expect(page.getByText('Link copied')).toBeVisible();
});
