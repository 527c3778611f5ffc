import type { Page } from '@playwright/test';
import type { Sandbox } from '../sandbox/sandbox.ts';
import { purchasesOf } from '../sandbox/services/predictions/purchases/purchases.ts'; // DEBUG
import { type FundedPerson, fundedPerson } from '../sandbox/testing/readyPerson.ts';
import { startRound } from '../sandbox/testing/startRound.ts';
import { ONE, sum } from '../sandbox/world/hyperliquid/amounts.ts';
import { needMarket } from '../sandbox/world/markets/marketViews.ts';
import { settleMarket } from '../sandbox/world/markets/world.ts';
import { cashOf } from '../sandbox/world/money/pockets.ts';
import { steerMoney } from '../sandbox/world/money/steering.ts';
import { firstSteps } from '../sandbox/world/people/firstSteps.ts';
import { postsOf } from '../sandbox/world/social/posts.ts';
import { venueAccountOf } from '../sandbox/world/venue/venueAccount.ts'; // DEBUG
import { enterByCode, expect, NEXT_READ, newest, openApp, pressUntil, shown, signOut, test } from './app.ts';
import { hear } from './askNuvra.ts';
import { balanceIn, paymentsOf } from './books.ts';
import { readBrowserStorage } from './browserStorage.ts';
import { openTicket, pickTwo, combo as ticket } from './comboPicks.ts';
import { begin } from './games.ts';
import { expectFiguresToAddUp, readDollars } from './holdings.ts';
import { ARRIVAL } from './money.ts';
import { claimName, pickNo, slideToBuy, welcome } from './newcomer.ts';
import { confirmOrder, entry, order } from './orders.ts';
import {
  addCash,
  confirmPayment,
  confirmSend,
  enterAmount,
  enterRecipient,
  frameOf,
  sendStep,
} from './payments.ts';
import { answerShares, readMessages } from './shareDialog.ts';
import { slide } from './slide.ts';

const EMAIL = 'nora.lindqvist@example.com';
const NAME = 'nora_l';
const TURNOUT = 'will-turnout-in-the-norlund-election-exceed-70';

interface Life {
  page: Page;
  sandbox: Sandbox;
  /** Does something that sends these requests. In a life of lost answers, the first answer to each is lost. */
  send(requests: readonly RegExp[], act: () => Promise<void>): Promise<void>;
}

const EXECUTE = [/purchases\/execute$/];
const SUBMIT = [/predictions\/orders\/submit$/];

/** Somebody new signs up and chooses a name. */
async function arrive({ page, sandbox }: Life) {
  firstSteps(sandbox).areDue = true;
  await openApp(page);
  await enterByCode(page, sandbox, EMAIL);
  await claimName(page, NAME);
  await page.getByRole('button', { name: 'Skip' }).click();
}

async function takeFirstPrediction({ page, send }: Life) {
  await welcome(page, 'start').click();
  await pickNo(page);
  await send(EXECUTE, async () => {
    await slideToBuy(page);
    await expect(welcome(page, 'confirmed')).toBeVisible(NEXT_READ);
  });
  await welcome(page, 'view-position').click();
  await welcome(page, 'explore').click();
}

async function payByCard({ page, send }: Life) {
  await openApp(page, '/prediction');
  await addCash(page, 'mercuryo:card');
  await shown(page, 'buy.continue').click();
  await send([/orders\/widget-url$/], async () => {
    await confirmPayment(page);
    await (await frameOf(page, 'ramp.checkout.page')).getByRole('button', { name: 'Pay' }).click();
  });
  await expect(page.getByText('Purchase completed')).toBeVisible({ timeout: 60_000 });
}

async function claimBonus({ page, send }: Life) {
  await openApp(page, '/you/surprise-bonus');
  await shown(page, 'surprise-bonus.spin').click();
  await send([/surprise-bonuses\//], async () => {
    await shown(page, 'surprise-bonus.claim').click();
    await expect(shown(page, 'surprise-bonus.claimed')).toBeVisible(NEXT_READ);
  });
}

async function tradeOnPolymarket({ page, send }: Life) {
  await openApp(page, `/prediction/${TURNOUT}`);
  await send(EXECUTE, () => order(page, page.getByTestId('prediction.buy'), '12'));
  await expect(page.getByTestId('prediction.position')).toBeVisible(NEXT_READ);
  await send(SUBMIT, () => order(page, page.getByTestId('prediction.detail.position.sell'), '5'));
}

async function tradeOnHyperliquid({ page, send }: Life) {
  await openApp(page, '/hip4/outcome-301');
  await send(EXECUTE, () => order(page, shown(page, 'hip4.dock.buy.YES'), '10'));
  await shown(page, 'hip4.position.toggle').click();
  const submit = entry(page, 'submit');
  await pressUntil(shown(page, 'hip4.position.YES.sell'), submit);
  // The exchange asks for this once, before the first order that is signed here.
  await submit.filter({ hasText: 'Enable Trading' }).click();
  await expect(submit).toContainText('Slide to sell', NEXT_READ);
  await page.keyboard.type('3');
  await send([/hyperliquid\/exchange$/], () => confirmOrder(page));
}

async function betOnRound({ page, sandbox, send }: Life) {
  await openApp(page, `/up-or-down/${startRound(sandbox).slug}`);
  await shown(page, 'upOrDown.up').click();
  await shown(page, 'upOrDown.preset.10').click();
  await expect(shown(page, 'upOrDown.placeBet')).toContainText('Slide to bet');
  await send(SUBMIT, async () => {
    await slide(page, shown(page, 'upOrDown.placeBet'));
    await expect(shown(page, 'upOrDown.receipt')).toContainText('Spent', NEXT_READ);
  });
}

async function betOnGame({ page, sandbox, send }: Life) {
  await openApp(page, `/sports/game/${begin(sandbox, 'soccer').plan.gameId}`);
  await send(EXECUTE, () => order(page, page.getByTestId('sports.winner.home'), '5'));
}

async function placeCombo({ page, sandbox, send }: Life) {
  await pickTwo(page, sandbox);
  await openTicket(page);
  const submit = ticket(page, 'submit');
  await submit.click();
  await expect(submit).toContainText('Sign quote', NEXT_READ);
  await send([/combos\/executions\/[^/]+\/signature$/], async () => {
    await submit.click();
    await expect(ticket(page, 'empty')).toBeVisible(NEXT_READ);
  });
}

async function publishThesis({ page, send }: Life) {
  await openApp(page, `/prediction/${TURNOUT}`);
  await page.getByTestId('prediction.detail.proof.holders.open').click();
  await shown(page, 'prediction.activity.tab.takes').last().click();
  await newest(page, 'social.thesis.marketPrompt').click();
  await newest(page, 'social.thesis.type.leaning_yes').click();
  await newest(page, 'social.thesis.commentary').fill('The queues reach around the block.');
  await send([/social\/theses$/], async () => {
    await newest(page, 'social.thesis.publish').click();
    await expect(newest(page, 'social.thesis.published')).toBeVisible(NEXT_READ);
  });
}

async function askAboutMarket({ page, sandbox }: Life) {
  const { question } = needMarket(sandbox, TURNOUT);
  await openApp(page, '/ask');
  await hear(page, `What are the odds of ${question}`);
  await expect(newest(page, 'ask-nuvra.answer')).toContainText(question);
}

async function collectAndShare({ page, sandbox, send }: Life) {
  settleMarket(sandbox, needMarket(sandbox, TURNOUT), 0);
  await openApp(page, '/home');
  // The first visit to the portfolio begins with the news.
  await page.getByTestId('whatsNew.close').click();
  await pressUntil(
    shown(page, 'portfolio.needs-you.collect.action'),
    newest(page, 'prediction.win-sheet.collect'),
  );
  await send([/redeem\/execute$/], async () => {
    await newest(page, 'prediction.win-sheet.collect').click();
    await expect(page.getByText('Winnings collected')).toBeVisible(NEXT_READ);
  });
  // Where the answer was lost, the sheet has stayed to tell the end.
  await openApp(page, '/home');
  await newest(page, 'portfolio.tab.activity').click();
  const collected = page.getByTestId('portfolio.activity.entry').filter({ hasText: 'Collected' });
  await pressUntil(collected.first(), newest(page, 'history.details.share'));
  await newest(page, 'history.details.share').click();
  await expect(newest(page, 'shareCard.share')).toBeEnabled(NEXT_READ);
  await newest(page, 'shareCard.share').click();
  await expect.poll(() => readMessages(page)).toHaveLength(1);
}

async function sendToMaya({ page, send }: Life) {
  await openApp(page, '/send');
  await enterRecipient(page);
  await enterAmount(page, '25');
  await send([/wallet-tx\/execute$/], async () => {
    await confirmSend(page);
    await expect(sendStep(page, 'result')).toContainText('Delivered', ARRIVAL);
  });
}

async function cashOutTheRest({ page, send }: Life) {
  await openApp(page, '/transfer-action?flow=cash-out');
  await expect(shown(page, 'cashout.available')).toContainText('$', NEXT_READ);
  await shown(page, 'cashout.max').click();
  await shown(page, 'cashout.review').click();
  await send([/cash-outs$/, /authorizations$/], async () => {
    await slide(page, shown(page, 'cashout.confirm'));
    await expect(shown(page, 'cashout.open-moonpay')).toBeEnabled(NEXT_READ);
  });
  await shown(page, 'cashout.open-moonpay').click();
  await send([/\/payout$/, /intents\/[^/]+\/submissions$/, /\/deposit$/], async () => {
    await (await frameOf(page, 'ramp.checkout.page')).getByRole('button', { name: /Test Bank/ }).click();
    await expect(page.getByRole('heading', { name: 'Paid to your bank' })).toBeVisible(NEXT_READ);
  });
}

const STEPS = [
  takeFirstPrediction,
  payByCard,
  claimBonus,
  tradeOnPolymarket,
  tradeOnHyperliquid,
  betOnRound,
  betOnGame,
  placeCombo,
  publishThesis,
  askAboutMarket,
  collectAndShare,
  sendToMaya,
  cashOutTheRest,
];

/** How often each kind of payment has happened after all these steps. */
const COUNTS = {
  card: 1,
  bonus: 1,
  firstPrediction: 1,
  // The first prediction, and those on a question, a round and a game.
  bought: 4,
  sold: 1,
  collected: 1,
  onHyperliquid: 2,
  combo: 1,
  fees: 3,
  sent: 1,
  sponsor: 1,
  cashedOut: 1,
};

/** What the device keeps for an account until it returns: payments under way, and what was settled with it once. */
const KEPT = [
  'prediction-purchases-v1',
  'nuvra-cash-out-attempts-v1',
  'nuvra-send-contacts-v1:',
  'funding:receipt-notices:',
  'surprise-bonus.spin:',
  'first-prediction:welcome:',
  'x-prompt-handled:',
  'prediction-personalization',
];

/** Dock and portfolio have the cash that the sandbox has. */
async function expectSameCash({ page, sandbox }: Life, personId: string) {
  const { polymarket, hyperliquid } = cashOf(sandbox, personId);
  const cash = Number(polymarket.total + hyperliquid.total) / 1e6;
  await openApp(page, '/home');
  await expect
    .poll(async () => Math.abs((await expectFiguresToAddUp(page)) - cash), NEXT_READ)
    .toBeLessThan(0.011);
}

/** The activity has moved as much money as the person's trades did. */
async function expectSameHistory({ page }: Life, trades: bigint) {
  const viewport = page.viewportSize();
  // Only rows in sight are drawn.
  await page.setViewportSize({ width: 390, height: 5000 });
  await newest(page, 'portfolio.tab.activity').click();
  const figures = shown(page, 'portfolio.activity.entry.cash');
  const total = Number(trades) / Number(ONE);
  await expect(async () => {
    const moved = (await figures.allInnerTexts()).map(readDollars);
    const rounding = 0.005 * moved.length;
    expect(Math.abs(moved.reduce((all, one) => all + one, 0) - total)).toBeLessThanOrEqual(rounding);
  }).toPass(NEXT_READ);
  if (viewport) await page.setViewportSize(viewport);
}

/** Somebody else signs in on the same device. */
async function expectNothingLeft(life: Life, { id, evm, solana, venue }: FundedPerson) {
  const { page, sandbox } = life;
  const traces = new RegExp([EMAIL, NAME, id, evm, solana, venue].join('|'), 'i');
  const expectNoTrace = async () => expect(await page.locator('body').innerText()).not.toMatch(traces);
  firstSteps(sandbox).areDue = false;
  await openApp(page, '/account');
  await signOut(page);
  await enterByCode(page, sandbox, 'ben@example.com');
  const ben = fundedPerson(sandbox, 'ben@example.com');

  await expectSameCash(life, ben.id);
  await expect(shown(page, 'portfolio.getting-started')).toBeVisible(NEXT_READ);
  await expect(shown(page, 'scoreboard.row')).toHaveCount(0);
  await newest(page, 'portfolio.tab.activity').click();
  await expect(shown(page, 'portfolio.activity.empty')).toBeVisible(NEXT_READ);
  await expectNoTrace();

  await openApp(page, `/prediction/${TURNOUT}`);
  await expect(page.getByTestId('prediction.marketDetail')).toBeVisible();
  await expect(page.getByTestId('prediction.position')).toHaveCount(0);
  await expect(page.getByTestId('prediction.detail.combo')).toHaveCount(0);

  await openApp(page, '/ask');
  await expect(newest(page, 'ask-nuvra.composer.text')).toHaveValue('');
  await newest(page, 'ask-nuvra.header.history').click();
  await expect(newest(page, 'ask-nuvra.history')).toContainText('No saved conversations');

  await openApp(page, '/send');
  await expect(sendStep(page, 'recipient.input')).toBeVisible();
  await expect(page.getByText('maya.nuvra')).toHaveCount(0);
  await openApp(page, '/account');
  await expect(page.getByTestId('account.name')).toContainText('ben');
  await expectNoTrace();

  const stored = await readBrowserStorage(page);
  const kept = (record: string) => KEPT.some((key) => record.includes(key));
  expect(stored.filter((record) => traces.test(record) && !kept(record))).toEqual([]);
  expect(stored.join()).not.toMatch(new RegExp(`${EMAIL}|${NAME}`));
}

for (const losesAnswers of [false, true]) {
  const how = losesAnswers ? 'though the answer to each payment is lost once' : 'to the cent';
  test(`a whole life adds up, ${how}, and the next person finds nothing of it`, async ({
    page,
    sandbox,
    quietConsole,
  }) => {
    test.setTimeout(600_000);
    quietConsole.allow(/status of 404/);
    if (losesAnswers) quietConsole.allow(/ERR_INVALID_HTTP_RESPONSE|ERR_EMPTY_RESPONSE/);
    const life: Life = {
      page,
      sandbox,
      async send(requests, act) {
        if (!losesAnswers) return act();
        const failed: string[] = [];
        const note = (request: { url(): string }) => failed.push(request.url());
        page.on('requestfailed', note);
        for (const path of requests) sandbox.faults.add({ kind: 'lose-answer', method: 'POST', path });
        await act();
        page.off('requestfailed', note);
        const answered = requests.filter((path) => !failed.some((url) => path.test(url)));
        expect(answered).toEqual([]);
      },
    };
    page.on('response', (r) => r.status() >= 400 && console.log(r.status(), r.request().method(), r.url())); // DEBUG
    steerMoney(sandbox, { stageMs: 100 });
    await answerShares(page);
    await arrive(life);
    const person = fundedPerson(sandbox, EMAIL);
    const atFirst = balanceIn(sandbox, person);
    for (const step of process.env.LIFE
      ? STEPS.filter((one) => process.env.LIFE?.includes(one.name))
      : STEPS) {
      await test.step(step.name, () => step(life));
    }

    const payments = paymentsOf(sandbox, person);
    console.log(
      payments,
      balanceIn(sandbox, person) - atFirst,
      sandbox.told.slice(-8),
      venueAccountOf(sandbox, person.id),
      purchasesOf(sandbox, person.id).map((x) => [x.offer.terms, x.result]),
    ); // DEBUG
    const counts = Object.entries(payments).map(([kind, amounts]) => [kind, amounts.length]);
    if (!process.env.LIFE) expect(Object.fromEntries(counts)).toEqual(COUNTS);
    expect(balanceIn(sandbox, person) - atFirst).toBe(sum(Object.values(payments).flat()));
    expect(postsOf(sandbox).filter(({ authorId }) => authorId === person.id)).toHaveLength(1);
    await expectSameCash(life, person.id);
    const { bought, sold, collected, onHyperliquid, combo } = payments;
    await expectSameHistory(life, sum([bought, sold, collected, onHyperliquid, combo].flat()));
    await expectNothingLeft(life, person);
  });
}
