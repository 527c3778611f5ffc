/*
 * Runs the ways money can move, from market orders, rounds and combos to an order through the
 * assistant and a transfer, on a page whose clock is ten minutes off. The test runs once with the
 * clock ahead and once behind. All steps belong to one person and follow each other on one page,
 * and the sandbox's books are counted at the end.
 */
import type { Page } from '@playwright/test';
import { formatUnits } from 'viem/utils';
import type { Sandbox } from '../sandbox/sandbox.ts';
import { shiftClock } from '../sandbox/testing/moment.ts';
import type { FundedPerson } from '../sandbox/testing/readyPerson.ts';
import { balanceOf } from '../sandbox/world/chains/ledger.ts';
import { tokenBySymbol } from '../sandbox/world/chains/tokens.ts';
import { combosOf } from '../sandbox/world/venue/heldCombos.ts';
import { positionsOf, venueAccountOf } from '../sandbox/world/venue/venueAccount.ts';
import { expect, NEXT_READ, newest, openApp, pressUntil, test } from './app.ts';
import { ask } from './askNuvra.ts';
import { betOnRound, placeCombo, TURNOUT, tradeOnPolymarket } from './lifeSteps.ts';
import { sendStep } from './payments.ts';
import { slide } from './slide.ts';

const FRIEND = '0xAb5801a7D398351b8bE11C439e05C5B3259aeC9B';
const MINUTE = 60_000;

async function orderFromAssistant(page: Page) {
  const trade = (id: string) => newest(page, `assistant.trade.${id}`);
  await openApp(page, `/prediction/${TURNOUT}`);
  await pressUntil(newest(page, 'prediction.detail.ask'), newest(page, 'ask-nuvra.response'));
  await pressUntil(newest(page, 'assistant.outcome.NO'), trade('prompt'));
  await ask(page, '$5');
  await trade('mode.market').click();
  await expect(trade('confirm')).not.toHaveAttribute('aria-disabled', 'true');
  // Tries again until the order is filled. Confirm is pressed only while no outcome is shown, so a
  // filled order is not sent a second time.
  await expect(async () => {
    // A price that has moved on fills nothing, and is reviewed again.
    if (await trade('reviewAgain').isVisible()) await trade('reviewAgain').click();
    if (!(await trade('outcome').isVisible())) await trade('confirm').click();
    await expect(trade('outcome')).toHaveText('Order filled');
  }).toPass({ timeout: 90_000 });
}

/** Sends USDC on Base, and pays nothing of the network's own coin for it. */
async function sendSponsored(page: Page, sandbox: Sandbox, { evm }: FundedPerson) {
  const [coin, dollar] = ['ETH', 'USDC'].map((symbol) => tokenBySymbol('base', symbol).asset);
  // Taken before the transfer, so that the last line can show that no ETH was spent on fees.
  const before = balanceOf(sandbox, 'base', evm, coin);
  await openApp(page, `/send?chain=base&tokenAddress=${dollar}`);
  await sendStep(page, 'recipient.input').fill(FRIEND);
  await pressUntil(sendStep(page, 'recipient.continue'), sendStep(page, 'amount'));
  await page.keyboard.type('25');
  await pressUntil(sendStep(page, 'amount.continue'), sendStep(page, 'review'));
  await expect(sendStep(page, 'review.confirm')).toBeEnabled(NEXT_READ);
  // The amount promised in the review is kept as text, to be held against what really arrives.
  const reviewed = await sendStep(page, 'review.receive').innerText();
  await slide(page, sendStep(page, 'review.confirm'));
  await expect(sendStep(page, 'result')).toContainText('Delivered', NEXT_READ);
  // USDC has 6 decimals, so 25,000,000 units read "25 USDC". The recipient's whole balance is
  // compared, which works only because that address holds no USDC beforehand.
  expect(`${formatUnits(balanceOf(sandbox, 'base', FRIEND, dollar), 6)} USDC`).toBe(reviewed);
  expect(balanceOf(sandbox, 'base', evm, coin)).toBe(before);
}

for (const [name, aheadMs] of [
  ['fast', 10 * MINUTE],
  ['slow', -10 * MINUTE],
] as const) {
  test(`money moves as usual on a phone whose clock is ten minutes ${name}`, async ({
    page,
    sandbox,
    openSignedIn,
    quietConsole,
  }) => {
    test.setTimeout(300_000);
    // An order is asked about from the moment before it leaves. Toasts that end together are taken away twice.
    quietConsole.allow(/status of 404|'removeChild'/);
    // Init scripts run before the page's own scripts at every navigation, so this has to come
    // before the app is first opened.
    await page.addInitScript(shiftClock, aheadMs);
    const person = await openSignedIn('/prediction');
    // The shared steps want a way to carry out each action; here it ignores the first argument and
    // simply runs the action.
    const life = { page, sandbox, carryOut: (_: unknown, act: () => Promise<void>) => act() };

    await tradeOnPolymarket(life);
    await betOnRound(life);
    await placeCombo(life);
    await orderFromAssistant(page);
    await sendSponsored(page, sandbox, person);

    expect(positionsOf(sandbox, person.id)).toHaveLength(3);
    expect(combosOf(sandbox, person.id)).toHaveLength(1);
    expect(venueAccountOf(sandbox, person.id).orders.filter(({ side }) => side === 'SELL')).toHaveLength(1);
  });
}
