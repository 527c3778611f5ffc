import type { Locator, Page } from '@playwright/test';
import type { Sandbox } from '../sandbox/sandbox.ts';
import { readyPerson } from '../sandbox/testing/readyPerson.ts';
import type { WorldMarket } from '../sandbox/world/markets/catalogue/worldModel.ts';
import { needMarket } from '../sandbox/world/markets/marketViews.ts';
import { bookOf } from '../sandbox/world/markets/quotes.ts';
import { allEvents, resolutionOf, settleMarket } from '../sandbox/world/markets/world.ts';
import { steerMoney } from '../sandbox/world/money/steering.ts';
import { positionsOf, venueCashOf } from '../sandbox/world/venue/venueAccount.ts';
import { expect, openApp, takePictures, test } from './app.ts';
import { slide } from './slide.ts';

const EMAIL = 'ada@example.com';
const TURNOUT = 'will-turnout-in-the-norlund-election-exceed-70';
/** Some things are heard of only with the next read. */
const NEXT_READ = { timeout: 45_000 };

/** A sheet's content stands twice in the page: once to be measured. */
const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true }).last();
const entry = (page: Page, id: string) => page.getByTestId(`input-action.${id}`);
const rowOf = (page: Page, { question }: WorldMarket) =>
  page.getByTestId('scoreboard.row').filter({ visible: true, hasText: question });

const dollars = (amount: number) => `$${amount.toFixed(2)}`;
const signed = (amount: number, minus = '−') => `${amount < 0 ? minus : '+'}${dollars(Math.abs(amount))}`;

/** A press that follows another within half a second is taken for a double tap. */
async function pressUntil(control: Locator, opened: Locator) {
  await expect(async () => {
    if (!(await opened.isVisible())) await control.click({ timeout: 2000 });
    await expect(opened).toBeVisible({ timeout: 3000 });
  }).toPass({ timeout: 30_000 });
}

/** Slides until the order is on its way. One that the price has left behind is priced anew. */
async function confirm(page: Page) {
  const submit = entry(page, 'submit');
  await expect(async () => {
    if ((await submit.count()) > 0) {
      await expect(submit).toBeEnabled();
      await slide(page, submit);
    }
    await expect(submit).toHaveCount(0, { timeout: 10_000 });
  }).toPass(NEXT_READ);
}

/** News: from now on the first outcome has about this chance, and hardly moves. */
function setChance({ event }: WorldMarket, chance: number) {
  event.nerves = 0;
  event.odds = { kind: 'single', chance };
}

/** What the venue would pay for what is held in the market: the best bid, and after the verdict a dollar or nothing. */
function holdingIn(sandbox: Sandbox, holder: string, market: WorldMarket) {
  const held = positionsOf(sandbox, holder).find(({ place, shares }) => place.market === market && shares > 0);
  if (!held) throw new Error(`Nothing is held in "${market.question}"`);
  const { outcome } = held.place;
  const winner = resolutionOf(sandbox, market)?.winner;
  const bid = bookOf(market, outcome, sandbox.now()).bids[0]?.price ?? 0;
  const value = held.shares * (winner === undefined ? bid : Number(winner === outcome));
  return { value, pnl: value - held.cost };
}

test('walk', async ({ page, sandbox, openSignedIn }) => {
  test.setTimeout(500_000);
  const { id } = readyPerson(sandbox, EMAIL);
  const turnout = needMarket(sandbox, TURNOUT);
  const [bill] = allEvents(sandbox).find(({ title }) => title.startsWith('Will the Senate pass'))?.markets ?? [];
  if (!bill) throw new Error('The standing event is gone');
  const cash = () => venueCashOf(sandbox, id).total;
  steerMoney(sandbox, { stageMs: 0 });
  setChance(turnout, 0.6);
  setChance(bill, 0.4);
  await page.setViewportSize({ width: 360, height: 780 });
  await openSignedIn('/home');

  /** The row, the dock, the position's sheet and the market's page tell the same of it. */
  async function expectSameEverywhere(name?: string) {
    const markets = [turnout, bill];
    for (const market of markets) {
      const row = rowOf(page, market);
      await expect(async () => {
        const { value, pnl } = holdingIn(sandbox, id, market);
        const whole = markets.reduce((sum, one) => sum + holdingIn(sandbox, id, one).pnl, 0);
        await expect(row.getByTestId('scoreboard.row.value')).toHaveText(dollars(value), { timeout: 500 });
        await expect(row.getByTestId('scoreboard.row.result')).toHaveText(signed(pnl), { timeout: 500 });
        if (!resolutionOf(sandbox, market)) {
          await expect(page.getByTestId('global.dock.middle.pnl')).toHaveText(signed(whole, '-'), { timeout: 500 });
        }
      }).toPass(NEXT_READ);
      await row.getByTestId('scoreboard.row.open').click();
      await expect(async () => {
        const { value, pnl } = holdingIn(sandbox, id, market);
        await expect(shown(page, 'position-sheet.facts')).toContainText(`Value${dollars(value)}`, { timeout: 500 });
        await expect(shown(page, 'position-sheet.facts.pnl')).toHaveText(signed(pnl), { timeout: 500 });
      }).toPass(NEXT_READ);
      if (name) await takePictures(page, `${name}-${market === bill ? 'bill' : 'turnout'}`);
      await shown(page, 'position-sheet.market').click();
      await expect(async () => {
        const { value, pnl } = holdingIn(sandbox, id, market);
        await expect(page.getByTestId('prediction.position.facts')).toContainText(`Value${dollars(value)}`, { timeout: 500 });
        await expect(page.getByTestId('prediction.position.facts.pnl')).toHaveText(signed(pnl), { timeout: 500 });
      }).toPass(NEXT_READ);
      if (name) {
        await page.getByTestId('prediction.position').scrollIntoViewIfNeeded();
        await takePictures(page, `${name}-${market === bill ? 'bill' : 'turnout'}-market`);
      }
      await page.getByTestId('prediction.header.back').click();
    }
  }

  for (const [market, side, amount] of [
    [turnout, 'buy', '12'],
    [bill, 'sell', '10'],
  ] as const) {
    await openApp(page, `/prediction/${market.event.slug}`);
    await pressUntil(page.getByTestId(`prediction.${side}`), entry(page, 'submit'));
    await page.keyboard.type(amount);
    await confirm(page);
    await expect(page.getByTestId('prediction.position')).toBeVisible(NEXT_READ);
  }

  await openApp(page, '/home');
  await expectSameEverywhere();
  setChance(turnout, 0.75);
  setChance(bill, 0.25);
  await expectSameEverywhere('open');

  await rowOf(page, bill).getByTestId('scoreboard.row.open').click();
  await shown(page, 'prediction.position.sell').click();
  await expect(entry(page, 'submit')).toBeVisible();
  await page.keyboard.type('5');
  await confirm(page);
  await expect(rowOf(page, bill)).toContainText('pays $20.00');
  await expectSameEverywhere();

  await rowOf(page, bill).getByTestId('scoreboard.row.open').click();
  await shown(page, 'prediction.position.menu').click();
  await page.getByRole('menuitem', { name: 'View activity' }).click();
  const sale = page.getByTestId('portfolio.activity.entry').filter({ hasText: 'Sold No · 5 sh' });
  await expect(sale).toBeVisible(NEXT_READ);
  await takePictures(page, 'activity');
  await sale.click();
  await expect(shown(page, 'history.details')).toContainText('Sold');
  await page.waitForTimeout(1000);
  await takePictures(page, 'history');
  await shown(page, 'history.details.header.close').click();
  await page.getByTestId('portfolio.tab.positions').last().click();

  settleMarket(sandbox, turnout, 1);
  settleMarket(sandbox, bill, 1);
  await expect(rowOf(page, bill).getByTestId('scoreboard.row.collect')).toBeVisible(NEXT_READ);
  await rowOf(page, turnout).scrollIntoViewIfNeeded();
  await takePictures(page, 'rows-settled');
  await expectSameEverywhere('settled');

  const before = cash();
  const executed: string[] = [];
  page.on('request', (request) => {
    if (request.method() === 'POST' && /redeem.*execute/.test(request.url())) executed.push(request.url());
  });
  await rowOf(page, bill).getByTestId('scoreboard.row.collect').click();
  await expect(shown(page, 'prediction.win-sheet.collect')).toHaveText('Collect $20.00');
  await page.waitForTimeout(1000);
  await takePictures(page, 'win');
  await shown(page, 'prediction.win-sheet.collect').dblclick();
  await expect(page.getByText('Winnings collected')).toBeVisible(NEXT_READ);
  await takePictures(page, 'collected');
  await expect(rowOf(page, bill)).toHaveCount(0);
  console.log(cash() - before, executed.length);

  await rowOf(page, turnout).getByTestId('scoreboard.row.open').click();
  await shown(page, 'prediction.position.redeem').click();
  await expect(shown(page, 'position-sheet.removed')).toBeVisible(NEXT_READ);
  await takePictures(page, 'cleared');
  await shown(page, 'position-sheet.close').click();
  await expect(rowOf(page, turnout)).toHaveCount(0);
  console.log(cash() - before, executed.length);
});
