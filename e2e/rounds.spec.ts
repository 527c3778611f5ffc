import type { Page } from '@playwright/test';
import { endRound, roundAt } from '../sandbox/world/markets/roundRecords.ts';
import { venueAccountOf } from '../sandbox/world/venue/venueAccount.ts';
import { expect, openApp, takePictures, test } from './app.ts';
import { prompt, scroll, top } from './marketsTab.ts';
import { slide } from './slide.ts';

const part = (page: Page, id: string) => page.getByTestId(`upOrDown.${id}`).filter({ visible: true });
const card = (page: Page, series: string) => part(page, `card.${series}`);

/** A small phone. */
test.use({ viewport: { width: 360, height: 740 } });

test('a guest finds moving rounds by length and by coin, and is asked to sign in for a bet', async ({
  page,
}) => {
  await openApp(page);
  await page.getByTestId('onboarding.continueAsGuest').click();
  const tab = page.getByTestId('tabBar').getByRole('tab', { name: 'Up/Down' });
  await tab.click();
  await part(page, 'view.1h').click();
  const bitcoin = card(page, 'BTC:1h');
  await expect(bitcoin).toContainText('Live');
  const prices = async () => (await bitcoin.innerText()).match(/\$[\d,.]+/)?.[0];
  const before = await prices();
  await expect.poll(prices).not.toBe(before);
  await expect(bitcoin.getByRole('img', { name: 'The price in this round' })).toBeVisible();
  await takePictures(page, 'rounds');
  await bitcoin.getByTestId('upOrDown.card.up').click();
  await expect(prompt(page)).toContainText('Trade Up or Down');
  await prompt(page).getByRole('button', { name: 'Close' }).click();
  await expect(page.getByTestId('authPrompt')).toHaveCount(0);

  // A second press on the tab goes back to the top.
  const start = await top(bitcoin);
  await bitcoin.hover();
  await scroll(page, 300);
  await expect.poll(() => top(bitcoin)).toBeLessThan(start - 100);
  await tab.click();
  await expect.poll(() => top(bitcoin)).toBeCloseTo(start, 0);

  await part(page, 'view.BTC').click();
  await expect(card(page, 'ETH:1h')).toHaveCount(0);
  await expect(card(page, 'BTC:5m')).toBeInViewport();
  await takePictures(page, 'rounds-bitcoin');
  await card(page, 'BTC:15m').getByRole('link').click();
  await expect(page).toHaveURL(/\/up-or-down\/btc-updown-15m-\d+$/);
  const line = page.getByRole('img', { name: /^Live price: / });
  await expect(line).toBeVisible({ timeout: 20_000 });
  const price = await line.getAttribute('aria-label');
  await expect(line).not.toHaveAccessibleName(price ?? '');
  await takePictures(page, 'round');
  await part(page, 'share').click();
  await expect(page.getByText('Link copied')).toBeVisible();
});

test('one press on a side leads to its bet, and a saved series always to the round that runs', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  const first = roundAt(sandbox, 'ETH', 'daily');
  const second = first && endRound(sandbox, first, 'UP');
  if (!second) throw new Error('The series has no next round');
  const { id } = await openSignedIn('/up-or-down');
  await part(page, 'view.daily').click();
  await card(page, 'ETH:daily').getByTestId('upOrDown.card.save').click();
  await card(page, 'ETH:daily').getByTestId('upOrDown.card.down').click();
  await expect(part(page, 'placeBet')).toContainText('Slide to bet $10.00 on Down');
  await takePictures(page, 'round-bet-from-list');
  await slide(page, part(page, 'placeBet'));
  await expect(part(page, 'receipt')).toContainText('Before fees');
  expect(venueAccountOf(sandbox, id).orders).toHaveLength(1);

  // On the next round, nothing stands ready to be bet.
  await part(page, 'receipt.done').click();
  const third = endRound(sandbox, second, 'UP');
  await part(page, 'nextRound').click();
  await expect(page).toHaveURL(new RegExp(`/${third?.slug}$`));
  await expect(part(page, 'up')).toContainText('¢');
  await expect(part(page, 'placeBet')).toHaveCount(0);

  await page.goBack();
  await part(page, 'view.saved').click();
  await expect(page.getByTestId(/^upOrDown\.card\.[A-Z]+:/)).toHaveCount(1);
  await takePictures(page, 'rounds-saved');
  await card(page, 'ETH:daily').getByRole('link').click();
  await expect(page).toHaveURL(new RegExp(`/${third?.slug}$`));

  await openApp(page, '/prediction/watchlist');
  await page.getByTestId('prediction.watchlist.item.up-or-down:series:eth:daily').click();
  await expect(page).toHaveURL(new RegExp(`/${third?.slug}$`));
  await expect(part(page, 'up')).toContainText('¢');
});
