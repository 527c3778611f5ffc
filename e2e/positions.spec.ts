import type { Locator, Page } from '@playwright/test';
import type { Sandbox } from '../sandbox/sandbox.ts';
import { readyPerson } from '../sandbox/testing/readyPerson.ts';
import type { WorldMarket } from '../sandbox/world/markets/catalogue/worldModel.ts';
import { needMarket } from '../sandbox/world/markets/marketViews.ts';
import { bookOf } from '../sandbox/world/markets/quotes.ts';
import { allEvents, settleMarket } from '../sandbox/world/markets/world.ts';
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

/** News: the market's first outcome has this chance from now on. Its price then stands still. */
function setChance(market: WorldMarket, chance: number) {
  market.event.nerves = 0;
  market.event.odds = { kind: 'single', chance };
}

test('walk', async ({ page, sandbox, openSignedIn }) => {
  test.setTimeout(500_000);
  const { id } = readyPerson(sandbox, EMAIL);
  const turnout = needMarket(sandbox, TURNOUT);
  const [bill] = allEvents(sandbox).find(({ title }) => title.startsWith('Will the Senate pass'))?.markets ?? [];
  if (!bill) throw new Error('The standing event is gone');
  steerMoney(sandbox, { stageMs: 0 });
  setChance(turnout, 0.6);
  setChance(bill, 0.4);
  await page.setViewportSize({ width: 360, height: 780 });
  await openSignedIn(`/prediction/${turnout.event.slug}`);
  await pressUntil(page.getByTestId('prediction.buy'), entry(page, 'submit'));
  await page.keyboard.type('12');
  await confirm(page);
  await expect(page.getByTestId('prediction.position')).toBeVisible(NEXT_READ);
  await takePictures(page, 'market-yes');
  await openApp(page, `/prediction/${bill.event.slug}`);
  await pressUntil(page.getByTestId('prediction.sell'), entry(page, 'submit'));
  await page.keyboard.type('10');
  await confirm(page);
  await expect(page.getByTestId('prediction.position')).toBeVisible(NEXT_READ);
  console.log(positionsOf(sandbox, id).map(({ shares, cost }) => [shares, cost]));

  await openApp(page, '/home');
  await expect(rowOf(page, turnout)).toBeVisible(NEXT_READ);
  await expect(rowOf(page, bill)).toBeVisible();
  await rowOf(page, bill).scrollIntoViewIfNeeded();
  await takePictures(page, 'rows');
  console.log(await rowOf(page, turnout).innerText(), await rowOf(page, bill).innerText());
  console.log(bookOf(turnout, 0, sandbox.now()).bids[0], bookOf(bill, 1, sandbox.now()).bids[0]);
  setChance(turnout, 0.75);
  setChance(bill, 0.25);
  await page.waitForTimeout(4000);
  console.log(await rowOf(page, turnout).innerText(), await rowOf(page, bill).innerText());
  console.log(bookOf(turnout, 0, sandbox.now()).bids[0], bookOf(bill, 1, sandbox.now()).bids[0]);
  await rowOf(page, bill).getByTestId('scoreboard.row.open').click();
  await expect(shown(page, 'position-sheet')).toBeVisible();
  await page.waitForTimeout(1500);
  await takePictures(page, 'sheet-open');
  await shown(page, 'prediction.position.sell').click();
  await expect(entry(page, 'submit')).toBeVisible();
  await page.keyboard.type('5');
  await takePictures(page, 'sell');
  await confirm(page);
  await page.waitForTimeout(3000);
  await takePictures(page, 'after-sell');
  console.log(venueCashOf(sandbox, id).total, positionsOf(sandbox, id).map(({ shares, cost }) => [shares, cost]));
  settleMarket(sandbox, turnout, 1);
  settleMarket(sandbox, bill, 1);
  await page.waitForTimeout(8000);
  await takePictures(page, 'settled');
});
