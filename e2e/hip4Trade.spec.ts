import type { Page } from '@playwright/test';
import { readyPerson } from '../sandbox/testing/readyPerson.ts';
import { accountOfPerson } from '../sandbox/world/hyperliquid/accounts.ts';
import { arrangeAccount, expireAgents, viewAccount } from '../sandbox/world/hyperliquid/arrange.ts';
import { haltOutcome } from '../sandbox/world/hyperliquid/halts.ts';
import { seenActions } from '../sandbox/world/hyperliquid/traffic.ts';
import { needMarket } from '../sandbox/world/markets/marketViews.ts';
import { cashOf } from '../sandbox/world/money/pockets.ts';
import { steerMoney } from '../sandbox/world/money/steering.ts';
import { expect, openApp, openAsAnother, pressUntil, takePictures, test } from './app.ts';
import { outcomes, scroll, shownFeed } from './marketsTab.ts';
import { confirmOrder } from './orders.ts';
import { slide } from './slide.ts';

const part = (page: Page, id: string) => page.getByTestId(`input-action.${id}`);
const sheet = (page: Page) => page.getByTestId('hip4.trade');
const shown = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true }).first();

/** Scrolls the feed to a Yes/No market of the venue, and gives its outcome's number. */
async function findCard(page: Page): Promise<number> {
  const cards = shownFeed(page)
    .getByTestId(/^prediction\.marketCard\.outcome-\d+$/)
    .filter({ visible: true });
  await outcomes(page).first().hover();
  await expect(async () => {
    if ((await cards.count()) === 0) await scroll(page, 700);
    await expect(cards.first()).toBeVisible({ timeout: 300 });
  }).toPass({ intervals: [50], timeout: 60_000 });
  return Number((await cards.first().getAttribute('data-testid'))?.split('-').at(-1));
}

test('"No" on a card is bought, sold in part for less than a dollar, and a resting order is taken back', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  steerMoney(sandbox, { stageMs: 100, preparationMs: 600_000 });
  const { id, evm } = await openSignedIn('/prediction');
  const cash = () => {
    const { polymarket, hyperliquid } = cashOf(sandbox, id);
    return Number(polymarket.total + hyperliquid.total) / 1e6;
  };
  const shares = (side: 0 | 1) => Number(viewAccount(sandbox, evm).tokens[`+${outcome}${side}`] ?? 0);

  const outcome = await findCard(page);
  const card = page.getByTestId(`prediction.marketCard.outcome-${outcome}`);
  await pressUntil(outcomes(card).filter({ hasText: 'No' }).first(), sheet(page));
  await expect(part(page, 'side.NO')).toHaveAttribute('aria-checked', 'true');
  await page.keyboard.type('10');
  await expect(part(page, 'row.total')).toContainText('$');
  await takePictures(page, 'hip4-buy');
  await part(page, 'row.total').click();
  await takePictures(page, 'hip4-buy-details');
  const before = cash();
  await confirmOrder(page);
  await expect.poll(() => shares(1)).toBeGreaterThan(5);
  // The review is an estimate: the price may move on the way, up to its limit.
  expect(before - cash()).toBeLessThanOrEqual(10);

  // In the same run of the app: what it has read before the purchase must not ask for another approval.
  const title = card.getByRole('link').filter({ visible: true }).first();
  await pressUntil(title, shown(page, 'hip4.position.toggle'));
  await shown(page, 'hip4.position.toggle').click();
  await expect(shown(page, 'hip4.position.NO')).toContainText(String(shares(1)));
  const held = shares(1);
  await pressUntil(shown(page, 'hip4.position.NO.sell'), sheet(page));
  await expect(part(page, 'amount')).toContainText(String(held));
  await page.keyboard.type('1');
  await expect(part(page, 'notice.below-minimum')).toBeVisible();
  await takePictures(page, 'hip4-sell');
  await confirmOrder(page);
  await expect.poll(() => shares(1)).toBe(held - 1);

  await pressUntil(shown(page, 'hip4.dock.buy.YES'), sheet(page));
  await part(page, 'order-type').click();
  await page.keyboard.type('.05');
  await part(page, 'amount.edit').click();
  await page.keyboard.type('2');
  await takePictures(page, 'hip4-limit');
  await confirmOrder(page);
  await expect
    .poll(() => viewAccount(sandbox, evm).openOrders)
    .toMatchObject([{ size: '40', price: '0.05' }]);

  await openApp(page, '/home');
  await expect(shown(page, 'scoreboard.row')).toContainText(`pays $${shares(1)}.00`);
  await shown(page, 'scoreboard.order-row').scrollIntoViewIfNeeded();
  await takePictures(page, 'hip4-portfolio');
  await shown(page, 'scoreboard.order-row.cancel').click();
  await expect.poll(() => viewAccount(sandbox, evm).openOrders).toEqual([]);
});

test('the third answer of a question is bought, and a reloaded entry has expired', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  steerMoney(sandbox, { stageMs: 100, preparationMs: 600_000 });
  const { evm } = await openSignedIn('/hip4/question-21');
  await shown(page, 'hip4.outcome.203').click();
  await pressUntil(shown(page, 'hip4.dock.buy.YES'), sheet(page));
  await expect(part(page, 'primary')).toHaveText('Hyperliquid · Yes');
  await takePictures(page, 'hip4-question');
  await confirmOrder(page);
  await expect.poll(() => Object.keys(viewAccount(sandbox, evm).tokens)).toEqual(['+2030']);

  await pressUntil(shown(page, 'hip4.dock.buy.NO'), sheet(page));
  await page.reload();
  await expect(page.getByTestId('actionModal.expired')).toContainText('This HIP-4 trade modal expired');
  await takePictures(page, 'hip4-expired');
});

test('a sale whose answer is lost is looked up and never repeated, and a halted market takes none', async ({
  page,
  sandbox,
  openSignedIn,
  quietConsole,
}) => {
  quietConsole.allow(/Failed to load resource/);
  const { id } = readyPerson(sandbox, 'ada@example.com');
  arrangeAccount(sandbox, accountOfPerson(sandbox, id).address, { tokens: { '+3011': '12' } });
  const { evm } = await openSignedIn('/hip4/outcome-301');
  const openSale = () => pressUntil(shown(page, 'hip4.position.NO.sell'), sheet(page));
  await shown(page, 'hip4.position.toggle').click();
  await openSale();
  const submit = part(page, 'submit');
  await submit.filter({ hasText: 'Enable Trading' }).click();
  await expect(submit).toContainText('Slide to sell', { timeout: 20_000 });
  await expect.poll(() => viewAccount(sandbox, evm)).toMatchObject({ referrer: 'NUVRA' });

  // At the market's own price it may find no buyer a moment later, and nobody would tell why.
  await part(page, 'order-type').click();
  await page.keyboard.type('.3');
  await part(page, 'amount.edit').click();
  await page.keyboard.type('5');
  sandbox.faults.add({ kind: 'lose-answer', path: '/hyperliquid/exchange' });
  const reconnect = sandbox.faults.add({
    kind: 'unreachable',
    path: '/hyperliquid/info',
    times: Number.POSITIVE_INFINITY,
  });
  await slide(page, submit);
  await expect(submit).toContainText('Checking your order', { timeout: 15_000 });
  await takePictures(page, 'hip4-lost');
  await part(page, 'close').click();
  await expect(sheet(page)).toHaveCount(0);
  await openSale();
  await expect(submit).toContainText('Checking your order');
  reconnect();
  await expect(page.getByText('Sold 5 shares')).toBeVisible({ timeout: 15_000 });
  await expect(submit).toContainText('7 shares');
  expect(viewAccount(sandbox, evm).tokens['+3011']).toBe('7');
  expect(seenActions(sandbox, 'order')).toHaveLength(1);

  haltOutcome(sandbox, needMarket(sandbox, 'hip4-301'));
  await slide(page, submit);
  await expect(submit).toContainText('Trading halted');
  await takePictures(page, 'hip4-halted');
  expect(viewAccount(sandbox, evm).tokens['+3011']).toBe('7');
});

/** Keeps all that appears on the page and matches, also for a moment. Gives what reads it. */
async function watchFor(page: Page, pattern: RegExp): Promise<() => Promise<string[]>> {
  const found = await page.evaluateHandle(({ source, flags }) => {
    const texts: string[] = [];
    const look = (node: Node) => {
      const [match] = new RegExp(source, flags).exec(node.textContent ?? '') ?? [];
      if (match) texts.push(match);
    };
    new MutationObserver((changes) => {
      for (const { target, addedNodes } of changes) for (const node of [target, ...addedNodes]) look(node);
    }).observe(document.body, { childList: true, characterData: true, subtree: true });
    return texts;
  }, pattern);
  return () => found.jsonValue();
}

test('one person buys and sells in two browsers in turns, also after their agents have ended', async ({
  page,
  browser,
  sandbox,
  openSignedIn,
}) => {
  const [event, email] = ['/hip4/outcome-301', 'ada@example.com'];
  steerMoney(sandbox, { stageMs: 100 });
  const { evm } = await openSignedIn(event, { email });
  const browsers = [page, await openAsAnother(browser, sandbox, email, event)];
  const obstacles = /Unlock Session|Enable Trading|trading session before|session had ended|went wrong/;
  const readers = await Promise.all(browsers.map((one) => watchFor(one, obstacles)));
  const shares = () => Number(viewAccount(sandbox, evm).tokens['+3010'] ?? 0);

  async function seesShares(one: Page) {
    await pressUntil(shown(one, 'hip4.position.toggle'), shown(one, 'hip4.position.YES'));
    await expect(shown(one, 'hip4.position.YES')).toContainText(String(shares()));
  }
  async function buy(one: Page) {
    const held = shares();
    await pressUntil(shown(one, 'hip4.dock.buy.YES'), sheet(one));
    await one.keyboard.type('5');
    await confirmOrder(one);
    await expect.poll(shares).toBeGreaterThan(held);
    await seesShares(one);
  }
  async function sell(one: Page) {
    await seesShares(one);
    const held = shares();
    await pressUntil(shown(one, 'hip4.position.YES.sell'), sheet(one));
    await one.keyboard.type('2');
    await confirmOrder(one);
    await expect.poll(shares).toBe(held - 2);
    await seesShares(one);
  }

  for (const one of browsers) await buy(one);
  expireAgents(sandbox, evm);
  for (const one of browsers) await sell(one);
  for (const one of browsers) await buy(one);
  for (const [index, one] of browsers.entries()) await takePictures(one, `hip4-browser-${index + 1}`);
  expect(await Promise.all(readers.map((read) => read()))).toEqual([[], []]);
});
