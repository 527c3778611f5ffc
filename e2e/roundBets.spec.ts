import type { Page } from '@playwright/test';
import type { Sandbox } from '../sandbox/sandbox.ts';
import { startRound } from '../sandbox/testing/startRound.ts';
import { endRound, type Round } from '../sandbox/world/markets/roundRecords.ts';
import { steerHabits } from '../sandbox/world/money/habits.ts';
import { positionsOf, venueAccountOf, venueCashOf } from '../sandbox/world/venue/venueAccount.ts';
import { enterByCode, expect, openApp, pressUntil, signOut, takePictures, test } from './app.ts';
import { slide } from './slide.ts';

const part = (page: Page, id: string) => page.getByTestId(`upOrDown.${id}`).filter({ visible: true });
const path = ({ slug }: Round) => `/up-or-down/${slug}`;
const SUBMIT = { path: /\/predictions\/orders\/submit$/, method: 'POST' };

const cashOf = (sandbox: Sandbox, id: string) => Number(venueCashOf(sandbox, id).total) / 1e6;
/** The venue sells whole hundredths of a share: less can be left. */
const heldBy = (sandbox: Sandbox, id: string) =>
  positionsOf(sandbox, id).filter(({ shares }) => shares >= 0.01);

/** Waits until the slide is ready, and bets what is on screen. */
async function placeBet(page: Page) {
  await expect(part(page, 'placeBet')).toContainText('Slide to bet');
  await slide(page, part(page, 'placeBet'));
}

test('a guest watches one round after the other, and is asked to sign in for a bet', async ({
  page,
  sandbox,
  quietConsole,
}) => {
  const round = startRound(sandbox);
  await openApp(page);
  await page.getByTestId('onboarding.continueAsGuest').click();
  await openApp(page, path(round));
  await expect(part(page, 'up')).toContainText('¢');
  // The verdict comes over the same socket as the prices.
  const price = page.getByRole('img', { name: /^Live price/ });
  const before = (await price.getAttribute('aria-label')) ?? '';
  await expect(price).not.toHaveAttribute('aria-label', before);
  await takePictures(page, 'round-guest');
  // Somebody without a bet goes on to the next round by themselves.
  endRound(sandbox, round, 'DOWN');
  await expect(page.getByText('Down won').filter({ visible: true })).toBeVisible();
  await expect(page).not.toHaveURL(new RegExp(`${round.slug}$`), { timeout: 20_000 });
  await part(page, 'up').click();
  await expect(page.getByText('Trade Up or Down').filter({ visible: true }).first()).toBeVisible();

  quietConsole.allow(/status of 404/);
  await openApp(page, '/up-or-down/btc-updown-5m-100000000');
  await expect(part(page, 'unknown')).toBeVisible();
  await takePictures(page, 'round-unknown');
});

test('a bet, more of it, its sale, and a win that is collected', async ({ page, sandbox, openSignedIn }) => {
  const round = startRound(sandbox);
  steerHabits(sandbox, []);
  const { id } = await openSignedIn(path(round));
  const before = cashOf(sandbox, id);
  await takePictures(page, 'round-open');

  await part(page, 'up').click();
  await takePictures(page, 'round-bet');
  await part(page, 'amount').click();
  await takePictures(page, 'round-amount');
  const viewport = page.viewportSize();
  await page.setViewportSize({ width: 360, height: 640 });
  await takePictures(page, 'round-small-phone');
  if (viewport) await page.setViewportSize(viewport);
  await page.keyboard.type('0.999');
  await expect(part(page, 'amount')).toContainText('$0.99');
  await expect(part(page, 'placeBet')).toContainText('Bet at least $1');
  await part(page, 'amount').click();
  await part(page, 'preset.10').click();
  await part(page, 'bet.details').click();
  await takePictures(page, 'round-details');
  await placeBet(page);
  await expect(part(page, 'receipt')).toContainText('Before fees');
  await takePictures(page, 'round-receipt');
  expect(before - cashOf(sandbox, id)).toBeLessThanOrEqual(10);
  const [first] = heldBy(sandbox, id);
  await part(page, 'receipt.done').click();
  await expect(part(page, 'existingPosition')).toContainText(`UP · ${first?.shares.toFixed(2)} shares`);

  await part(page, 'addMore').click();
  await part(page, 'preset.5').click();
  await placeBet(page);
  await part(page, 'receipt.done').click();
  const [more] = heldBy(sandbox, id);
  expect(more?.shares).toBeGreaterThan(first?.shares ?? 0);
  await expect(part(page, 'existingPosition')).toContainText(
    `${more?.shares.toFixed(2)} shares$${more?.cost.toFixed(2)} invested`,
  );
  await takePictures(page, 'round-position');
  await expect(part(page, 'deposit')).toContainText(`${cashOf(sandbox, id).toFixed(2)} pUSD`);

  // The portfolio tells the same.
  await openApp(page, '/prediction/positions');
  const owned = page.getByTestId('position-sheet.ownership').filter({ visible: true }).last();
  await pressUntil(page.getByTestId('scoreboard.row.open').filter({ visible: true }), owned);
  const [shares = 0, cents = 0] = (await owned.innerText()).match(/[\d.]+/g)?.map(Number) ?? [];
  expect(shares).toBeCloseTo(more?.shares ?? 0, 2);
  // It is a whole number of cents.
  expect(Math.abs((shares * cents) / 100 - (more?.cost ?? 0))).toBeLessThan(shares * 0.0051);
  await openApp(page, path(round));

  await part(page, 'sell').click();
  await takePictures(page, 'round-sale');
  await slide(page, part(page, 'confirmSale'));
  await expect(part(page, 'receipt')).toContainText('Before fees');
  expect(heldBy(sandbox, id)).toEqual([]);
  await part(page, 'receipt.done').click();

  await part(page, 'down').click();
  await part(page, 'preset.25').click();
  await placeBet(page);
  // Whoever leaves the receipt open is told of the verdict all the same.
  await expect(part(page, 'receipt')).toContainText('Before fees');
  const [bet] = heldBy(sandbox, id);
  const spent = cashOf(sandbox, id);
  endRound(sandbox, round, 'DOWN');
  await expect(page.getByText('Down won').filter({ visible: true })).toBeVisible();
  await expect(part(page, 'collect')).toContainText(`Collect $${bet?.shares.toFixed(2)}`);
  await takePictures(page, 'round-won');
  await part(page, 'collect').click();
  await expect
    .poll(() => cashOf(sandbox, id), { timeout: 20_000 })
    .toBeCloseTo(spent + (bet?.shares ?? 0), 4);
  await expect(part(page, 'collect')).toHaveCount(0, { timeout: 20_000 });
  await part(page, 'nextRound').click();
  await expect(page).not.toHaveURL(new RegExp(`${round.slug}$`));
  await expect(part(page, 'up')).toBeEnabled();
});

test('lost answers, also over a reload, leave one order, counted once', async ({
  page,
  sandbox,
  openSignedIn,
  quietConsole,
}) => {
  quietConsole.allow(/Failed to load resource|net::ERR/);
  const round = startRound(sandbox);
  const { id } = await openSignedIn(path(round));
  const { orders } = venueAccountOf(sandbox, id);
  const hideOrders = () =>
    sandbox.faults.add({ kind: 'error', path: /\/orders\/0x/, status: 404, times: Number.POSITIVE_INFINITY });

  await part(page, 'up').click();
  sandbox.faults.add({ kind: 'lose-answer', ...SUBMIT });
  const showOrder = hideOrders();
  await placeBet(page);
  await expect(part(page, 'pendingOrder')).toContainText('$10.00 requested · UP');
  await takePictures(page, 'round-pending');
  await page.reload();
  await expect(part(page, 'pendingOrder')).toContainText('$10.00 requested · UP');
  await expect(part(page, 'placeBet')).toHaveCount(0);
  showOrder();
  await expect(part(page, 'receipt')).toContainText('Before fees', { timeout: 20_000 });
  expect(orders).toHaveLength(1);
  await part(page, 'receipt.done').click();
  const [held] = heldBy(sandbox, id);
  await expect(part(page, 'existingPosition')).toContainText(`${held?.shares.toFixed(2)} shares`);

  sandbox.faults.add({ kind: 'lose-answer', ...SUBMIT });
  const showSale = hideOrders();
  await part(page, 'sell').click();
  await slide(page, part(page, 'confirmSale'));
  await expect(part(page, 'pendingOrder')).toContainText('shares to sell');
  await page.reload();
  await expect(part(page, 'pendingOrder')).toContainText('shares to sell');
  await expect(page.getByText(/failed/i)).toHaveCount(0);

  // Somebody else on the same device sees none of it.
  await openApp(page, '/account');
  await signOut(page);
  await enterByCode(page, sandbox, 'ben@example.com');
  await openApp(page, path(round));
  await expect(part(page, 'up')).toBeEnabled();
  await expect(part(page, 'pendingOrder')).toHaveCount(0);
  expect(orders).toHaveLength(2);
  showSale();
});
