import { type FundedPerson, fundedPerson } from '../sandbox/testing/readyPerson.ts';
import { ONE, sum } from '../sandbox/world/hyperliquid/amounts.ts';
import { steerHabits } from '../sandbox/world/money/habits.ts';
import { cashOf } from '../sandbox/world/money/pockets.ts';
import { steerMoney } from '../sandbox/world/money/steering.ts';
import { firstSteps } from '../sandbox/world/people/firstSteps.ts';
import { postsOf } from '../sandbox/world/social/posts.ts';
import { enterByCode, expect, NEXT_READ, newest, openApp, shown, signOut, test } from './app.ts';
import { balanceIn, paymentsOf } from './books.ts';
import { readBrowserStorage } from './browserStorage.ts';
import { expectFiguresToAddUp, readDollars } from './holdings.ts';
import { arrive, type Life, STEPS, TURNOUT } from './lifeSteps.ts';
import { sendStep } from './payments.ts';
import { answerShares } from './shareDialog.ts';

const EMAIL = 'nora.lindqvist@example.com';
const NAME = 'nora_l';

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

/** What the device keeps for an account until it returns: payments under way, what was settled with it once, and habits. */
const KEPT = [
  'prediction-purchases-v1',
  'nuvra-cash-out-attempts-v1',
  'nuvra-signing-budget:',
  'combos/tokens/',
  'nuvra-send-contacts-v1:',
  'nuvra-awaited-deposits',
  'funding:receipt-notices:',
  'surprise-bonus.spin:',
  '@nuvra/ramp/last-',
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
  const words = [EMAIL, NAME, id, evm, solana, venue].map((word) => word.replaceAll('|', '\\|'));
  const traces = new RegExp(words.join('|'), 'i');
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
    // An order that has only just left is not found, and an account that is still being set up has none. What is asked
    // for in the moment of a sign-out has no token any more.
    quietConsole.allow(/status of 40[134]/);
    if (losesAnswers) quietConsole.allow(/ERR_INVALID_HTTP_RESPONSE|ERR_EMPTY_RESPONSE/);
    const life: Life = {
      page,
      sandbox,
      async carryOut(requests, act) {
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
    steerMoney(sandbox, { stageMs: 100 });
    steerHabits(sandbox, []);
    await answerShares(page);
    await arrive(life, EMAIL, NAME);
    const person = fundedPerson(sandbox, EMAIL);
    const atFirst = balanceIn(sandbox, person);
    for (const step of STEPS) {
      await test.step(step.name, () => step(life));
    }

    const payments = paymentsOf(sandbox, person);
    const counts = Object.entries(payments).map(([kind, amounts]) => [kind, amounts.length]);
    expect(Object.fromEntries(counts)).toEqual(COUNTS);
    expect(balanceIn(sandbox, person) - atFirst).toBe(sum(Object.values(payments).flat()));
    expect(postsOf(sandbox).filter(({ authorId }) => authorId === person.id)).toHaveLength(1);
    await expectSameCash(life, person.id);
    const { firstPrediction, bought, sold, collected, onHyperliquid, combo } = payments;
    // Nuvra has paid for the first one, so its row moves nothing.
    const trades = [firstPrediction, bought, sold, collected, onHyperliquid, combo];
    await expectSameHistory(life, sum(trades.flat()));
    await expectNothingLeft(life, person);
  });
}
