import type { Page } from '@playwright/test';
import { givePosition } from '../sandbox/testing/givePosition.ts';
import { readyPerson } from '../sandbox/testing/readyPerson.ts';
import { quoteOf, settleMarket } from '../sandbox/world/markets/world.ts';
import { credit, predictionCash } from '../sandbox/world/money/holdings.ts';
import { enterByCode, expect, NEXT_READ, openApp, pressUntil, signOut, takePictures, test } from './app.ts';
import { linkAccounts } from './linkedAccounts.ts';
import { lookAround, scroll } from './marketsTab.ts';

const TABS = ['Up/Down', 'Sports', 'Social', 'Portfolio', 'Markets'];
const tab = (page: Page, name: string) => page.getByTestId('tabBar').getByRole('tab', { name });
const dock = (page: Page, part: string) => page.getByTestId(`global.dock.${part}`);
const dollars = (amount: number) => amount.toLocaleString('en-US', { style: 'currency', currency: 'USD' });

/** The sandbox's last answer to the page at this path. Its prices move, so asking again would give another. */
function followAnswers<Answer>(page: Page, path: string): () => Answer | undefined {
  let last: Answer | undefined;
  page.on('response', async (answer) => {
    if (answer.request().method() !== 'GET' || !new URL(answer.url()).pathname.endsWith(path)) return;
    last = await answer.json().catch(() => last);
  });
  return () => last;
}

test('a guest has no dock', async ({ page }) => {
  await lookAround(page);
  for (const name of TABS) {
    await tab(page, name).click();
    await expect(tab(page, name)).toHaveAttribute('aria-selected', 'true');
    if (name === 'Portfolio') await expect(page.getByTestId('home.guest.screen')).toBeVisible();
    await expect(page.getByTestId('global.dock')).toHaveCount(0);
  }
});

test('every tab shows the cash and the open positions, and hides none of its list', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  const { id } = readyPerson(sandbox, 'ada@example.com');
  credit(sandbox, id, predictionCash(), 12_340_000n);
  const open = [10, 20, 30, 40, 50, 60, 70].map((shares) =>
    givePosition(sandbox, id, { shares, price: 0.2 }),
  );
  settleMarket(sandbox, givePosition(sandbox, id).market, 0);
  const cash = followAnswers<{ availableTotalUsd: string }>(page, '/predictions/cash');
  /** Wherever they are shown, positions count at what they would bring. */
  const profit = () =>
    open.reduce(
      (sum, { market, shares, price }) => sum + shares * (Number(quoteOf(sandbox, market).bid) - price),
      0,
    );
  const shownProfit = async () => Number((await dock(page, 'middle.pnl').innerText()).replace('$', ''));

  await openSignedIn('/prediction');
  await expect.poll(cash).toBeDefined();
  for (const name of TABS) {
    await tab(page, name).click();
    await expect(tab(page, name)).toHaveAttribute('aria-selected', 'true');
    await expect(dock(page, 'balance')).toHaveText(dollars(Number(cash()?.availableTotalUsd)));
    await expect(dock(page, 'middle.count')).toHaveText('7 positions');
    const distance = async () => Math.abs((await shownProfit()) - profit());
    await expect.poll(distance, NEXT_READ).toBeLessThan(0.0051);
  }
  await takePictures(page, 'dock');

  await tab(page, 'Portfolio').click();
  const rows = page.getByTestId('scoreboard.row').filter({ visible: true });
  await page.getByTestId('portfolio.list').hover();
  await expect(async () => {
    await scroll(page, 2000);
    await expect(rows.last()).toContainText('Won', { timeout: 1000 });
    const ends = await rows.evaluateAll((all) => all.map((row) => row.getBoundingClientRect().bottom));
    expect(Math.max(...ends)).toBeLessThan((await page.getByTestId('global.dock').boundingBox())?.y ?? 0);
  }).toPass();
  await takePictures(page, 'portfolio-end');

  await dock(page, 'middle').click();
  await expect(page).toHaveURL('/prediction/positions');
  const positions = page.getByTestId('prediction.positions');
  await expect(positions).toContainText('Live · 7');
  await takePictures(page, 'positions');
  await positions.getByTestId('header.back').click();
  await expect(page).toHaveURL('/home');

  await scroll(page, -10_000);
  const toAccount = page.getByTestId('app-swipe-menu.account');
  await pressUntil(page.getByTestId('portfolio.header.avatar'), toAccount);
  await pressUntil(toAccount, page.getByTestId('account'));
  await expect(page.getByTestId('global.dock')).toHaveCount(0);
});

test('a linked account brings its own name, cash and positions', async ({ page, sandbox, openSignedIn }) => {
  const [, second] = await linkAccounts(page, sandbox, await openSignedIn('/prediction'));
  givePosition(sandbox, second.holder);
  const choose = async (accountId: string) => {
    await dock(page, 'account').click();
    await page.getByTestId(`prediction.account-picker.${accountId}`).filter({ visible: true }).last().click();
    await expect(page.getByTestId('app.screens')).not.toHaveAttribute('inert');
  };
  await expect(dock(page, 'balance')).toContainText('$');
  const managedCash = await dock(page, 'balance').innerText();

  await choose(second.accountId);
  await expect(dock(page, 'account')).toHaveText('Polymarket 2');
  await expect(dock(page, 'balance')).toHaveText('$45.00');
  await expect(dock(page, 'middle.count')).toHaveText('1 position');
  await takePictures(page, 'dock-linked');

  await choose('mpc');
  await expect(dock(page, 'account')).toHaveText('Nuvra');
  await expect(dock(page, 'balance')).toHaveText(managedCash);
  await expect(dock(page, 'middle')).toHaveCount(0);
});

test('the next person sees nothing of the first one’s', async ({
  page,
  sandbox,
  openSignedIn,
  quietConsole,
}) => {
  quietConsole.allow(/Failed to load resource/);
  const { id } = readyPerson(sandbox, 'ada@example.com');
  readyPerson(sandbox, 'ben@example.com');
  credit(sandbox, id, predictionCash(), 7_770_000n);
  givePosition(sandbox, id);
  await openSignedIn('/home');
  await expect(dock(page, 'balance')).toHaveText(/\.77$/);
  await expect(dock(page, 'middle.count')).toHaveText('1 position');

  // Without a reload, and with no answers that could cover up what was left behind.
  await page.getByTestId('portfolio.header.avatar').click();
  await page.getByTestId('app-swipe-menu.account').click();
  await signOut(page);
  const path = /\/predictions\/(cash|positions)$/;
  sandbox.faults.add({ kind: 'error', path, status: 503, times: Number.POSITIVE_INFINITY });
  await enterByCode(page, sandbox, 'ben@example.com');
  await page.getByRole('tab', { name: 'Portfolio' }).click();
  await expect(dock(page, 'balance')).toHaveText('—');
  await expect(dock(page, 'middle')).toHaveCount(0);

  sandbox.faults.clear();
  await openApp(page, '/home');
  await expect(dock(page, 'balance')).toHaveText(/\.00$/);
  await expect(page.getByTestId('portfolio.empty')).toBeVisible();
  await takePictures(page, 'portfolio-empty');
});

test('on a small phone no figure in a dock is cut short', async ({ page, openSignedIn }) => {
  await page.setViewportSize({ width: 360, height: 1100 });
  await openSignedIn('/gallery');
  const section = page.getByTestId('gallery.docks');
  await expect(section.getByRole('button', { name: 'Combo · 3 picks, Review' })).toBeAttached();
  await section.evaluate((element) => element.scrollIntoView());
  await takePictures(page, 'dock-gallery');
  const figures = section.getByTestId(/^global\.dock\.(middle|balance)$/).getByText(/\d/);
  expect(await figures.count()).toBeGreaterThan(10);
  const cut = await figures.evaluateAll((texts) =>
    texts.filter((text) => text.scrollWidth > text.clientWidth).map((text) => text.textContent),
  );
  expect(cut).toEqual([]);
});
