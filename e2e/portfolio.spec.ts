import type { Page } from '@playwright/test';
import type { Sandbox } from '../sandbox/sandbox.ts';
import { givePosition } from '../sandbox/testing/givePosition.ts';
import { readyPerson } from '../sandbox/testing/readyPerson.ts';
import { mint } from '../sandbox/world/chains/ledger.ts';
import { CHAIN_TOKENS } from '../sandbox/world/chains/tokens.ts';
import { needMarket } from '../sandbox/world/markets/marketViews.ts';
import { settleMarket } from '../sandbox/world/markets/world.ts';
import { payInto } from '../sandbox/world/money/depositIntents.ts';
import { steerHabits } from '../sandbox/world/money/habits.ts';
import { steerMoney } from '../sandbox/world/money/steering.ts';
import { giveCombo } from '../sandbox/world/venue/heldCombos.ts';
import { givePastCalls } from '../sandbox/world/venue/pastCalls.ts';
import { enterOrder, positionsOf, venueAccountOf } from '../sandbox/world/venue/venueAccount.ts';
import { expect, NEXT_READ, openApp, pressUntil, shown, signInByCode, takePictures, test } from './app.ts';
import { expectFiguresToAddUp, figuresOf, readDollars } from './holdings.ts';
import { lookAround, prompt, scroll, top } from './marketsTab.ts';
import { chooseField, confirmOrder, entry, order } from './orders.ts';

const EMAIL = 'ada@example.com';
const TURNOUT = 'will-turnout-in-the-norlund-election-exceed-70';

const part = (page: Page, id: string) => shown(page, `portfolio.${id}`);
/** While the tabs are pinned they stand over those in the list. */
const openTab = (page: Page, tab: string) => part(page, `tab.${tab}`).last().click();

test('a guest looks and signs in, adds cash, calls, takes an order back, wins and collects', async ({
  page,
  sandbox,
}) => {
  test.setTimeout(300_000);
  const { id } = readyPerson(sandbox, EMAIL);
  const market = needMarket(sandbox, TURNOUT);
  steerMoney(sandbox, { stageMs: 0 });
  steerHabits(sandbox, []);
  await page.setViewportSize({ width: 360, height: 780 });
  await lookAround(page);
  await page.getByTestId('tabBar').getByRole('tab', { name: 'Portfolio' }).click();
  await expect(part(page, 'empty')).toContainText('Preview');
  await expect(part(page, 'getting-started')).toHaveCount(0);
  await takePictures(page, 'guest');
  await part(page, 'empty.primary').click();
  await signInByCode(prompt(page), sandbox, EMAIL);
  await expect(page.getByTestId('authPrompt')).toHaveCount(0);

  await expect(part(page, 'getting-started')).toBeVisible(NEXT_READ);
  const atFirst = await expectFiguresToAddUp(page);
  await takePictures(page, 'new');

  await part(page, 'cash.deposit').click();
  const route = shown(page, 'funding.address.route');
  await pressUntil(shown(page, 'predict-funding.entry.deposit-crypto'), route);
  await expect(route).toContainText('Send USDC');
  payInto(sandbox, (await shown(page, 'funding.address.address').innerText()).replace(/\s/g, ''), '25');
  await expect(shown(page, 'funding.transfer')).toHaveCount(0, NEXT_READ);
  await shown(page, 'predict-funding.entry.close').click();
  await expect.poll(() => expectFiguresToAddUp(page), NEXT_READ).toBe(atFirst + 25);

  await openApp(page, `/prediction/${TURNOUT}`);
  await order(page, page.getByTestId('prediction.buy'), '10');
  await expect(page.getByTestId('prediction.position')).toBeVisible(NEXT_READ);
  await pressUntil(page.getByTestId('prediction.sell'), entry(page, 'submit'));
  await pressUntil(entry(page, 'order-type'), entry(page, 'field.limit'));
  await chooseField(page, 'limit');
  await page.keyboard.type('10');
  await chooseField(page, 'shares');
  await page.keyboard.type('60');
  await confirmOrder(page);

  await openApp(page, '/home');
  await expect(part(page, 'list')).toContainText('Live · 2');
  // What an order holds back stays in the total. Prices move, by less than half a dollar here.
  const expectInOrders = (dollars: number) =>
    expect
      .poll(async () => {
        const inPlay = readDollars(await part(page, 'cash.in-play').innerText());
        return inPlay - figuresOf(sandbox, id, market).value;
      }, NEXT_READ)
      .toBeCloseTo(dollars, 0);
  // A page that has just been opened shows the cash of before.
  await expectInOrders(6);
  const free = await expectFiguresToAddUp(page);
  await shown(page, 'scoreboard.order-row').scrollIntoViewIfNeeded();
  await takePictures(page, 'order');
  await shown(page, 'scoreboard.order-row.cancel').click();
  await expect(shown(page, 'scoreboard.order-row')).toHaveCount(0);
  const orders = venueAccountOf(sandbox, id).orders.map(({ status }) => status);
  expect(orders.sort()).toEqual(['CANCELLED', 'MATCHED']);
  const before = free + 6;
  await expect.poll(() => expectFiguresToAddUp(page)).toBeCloseTo(before, 2);
  await expectInOrders(0);

  const [{ shares } = { shares: 0 }] = positionsOf(sandbox, id);
  settleMarket(sandbox, market, 0);
  const collect = part(page, 'needs-you.collect.action');
  await expect(collect).toBeVisible(NEXT_READ);
  await collect.scrollIntoViewIfNeeded();
  await takePictures(page, 'won');
  await collect.click();
  await shown(page, 'prediction.win-sheet.collect').last().click();
  await expect(part(page, 'needs-you')).toHaveCount(0, NEXT_READ);
  await expect(part(page, 'value-hero.delta')).toContainText('+$', NEXT_READ);
  await expect
    .poll(async () => Math.abs((await expectFiguresToAddUp(page)) - before - shares), NEXT_READ)
    .toBeLessThan(0.011);

  await openTab(page, 'activity');
  const list = part(page, 'list');
  await expect(list).toContainText('25 USDC added to Cash');
  await expect(list).toContainText('1 closed call');
  await expect(list).toContainText(/Collected · Yes won/);
  await expect(list).toContainText(/Bought Yes/);
  await takePictures(page, 'activity');
  await openTab(page, 'positions');
  await expect(list).toContainText('No live calls right now');
  await takePictures(page, 'nothing-live');
});

/** What closed since a moment and before another, by the account's own fills. */
function resultsOf(sandbox: Sandbox, holder: string, from = 0, to = Number.POSITIVE_INFINITY) {
  const closed = positionsOf(sandbox, holder).filter(
    ({ shares, lastAt }) => shares <= 0 && lastAt >= from && lastAt < to,
  );
  return { count: closed.length, pnl: closed.reduce((sum, { realized }) => sum + realized, 0) };
}

test('the month and the record count all of 120 calls, and hidden balances stay hidden', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  const { id } = readyPerson(sandbox, EMAIL);
  givePastCalls(sandbox, id);
  for (const shares of [40, 300]) givePosition(sandbox, id, { shares });
  settleMarket(sandbox, givePosition(sandbox, id, { shares: 12 }).market, 0);
  giveCombo(sandbox, id);
  const tokenId = needMarket(sandbox, TURNOUT).tokenIds[0];
  enterOrder(sandbox, id, { side: 'BUY', tokenId, shares: 50, price: 0.05 });
  await page.setViewportSize({ width: 360, height: 780 });
  await openSignedIn('/home');
  await expect(part(page, 'list')).toContainText('Live · 4');
  await expectFiguresToAddUp(page);
  await takePictures(page, 'portfolio');
  await part(page, 'list').hover();
  await scroll(page, 900);
  await expect(part(page, 'summary').last()).toContainText('$');
  await takePictures(page, 'positions');

  await openTab(page, 'performance');
  await expect(part(page, 'performance')).toContainText('120 closed calls');
  const all = resultsOf(sandbox, id);
  expect(readDollars(await part(page, 'performance.pnl').innerText())).toBeCloseTo(all.pnl, 1);
  await takePictures(page, 'performance');

  await openTab(page, 'activity');
  const now = new Date(sandbox.now());
  const monthStart = (ago: number) => new Date(now.getFullYear(), now.getMonth() - ago).getTime();
  const month = part(page, 'activity.month');
  for (const ago of [0, 2]) {
    const name = new Date(monthStart(ago)).toLocaleDateString('en-US', { month: 'long' });
    const { count, pnl } = resultsOf(sandbox, id, monthStart(ago), monthStart(ago - 1));
    if (ago > 0) {
      // Older months come with older activity.
      await part(page, 'list').hover();
      await expect(async () => {
        await scroll(page, 3000);
        await page.waitForTimeout(300);
        await scroll(page, -100_000);
        await part(page, 'activity.month.picker').click();
        await page.getByRole('menuitem', { name }).click({ timeout: 1000 });
      }).toPass(NEXT_READ);
    }
    await expect(month).toContainText(name);
    await expect(month).toContainText(`${count} closed calls`);
    expect(readDollars(await part(page, 'activity.month.pnl').innerText())).toBeCloseTo(pnl, 1);
  }
  await takePictures(page, 'months');

  // A search that finds nothing leaves its field where it is.
  const search = part(page, 'activity.search');
  await part(page, 'list').hover();
  await scroll(page, (await top(search)) - 140);
  await search.click();
  const place = await top(search);
  await page.keyboard.type('nothing like it');
  await expect(part(page, 'activity.no-match')).toBeVisible();
  expect(await top(search)).toBeCloseTo(place, 0);
  await search.click();

  await scroll(page, -100_000);
  await part(page, 'header.balance-visibility').click();
  const expectNoDollars = async () => {
    for (const tab of ['performance', 'assets', 'activity', 'positions']) {
      await openTab(page, tab);
      await page.waitForTimeout(500);
      expect(await part(page, 'list').innerText()).not.toMatch(/\$\d/);
    }
  };
  await expectNoDollars();
  await takePictures(page, 'hidden');
  await page.reload();
  await expect(part(page, 'value-hero.total')).toHaveText('••••');
  await expectNoDollars();
});

test('a token that was sent to the wallet shows once as an arrival', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  const { evm } = await openSignedIn('/home');
  const send = (chain: 'base' | 'arbitrum', dollars: number) => {
    const usdc = CHAIN_TOKENS.find((token) => token.chain === chain && token.symbol === 'USDC');
    mint(sandbox, chain, evm, usdc?.asset ?? '', BigInt(dollars * 1e6));
  };
  const arrivals = part(page, 'needs-you.deposit-arrived');
  // A visit counts once the whole wallet has been read.
  await page.waitForFunction(() => Object.keys(localStorage).some((key) => key.includes('lastSeenAssets')));
  await expect(arrivals).toHaveCount(0);

  send('base', 15);
  await openApp(page, '/home');
  await expect(arrivals).toContainText('15.00 USDC landed on Base', NEXT_READ);
  await takePictures(page, 'arrival');
  await openTab(page, 'assets');
  await expect(part(page, 'list')).toContainText('135.00 USDC · Base');
  await takePictures(page, 'assets');

  send('arbitrum', 20);
  await openApp(page, '/home');
  await expect(arrivals).toHaveText(/20.00 USDC landed on Arbitrum/, NEXT_READ);
  await pressUntil(part(page, 'needs-you.deposit-arrived.action'), shown(page, 'convert.amount'));
  await expect(shown(page, 'convert.amount')).toContainText('You get');
  await shown(page, 'transfer.header.close').click();
  await expect(shown(page, 'convert.amount')).toHaveCount(0);
  await part(page, 'needs-you.deposit-arrived.dismiss').click();
  await expect(part(page, 'needs-you')).toHaveCount(0);
});
