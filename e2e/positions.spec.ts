import type { Locator, Page } from '@playwright/test';
import type { Sandbox } from '../sandbox/sandbox.ts';
import { givePosition, givePositions } from '../sandbox/testing/givePosition.ts';
import { readyPerson } from '../sandbox/testing/readyPerson.ts';
import { accountOfPerson } from '../sandbox/world/hyperliquid/accounts.ts';
import { giveOutcomeTrades } from '../sandbox/world/hyperliquid/outcomeTrades.ts';
import type { WorldMarket } from '../sandbox/world/markets/catalogue/worldModel.ts';
import { needMarket } from '../sandbox/world/markets/marketViews.ts';
import { tellNews } from '../sandbox/world/markets/quotes.ts';
import { allEvents, resolutionOf, settleMarket } from '../sandbox/world/markets/world.ts';
import { steerHabits } from '../sandbox/world/money/habits.ts';
import { steerMoney } from '../sandbox/world/money/steering.ts';
import { giveCombo } from '../sandbox/world/venue/heldCombos.ts';
import { steerLists } from '../sandbox/world/venue/listings.ts';
import { positionsOf, venueCashOf } from '../sandbox/world/venue/venueAccount.ts';
import { expect, NEXT_READ, newest, openApp, pressUntil, takePictures, test } from './app.ts';
import { dollars, figuresOf, signed } from './holdings.ts';
import { linkAccounts } from './linkedAccounts.ts';
import { scroll } from './marketsTab.ts';
import { order } from './orders.ts';

const EMAIL = 'ada@example.com';
const TURNOUT = 'will-turnout-in-the-norlund-election-exceed-70';
const POSITIONS = '/api/v1/predictions/positions';
const rowOf = (page: Page, question: string) =>
  page.getByTestId('scoreboard.row').filter({ visible: true, hasText: question });
const openRow = (page: Page, question: string) =>
  pressUntil(rowOf(page, question).getByTestId('scoreboard.row.open'), newest(page, 'position-sheet'));

function askedBy(sandbox: Sandbox, title: string): WorldMarket {
  const market = allEvents(sandbox).find((event) => event.title.startsWith(title))?.markets[0];
  if (!market) throw new Error(`Nobody asks "${title}…"`);
  return market;
}

/** The row, the dock, the position's sheet and the market's page tell the same of every call. */
async function expectSameEverywhere(page: Page, sandbox: Sandbox, holder: string, markets: WorldMarket[]) {
  const read = (market: WorldMarket) => figuresOf(sandbox, holder, market);
  const expectFigures = (market: WorldMarket, value: Locator, pnl: Locator) =>
    expect(async () => {
      const now = read(market);
      expect(await value.innerText()).toContain(dollars(now.value));
      expect(await pnl.innerText()).toBe(signed(now.pnl));
    }).toPass(NEXT_READ);

  const docked = page.getByTestId('global.dock.middle.pnl');
  if (markets.some((market) => resolutionOf(sandbox, market))) await expect(docked).toHaveCount(0, NEXT_READ);
  else {
    const whole = () => markets.reduce((sum, market) => sum + read(market).pnl, 0);
    await expect(async () => expect(await docked.innerText()).toBe(signed(whole(), '-'))).toPass(NEXT_READ);
  }
  for (const market of markets) {
    const row = rowOf(page, market.question);
    await expectFigures(
      market,
      row.getByTestId('scoreboard.row.value'),
      row.getByTestId('scoreboard.row.result'),
    );
    await openRow(page, market.question);
    const facts = 'position-sheet.facts';
    await expectFigures(market, newest(page, facts), newest(page, `${facts}.pnl`));
    await newest(page, 'position-sheet.market').click();
    const card = page.getByTestId('prediction.position.facts');
    await expectFigures(market, card, page.getByTestId('prediction.position.facts.pnl'));
    await page.getByTestId('prediction.header.back').click();
  }
}

/** How many toasts with this title there were at once: a figure for every change. */
async function countToasts(page: Page, title: string): Promise<() => Promise<number[]>> {
  const counts = await page.evaluateHandle((text) => {
    const found = [0];
    const count = () =>
      [...document.querySelectorAll('div')].filter(
        (part) => !part.children.length && part.textContent === text,
      ).length;
    new MutationObserver(() => {
      const now = count();
      if (now !== found.at(-1)) found.push(now);
    }).observe(document.body, { childList: true, subtree: true });
    return found;
  }, title);
  return () => counts.jsonValue();
}

test('two calls are bought, followed and sold in part; the win is collected once and the loss cleared', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  test.setTimeout(400_000);
  const { id } = readyPerson(sandbox, EMAIL);
  const turnout = needMarket(sandbox, TURNOUT);
  const bill = askedBy(sandbox, 'Will the Senate pass the transport bill');
  const expectSame = () => expectSameEverywhere(page, sandbox, id, [turnout, bill]);
  steerMoney(sandbox, { stageMs: 0 });
  steerHabits(sandbox, []);
  // The venue's lists are minutes behind.
  steerLists(sandbox, { lagMs: 150_000 });
  tellNews(turnout.event, 0.6, sandbox.now());
  tellNews(bill.event, 0.4, sandbox.now());
  await page.setViewportSize({ width: 360, height: 780 });
  await openSignedIn(`/prediction/${turnout.event.slug}`);

  await order(page, page.getByTestId('prediction.buy'), '12');
  await expect(page.getByTestId('prediction.position')).toBeVisible(NEXT_READ);
  await openApp(page, `/prediction/${bill.event.slug}`);
  await order(page, page.getByTestId('prediction.sell'), '10');
  await expect(page.getByTestId('prediction.position')).toBeVisible(NEXT_READ);
  await openApp(page, '/home');
  await expectSame();
  tellNews(turnout.event, 0.75, sandbox.now());
  tellNews(bill.event, 0.25, sandbox.now());
  await expectSame();
  await takePictures(page, 'rows');

  await openRow(page, bill.question);
  await takePictures(page, 'open');
  await order(page, newest(page, 'prediction.position.sell'), '5');
  const [, { shares } = { shares: 0 }] = positionsOf(sandbox, id);
  await expect(rowOf(page, bill.question)).toContainText(`pays ${dollars(shares)}`, NEXT_READ);
  await expectSame();
  await openRow(page, bill.question);
  await newest(page, 'prediction.position.menu').click();
  await page.getByRole('menuitem', { name: 'View activity' }).click();
  await pressUntil(
    page.getByTestId('portfolio.activity.entry').filter({ hasText: 'Sold No · 5 sh' }),
    newest(page, 'history.details'),
  );
  await expect(newest(page, 'history.details')).toContainText('Before fees');
  await takePictures(page, 'history');
  await newest(page, 'history.details.header.close').click();
  await newest(page, 'portfolio.tab.positions').click();

  steerLists(sandbox, { lagMs: 0 });
  settleMarket(sandbox, turnout, 1);
  settleMarket(sandbox, bill, 1);
  const collect = rowOf(page, bill.question).getByTestId('scoreboard.row.collect');
  await expect(collect).toHaveText(`Collect ${dollars(shares)}`, NEXT_READ);
  await expectSame();
  await takePictures(page, 'rows-settled');
  await openRow(page, bill.question);
  await expect(newest(page, 'position-sheet.headline')).toHaveText(`Won ${dollars(shares)}`);
  await takePictures(page, 'won');
  await newest(page, 'position-sheet.close').click();

  const cash = () => venueCashOf(sandbox, id).total;
  const shownCash = async () => Number((await page.getByTestId('global.dock.balance').innerText()).slice(1));
  const [before, shownBefore] = [cash(), await shownCash()];
  const executed: string[] = [];
  page.on('request', (request) => {
    if (request.method() === 'POST' && /redeem.*execute/.test(request.url())) executed.push(request.url());
  });
  const toasts = await countToasts(page, 'Winnings collected');
  await pressUntil(collect, newest(page, 'prediction.win-sheet.collect'));
  await takePictures(page, 'win');
  await newest(page, 'prediction.win-sheet.collect').dblclick();
  await expect(rowOf(page, bill.question)).toHaveCount(0, NEXT_READ);
  expect(cash() - before).toBe(BigInt(Math.round(shares * 1e6)));
  // What is shown is cut to whole cents.
  await expect.poll(async () => (await shownCash()) - shownBefore, NEXT_READ).toBeCloseTo(shares, 1);

  await openRow(page, turnout.question);
  await expect(newest(page, 'position-sheet.headline')).toHaveText(/^Lost/);
  await takePictures(page, 'lost');
  await newest(page, 'prediction.position.redeem').dblclick();
  await expect(newest(page, 'position-sheet.removed')).toBeVisible(NEXT_READ);
  await takePictures(page, 'cleared');
  await newest(page, 'position-sheet.close').click();
  await expect(rowOf(page, turnout.question)).toHaveCount(0);
  expect(cash() - before).toBe(BigInt(Math.round(shares * 1e6)));
  expect(executed).toHaveLength(2);
  await expect.poll(toasts, NEXT_READ).toEqual([0, 1, 0]);
});

test('combos and Hyperliquid outcomes tell how they stand, and what is not known is a dash', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  const { id } = readyPerson(sandbox, EMAIL);
  giveCombo(sandbox, id, { picks: 5, shares: 40 });
  giveOutcomeTrades(sandbox, accountOfPerson(sandbox, id).address);
  const { conditionId, question, tokenIds } = needMarket(sandbox, TURNOUT);
  const record = { tokenId: tokenIds[0], conditionId, marketTitle: question, outcome: 'Yes' };
  sandbox.faults.add({ kind: 'error', path: POSITIONS, status: 200, body: [record], times: Infinity });
  await page.setViewportSize({ width: 360, height: 780 });
  await openSignedIn('/home');

  const unknown = rowOf(page, question);
  await expect(unknown.getByTestId('scoreboard.row.value')).toHaveText('—', NEXT_READ);
  await expect(unknown.getByTestId('scoreboard.row.result')).toHaveCount(0);
  await unknown.scrollIntoViewIfNeeded();
  await takePictures(page, 'kinds');
  for (const [name, title, fact] of [
    ['unknown', question, /Value—P&L—/],
    ['hyperliquid', 'A spot HYPE fund', 'Sell 5 Yes at 99¢'],
    ['combo', 'Which party wins the most seats', '0 won · 5 open · 0 lost'],
  ] as const) {
    await openRow(page, title);
    await expect(newest(page, 'position-sheet')).toContainText(fact);
    await takePictures(page, name);
    await newest(page, 'position-sheet.close').click();
    await expect(page.getByTestId('app.screens')).not.toHaveAttribute('inert');
  }
});

test('a portfolio of 250 positions lists them all, and shows the account that is chosen', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  const { id } = readyPerson(sandbox, EMAIL);
  givePositions(sandbox, id, 250);
  await page.setViewportSize({ width: 360, height: 780 });
  const [linked] = await linkAccounts(page, sandbox, await openSignedIn('/home'));
  const { market } = givePosition(sandbox, linked.holder, { shares: 50 });
  const choose = async (account: string) => {
    await pressUntil(
      page.getByTestId('portfolio.account-filter'),
      newest(page, 'portfolio.account-filter.manage'),
    );
    if (account === linked.accountId) await takePictures(page, 'filter');
    await newest(page, `portfolio.account-filter.option.${account}`).click();
    await expect(page.getByTestId('app.screens')).not.toHaveAttribute('inert');
  };

  await choose('mpc');
  const counts = new Map<string, number>();
  await page.getByTestId('portfolio.list').hover();
  await expect(async () => {
    const titles = page.getByText(/^(Live|Resolving soon|Settled) · \d+$/);
    for (const title of await titles.allInnerTexts()) {
      const [name = '', count] = title.split(' · ');
      counts.set(name, Number(count));
    }
    await scroll(page, 1500);
    expect([...counts.values()].reduce((sum, count) => sum + count, 0)).toBe(250);
  }).toPass({ intervals: [100], timeout: 90_000 });

  await scroll(page, -100_000);
  await choose(linked.accountId);
  await expect(page.getByTestId('scoreboard.row')).toHaveCount(1, NEXT_READ);
  await openRow(page, market.question);
  await expect(newest(page, 'position-sheet.account')).toContainText('Held in Polymarket account 1');
  await takePictures(page, 'linked');
});
