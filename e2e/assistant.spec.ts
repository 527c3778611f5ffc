import type { Page } from '@playwright/test';
import type { Sandbox } from '../sandbox/sandbox.ts';
import { assistantSteering } from '../sandbox/services/assistant/steering.ts';
import { givePosition } from '../sandbox/testing/givePosition.ts';
import { DAY, type WorldMarket } from '../sandbox/world/markets/catalogue/worldModel.ts';
import { allEvents, isTrading, quoteOf } from '../sandbox/world/markets/world.ts';
import { steerHabits } from '../sandbox/world/money/habits.ts';
import { steerMoney } from '../sandbox/world/money/steering.ts';
import { combosOf, giveCombo } from '../sandbox/world/venue/heldCombos.ts';
import { positionsOf, venueAccountOf, venueCashOf } from '../sandbox/world/venue/venueAccount.ts';
import { enterByCode, expect, openApp, pressUntil, shown, signOut, takePictures, test } from './app.ts';
import { ask, hear } from './askNuvra.ts';
import { readBrowserStorage } from './browserStorage.ts';

test.use({ viewport: { width: 360, height: 740 } });
// An order is asked about from the moment before it leaves. Toasts that end together are taken away twice.
test.beforeEach(({ quietConsole }) => quietConsole.allow(/status of 404|'removeChild'/));

/** The newest screen's: those below it stay in the page. */
const part = (page: Page, id: string) => shown(page, id).last();
const trade = (page: Page, id: string) => part(page, `assistant.trade.${id}`);

/** The lowest of its kind: the list uses its rows again, so their order in the page says nothing. */
async function lowest(page: Page, id: string) {
  const all = shown(page, id);
  const tops = await all.evaluateAll((elements) => elements.map((one) => one.getBoundingClientRect().top));
  return all.nth(tops.indexOf(Math.max(...tops)));
}

/** A question with one answer, Yes or No, whose chance is far from both ends. */
function openMarket(sandbox: Sandbox): WorldMarket {
  const market = allEvents(sandbox)
    .filter(({ platform, odds, endsAt }) => {
      const isLasting = endsAt > sandbox.now() + DAY;
      return platform === 'polymarket' && odds.kind === 'single' && isLasting;
    })
    .flatMap(({ markets }) => markets)
    .find(
      (one) =>
        isTrading(sandbox, one) &&
        one.outcomes[1] === 'No' &&
        Math.abs(quoteOf(sandbox, one).price - 0.5) < 0.25,
    );
  if (!market) throw new Error('There is no open market');
  return market;
}

const ordersOf = (sandbox: Sandbox, holder: string) => venueAccountOf(sandbox, holder).orders;
const percentIn = async (page: Page, id: string) =>
  Number.parseInt((await part(page, id).innerText()).match(/(\d+)%/)?.[1] ?? '', 10);

test('an answer about a market becomes one order, as its receipt says', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  test.setTimeout(240_000);
  assistantSteering(sandbox).pauseMs = 150;
  const market = openMarket(sandbox);
  const { id } = await openSignedIn(`/prediction/${market.event.slug}`);
  await pressUntil(part(page, 'prediction.detail.ask'), part(page, 'ask-nuvra.response'));

  const answer = part(page, 'ask-nuvra.answer');
  await expect(answer).toBeVisible();
  const first = await answer.innerText();
  await takePictures(page, 'ask-streaming');
  await expect.poll(async () => (await answer.innerText()).length).toBeGreaterThan(first.length);
  expect((await answer.innerText()).startsWith(first.slice(0, 10))).toBe(true);
  await expect(part(page, 'ask-nuvra.send')).toBeVisible({ timeout: 30_000 });
  await expect(answer).toContainText(market.question);
  await takePictures(page, 'ask-answer');
  const chance = await percentIn(page, 'assistant.outcome.YES');
  expect(Math.abs(chance - quoteOf(sandbox, market).price * 100)).toBeLessThan(3);

  const before = venueCashOf(sandbox, id).total;
  await part(page, 'assistant.outcome.NO').click();
  await expect(trade(page, 'prompt')).toBeVisible();
  await takePictures(page, 'ask-trade');
  await ask(page, '$5');
  await trade(page, 'mode.market').click();
  await expect(trade(page, 'summary')).toContainText('$5.00');
  await expect(trade(page, 'confirm')).not.toHaveAttribute('aria-disabled', 'true');
  await takePictures(page, 'ask-review');
  expect(ordersOf(sandbox, id)).toHaveLength(0);
  await trade(page, 'confirm').dblclick();
  await expect(trade(page, 'outcome')).toHaveText('Order filled', { timeout: 20_000 });
  await takePictures(page, 'ask-receipt');
  expect(ordersOf(sandbox, id)).toMatchObject([{ tokenId: market.tokenIds[1], side: 'BUY' }]);
  const [held] = positionsOf(sandbox, id);
  expect(Number(await trade(page, 'receipt.shares').innerText())).toBeCloseTo(held?.shares ?? 0, 2);
  const paid = Number(before - venueCashOf(sandbox, id).total) / 1e6;
  await expect(trade(page, 'receipt.paid')).toHaveText(`$${paid.toFixed(2)}`);
});

test('a position is handed over by a token, and a drafted Combo is placed once', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  test.setTimeout(300_000);
  assistantSteering(sandbox).pauseMs = 0;
  steerHabits(sandbox, []);
  const { id } = await openSignedIn('/prediction');
  const { market } = givePosition(sandbox, id, { market: openMarket(sandbox), outcome: 1 });
  giveCombo(sandbox, id);
  await openApp(page, '/prediction/positions');
  const row = shown(page, 'scoreboard.row.open').filter({ hasText: market.question });
  await pressUntil(row, part(page, 'position-sheet.ask'));
  await pressUntil(part(page, 'position-sheet.ask'), part(page, 'ask-nuvra.context'));
  await expect(page).toHaveURL(/\/ask\?contextToken=[\w-]+$/);
  await expect(part(page, 'ask-nuvra.context')).toContainText(market.question);
  await takePictures(page, 'ask-welcome-position');
  await shown(page, 'ask-nuvra.suggestion').first().click();
  await expect(part(page, 'ask-nuvra.composer.text')).toHaveValue(/current odds/);
  await hear(page, 'How is this position doing?');
  await expect(part(page, 'assistant.card.position')).toContainText(market.question);
  await expect(part(page, 'ask-nuvra.private')).toBeVisible();
  await takePictures(page, 'ask-position');
  await part(page, 'ask-nuvra.sources').click();
  await expect(part(page, 'assistant.sources.row')).toBeVisible();
  await takePictures(page, 'ask-sources');
  await part(page, 'assistant.sources.close').click();
  await expect(shown(page, 'assistant.sources.row')).toHaveCount(0);

  await part(page, 'ask-nuvra.header.new').click();
  await expect(part(page, 'ask-nuvra.welcome')).toBeVisible();
  await expect(shown(page, 'ask-nuvra.context')).toHaveCount(0);
  await takePictures(page, 'ask-welcome');
  for (const [name, question, card] of [
    ['popular', 'What is popular?', 'assistant.card.event'],
    ['games', 'Which games are on?', 'assistant.card.game'],
    ['round', 'Bitcoin up or down', 'assistant.card.round'],
    ['portfolio', 'How is my portfolio doing?', 'assistant.card.portfolio'],
    ['compare', `Compare ${market.question}`, 'assistant.card.comparison'],
  ] as const) {
    await hear(page, question);
    if (name === 'compare') await (await lowest(page, 'assistant.cards.toggle')).click();
    await expect(part(page, card)).toBeVisible();
    await takePictures(page, `ask-${name}`);
  }

  await part(page, 'ask-nuvra.header.new').click();
  const before = combosOf(sandbox, id).length;
  const cash = venueCashOf(sandbox, id).total;
  await hear(page, 'Build me a Combo with a $5 stake');
  await takePictures(page, 'ask-combo-ideas');
  await shown(page, 'assistant.draft.action').first().click();
  await expect(part(page, 'assistant.combo.stake')).toHaveValue('5');
  await ask(page, '$6');
  await expect(part(page, 'assistant.combo.stake')).toHaveValue('6');
  await expect(shown(page, 'ask-nuvra.question')).toHaveCount(1);
  const submit = part(page, 'assistant.combo.submit');
  await expect(submit).not.toHaveAttribute('aria-disabled', 'true');
  await submit.click();
  await expect(submit).toContainText('Sign quote');
  await takePictures(page, 'ask-combo-quote');
  steerMoney(sandbox, { stageMs: 300 });
  await submit.dblclick();
  await expect(part(page, 'assistant.combo.placed')).toBeVisible({ timeout: 30_000 });
  expect(combosOf(sandbox, id)).toHaveLength(before + 1);
  expect(cash - venueCashOf(sandbox, id).total).toBe(6_000_000n);
});

test('an answer can be stopped, outlives its socket, and is kept for its owner alone', async ({
  page,
  sandbox,
  openSignedIn,
  quietConsole,
}) => {
  test.setTimeout(240_000);
  quietConsole.allow(/WebSocket|Failed to load resource/);
  const steering = assistantSteering(sandbox);
  const market = openMarket(sandbox);
  await openSignedIn('/sports');
  await page.getByTestId('tab.sports').getByTestId('prediction.header.ask').click();

  steering.pauseMs = 300;
  await ask(page, `What are the odds of ${market.question}`);
  const answer = part(page, 'ask-nuvra.answer');
  await expect(answer).toContainText(/\w+ \w+/);
  await part(page, 'ask-nuvra.stop').click();
  await expect(part(page, 'ask-nuvra.stopped')).toBeVisible();
  const stopped = await answer.innerText();
  await page.waitForTimeout(1500);
  expect(await answer.innerText()).toBe(stopped);
  await takePictures(page, 'ask-stopped');

  steering.pauseMs = 50;
  steering.mishaps.push('cut', 'repeated-events', 'malformed-events');
  await hear(page, `What are the odds of ${market.question}`);
  const whole = await (await lowest(page, 'ask-nuvra.answer')).innerText();
  expect(whole.endsWith(whole.match(/All figures are from the live order book at .*$/)?.[0] ?? '-')).toBe(
    true,
  );
  for (const words of [market.question, 'stands at', 'changed hands', 'All figures']) {
    expect(whole.split(words)).toHaveLength(2);
  }

  // Closing leads back to where the header was pressed, and the conversation stays in the history.
  await part(page, 'ask-nuvra.header.back').click();
  await expect(page).toHaveURL(/\/sports$/);
  await openApp(page, '/ask');
  await part(page, 'ask-nuvra.header.history').click();
  await expect(shown(page, 'ask-nuvra.history.row')).toHaveCount(1);
  await takePictures(page, 'ask-history');
  expect((await readBrowserStorage(page)).join()).not.toMatch(/What are the odds|stands at|changed hands/);
  await part(page, 'ask-nuvra.history.open').click();
  await expect(part(page, 'ask-nuvra.response')).toBeVisible();
  expect(await (await lowest(page, 'ask-nuvra.answer')).innerText()).toBe(whole);

  await openApp(page, '/account');
  await signOut(page);
  await enterByCode(page, sandbox, 'ben@example.com');
  await openApp(page, '/ask');
  await part(page, 'ask-nuvra.header.history').click();
  await expect(part(page, 'ask-nuvra.history')).toContainText('No saved conversations');
});

test('an order whose answer is lost stays pending over a reload, and nothing sends another', async ({
  page,
  sandbox,
  openSignedIn,
  quietConsole,
}) => {
  test.setTimeout(240_000);
  quietConsole.allow(/Failed to load resource/);
  assistantSteering(sandbox).pauseMs = 0;
  const market = openMarket(sandbox);
  const { id } = await openSignedIn('/ask');
  await hear(page, `What are the odds of ${market.question}`);
  await part(page, 'assistant.outcome.NO').click();
  await ask(page, 'buy $5 now');
  await expect(trade(page, 'confirm')).not.toHaveAttribute('aria-disabled', 'true');
  sandbox.faults.add({ kind: 'lose-answer', path: /\/orders\/submit$/, method: 'POST' });
  const mend = sandbox.faults.add({
    kind: 'error',
    path: /\/orders/,
    method: 'GET',
    status: 503,
    times: Infinity,
  });
  await trade(page, 'confirm').dblclick();
  await expect(trade(page, 'outcome')).toHaveText('Order submitted', { timeout: 30_000 });
  await ask(page, '$10');
  await expect(trade(page, 'notice')).toContainText('nothing was changed');
  await takePictures(page, 'ask-pending');
  expect(ordersOf(sandbox, id)).toHaveLength(1);

  await openApp(page, '/ask');
  await part(page, 'ask-nuvra.header.history').click();
  await part(page, 'ask-nuvra.history.open').click();
  const check = part(page, 'assistant.outcome.NO');
  await expect(check).toContainText('Check No');
  await check.click();
  await expect(trade(page, 'outcome')).toHaveText('Order submitted');
  await expect(shown(page, 'assistant.trade.confirm')).toHaveCount(0);
  await ask(page, '$10');
  await expect(trade(page, 'notice')).toContainText('nothing was changed');
  mend();
  await expect(trade(page, 'outcome')).toHaveText('Order filled', { timeout: 30_000 });
  await expect(check).toContainText('Buy No');
  expect(ordersOf(sandbox, id)).toHaveLength(1);
});

test('what is not safe to buy, to open or to load stays undone', async ({
  page,
  sandbox,
  openSignedIn,
  quietConsole,
}) => {
  test.setTimeout(240_000);
  // The browser also reports what is thrown while it stores something.
  quietConsole.allow(/Failed to load resource|QuotaExceededError/);
  const steering = assistantSteering(sandbox);
  steering.pauseMs = 0;
  const market = openMarket(sandbox);
  const { id } = await openSignedIn('/ask');
  const alerts: string[] = [];
  page.on('dialog', (dialog) => {
    alerts.push(dialog.message());
    void dialog.accept();
  });
  const asked: string[] = [];
  page.on('request', (request) => asked.push(request.url()));

  steering.mishaps.push('images-and-links');
  await hear(page, `What are the odds of ${market.question}`);
  const answer = part(page, 'ask-nuvra.answer');
  await expect(answer).toContainText('[Image omitted');
  await takePictures(page, 'ask-links');
  await answer.getByText('claim a gift').click();
  await expect.poll(() => alerts).toEqual([expect.stringContaining('Unverified link blocked')]);
  expect(page.context().pages()).toHaveLength(1);
  expect(asked.filter((url) => url.includes('.example'))).toEqual([]);

  await part(page, 'assistant.outcome.NO').click();
  await ask(page, 'buy $0.50 now');
  await expect(trade(page, 'notice')).toContainText('Market orders start at $1');
  await ask(page, '$80');
  await trade(page, 'confirm').click();
  await expect(trade(page, 'error')).toContainText('You need $80.00');
  await takePictures(page, 'ask-short');
  await ask(page, '$5');
  await expect(trade(page, 'summary')).toContainText('$5.00');

  await page.evaluate(() => {
    const { put } = IDBObjectStore.prototype;
    IDBObjectStore.prototype.put = function (...record) {
      if (this.transaction.db.name !== 'ask-nuvra') return put.apply(this, record);
      throw new DOMException('Full', 'QuotaExceededError');
    };
  });
  await trade(page, 'confirm').click();
  await expect(part(page, 'ask-nuvra.notice.storage')).toContainText('it was not submitted');
  await takePictures(page, 'ask-unsaved');

  steering.mishaps.push('expired-draft');
  await hear(page, `Buy No for $5 now on ${market.question}`);
  await expect(part(page, 'assistant.draft.note')).toBeVisible();
  await takePictures(page, 'ask-expired');
  await part(page, 'assistant.draft.action').click();
  await expect(shown(page, 'ask-nuvra.question').filter({ hasText: 'Refresh: Buy No' })).toBeVisible();
  expect(ordersOf(sandbox, id)).toEqual([]);
});
