/*
 * Takes combos from the first pick to the held position, and through the cases where none may come
 * about. Picks are gathered on game and market pages, the ticket asks for a quote, and only a
 * second press on the same button signs it. Between the steps the sandbox is steered to slow down,
 * hold or refuse a stage, and its cash and combos are compared with what the page promised. The
 * linked account and the change of person check whose money and whose draft is in play.
 */
import type { Page } from '@playwright/test';
import type { Sandbox } from '../sandbox/sandbox.ts';
import { readyPerson } from '../sandbox/testing/readyPerson.ts';
import type { WorldGame } from '../sandbox/world/markets/scoreboard.ts';
import { steerHabits } from '../sandbox/world/money/habits.ts';
import { steerMoney } from '../sandbox/world/money/steering.ts';
import { removeComboLeg } from '../sandbox/world/venue/comboLegs.ts';
import { combosOf } from '../sandbox/world/venue/heldCombos.ts';
import { venueCashOf } from '../sandbox/world/venue/venueAccount.ts';
import { enterByCode, expect, openApp, pressUntil, signOut, takePictures, test } from './app.ts';
import {
  canCombine,
  combo,
  comboMode,
  confirmPick,
  openTicket,
  pick,
  pickTwo,
  questionsOf,
} from './comboPicks.ts';
import { begin, marketOf } from './games.ts';
import { linkAccounts, pickAccount } from './linkedAccounts.ts';

test.use({ viewport: { width: 360, height: 740 } });

const leg = (page: Page) => page.getByTestId('prediction.comboTicket.leg').filter({ visible: true });
const visible = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true }).last();

/** Who wins a game, as its page offers it and combos take it. */
function winnersOf(sandbox: Sandbox, game: WorldGame): string[] {
  // Each possible result is a market of its own, found by words in its question. Results that
  // combos do not take drop out, and the rest keep the order home, draw, away: if only the draw is
  // refused, the result is home and away.
  const { home, away } = game.plan;
  const questions = { home: `Will ${home} win`, draw: 'end in a draw?', away: `Will ${away} win` };
  return Object.entries(questions).flatMap(([winner, words]) =>
    canCombine(sandbox, marketOf(game, words)) ? winner : [],
  );
}

test('picks from a game and a market become one ticket, which pays at least what it showed', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  test.setTimeout(300_000);
  // The game must offer at least one result that combos take, or there would be nothing to pick on
  // its page.
  const game = begin(sandbox, 'soccer', (one) => winnersOf(sandbox, one).length > 0);
  const [winner] = winnersOf(sandbox, game);
  const [question] = questionsOf(sandbox);
  if (!winner || !question) throw new Error('There is nothing to combine');
  const { id } = await openSignedIn(`/sports/game/${game.plan.gameId}`);
  steerHabits(sandbox, []);

  await pressUntil(page.getByTestId(`sports.winner.${winner}`), comboMode(page, 'combo'));
  await takePictures(page, 'combo-switch');
  await pick(page, `sports.winner.${winner}`);
  await takePictures(page, 'combo-first');
  await confirmPick(page);
  await expect(page.getByTestId('sports.game.comboDock')).toContainText('1 pick');
  await takePictures(page, 'combo-game-dock');
  await pressUntil(page.getByTestId('sports.game.comboDock'), combo(page, 'close'));
  // One pick is not yet a combo: the ticket opens, but still asks for a second.
  await expect(combo(page, 'pickCount')).toHaveText('1 of 2');
  await takePictures(page, 'combo-one-pick');
  await combo(page, 'close').click();
  await expect(page).toHaveURL(/\/sports\/game\//);

  // "No" first, then the other side instead.
  await openApp(page, `/prediction/${question.event.slug}`);
  await pick(page, 'prediction.sell');
  await takePictures(page, 'combo-second');
  await confirmPick(page);
  await expect(page.getByTestId('prediction.detail.combo')).toContainText('2 picks');
  // The same "No" again changes nothing and is only explained; the other side of the same market
  // offers a swap.
  await pressUntil(page.getByTestId('prediction.sell').first(), comboMode(page, 'message'));
  await expect(comboMode(page, 'message')).toHaveText('This pick is already in your combo.');
  await page.getByTestId('input-action.side.YES').click();
  await expect(comboMode(page, 'message')).toContainText('You already picked No');
  await takePictures(page, 'combo-swap');
  await comboMode(page, 'action').click();
  await expect(comboMode(page, 'action')).toHaveCount(0);

  await openApp(page, '/prediction');
  await expect(visible(page, 'global.dock.middle')).toContainText('2 picks');
  await takePictures(page, 'combo-dock');
  await pressUntil(visible(page, 'global.dock.middle'), combo(page, 'stake'));
  // Still two legs: the "Yes" has replaced the "No" instead of joining it as a third.
  await expect(leg(page)).toHaveCount(2);
  await expect(leg(page).last()).toContainText('Yes');
  await expect(leg(page).first()).toContainText(/ to win|Draw/);
  await expect(combo(page, 'odds')).toHaveText(/^[\d.]+x$/);
  await takePictures(page, 'combo-review');
  await pressUntil(combo(page, 'share'), visible(page, 'share-card.combo'));
  await expect(visible(page, 'share-card.combo')).toContainText('2 pick');
  await takePictures(page, 'combo-card');
  await visible(page, 'shareCard.header.close').click();
  await expect(page.getByTestId('shareCard.preview')).toHaveCount(0);
  await combo(page, 'stake').click();
  await page.keyboard.type('10');
  await takePictures(page, 'combo-typing');

  const before = venueCashOf(sandbox, id).total;
  const submit = combo(page, 'submit');
  // It has to last while the ticket is closed and opened again.
  steerMoney(sandbox, { quoteMs: 60_000 });
  // This press asks for a quote and moves no money. The button then changes to "Sign quote".
  await submit.click();
  await expect(submit).toContainText('Sign quote');
  await expect(combo(page, 'status')).toHaveText(/^Quote expires in \d+s$/);
  // Read while the quote stands, as both the reopened ticket and the final payout are held against
  // it.
  const quoted = await combo(page, 'toWin').innerText();
  expect(quoted).toMatch(/^\$[\d,]+\.\d\d$/);
  await takePictures(page, 'combo-quote');

  await combo(page, 'close').click();
  await expect(visible(page, 'global.dock.middle')).toContainText('Pending');
  await pressUntil(visible(page, 'global.dock.middle'), combo(page, 'stake'));
  // Closing the ticket must lose neither the stake nor the quote, and nothing may have been paid
  // so far.
  await expect(combo(page, 'stake.amount')).toHaveText('$10');
  await expect(combo(page, 'toWin')).toHaveText(quoted);
  expect(venueCashOf(sandbox, id).total).toBe(before);

  steerMoney(sandbox, { stageMs: 300 });
  const told = page.getByText('Combo confirmed', { exact: true });
  await submit.click();
  await expect(told).toHaveCount(1);
  await expect(combo(page, 'bought')).toContainText('You paid $10.00.');
  await takePictures(page, 'combo-confirmed');
  // The stake of $10 is 10 × 1,000,000 units, and exactly that has left the account.
  expect(before - venueCashOf(sandbox, id).total).toBe(10_000_000n);
  const [held] = combosOf(sandbox, id);
  // Each share pays $1 if the combo wins, so the shares in millionths give the payout in dollars.
  // Without a held combo this is NaN, and the comparisons below fail.
  const payout = Number(held?.entries[0]?.shares) / 1e6;
  const least = Number(quoted.replace(/[$,]/g, ''));
  expect(payout).toBeGreaterThanOrEqual(least);
  // The payout may be better than quoted, but by less than 2%: $50.00 allows anything from there
  // to just under $51.00.
  expect(payout).toBeLessThan(least * 1.02);
  // Waits for the message to go away, so that the check after reopening the app would notice it
  // being told a second time.
  await expect(told).toHaveCount(0);

  await combo(page, 'viewPositions').click();
  await expect(page).toHaveURL(/\/prediction\/positions$/);
  await openApp(page, '/prediction/positions');
  await expect(told).toHaveCount(0);
  await pressUntil(visible(page, 'scoreboard.row.open'), visible(page, 'position-sheet'));
  await expect(visible(page, 'position-sheet')).toContainText(`$${payout.toFixed(2)}`);
  await takePictures(page, 'combo-held');
});

test('what cannot be combined says why, and nothing is signed', async ({
  page,
  sandbox,
  openSignedIn,
  quietConsole,
}) => {
  quietConsole.allow(/422/);
  test.setTimeout(300_000);
  const [first, second] = questionsOf(sandbox);
  // Two results of the same game are needed, since the clash between them is the first case.
  const game = begin(sandbox, 'soccer', (one) => winnersOf(sandbox, one).length > 1);
  const winners = winnersOf(sandbox, game);
  if (!first || !second) throw new Error('There is nothing to combine');
  const { id } = await openSignedIn(`/sports/game/${game.plan.gameId}`);
  // Compared at the very end: none of the refusals on the way may cost anything.
  const before = venueCashOf(sandbox, id).total;
  const submit = combo(page, 'submit');

  for (const winner of winners.slice(0, 2)) {
    await pick(page, `sports.winner.${winner}`);
    await confirmPick(page);
  }
  await pressUntil(page.getByTestId('sports.game.comboDock'), combo(page, 'close'));
  // With a stake already set, the clash is what keeps the button disabled.
  await combo(page, 'preset.10').click();
  await expect(combo(page, 'notice')).toContainText('Two picks of the same game cannot be combined.');
  await expect(submit).toHaveAttribute('aria-disabled', 'true');
  await takePictures(page, 'combo-clash');
  // Taking away the last pick leaves the first, which becomes the partner of the market picked
  // next.
  await page.getByTestId('prediction.comboTicket.remove').last().click();
  await expect(combo(page, 'pickCount')).toHaveText('1 of 2');
  await combo(page, 'close').click();
  await expect(page).toHaveURL(/\/sports\/game\//);

  await openApp(page, `/prediction/${first.event.slug}`);
  await pick(page, 'prediction.sell');
  await confirmPick(page);
  await pressUntil(page.getByTestId('prediction.detail.combo'), combo(page, 'close'));
  await combo(page, 'stake').click();
  // One cent below the minimum of $1.
  await page.keyboard.type('0.99');
  await expect(combo(page, 'stake.problem')).toHaveText('Minimum Combo stake is $1.');
  await expect(submit).toHaveAttribute('aria-disabled', 'true');
  await takePictures(page, 'combo-too-little');

  // It leaves combos only now: the request for a quote finds out.
  await combo(page, 'preset.10').click();
  // The ticket must be ready before the market is removed, so that the refusal comes from the
  // request and not from an earlier check.
  await expect(submit).not.toHaveAttribute('aria-disabled', 'true');
  removeComboLeg(sandbox, first.conditionId);
  await submit.click();
  // The removed market was picked after the game, so its leg is the last one.
  await expect(leg(page).last()).toContainText('This market has left Combos.');
  await expect(submit).toHaveAttribute('aria-disabled', 'true');
  await takePictures(page, 'combo-removed');
  await page.getByTestId('prediction.comboTicket.replace').last().click();
  await expect(page).toHaveURL(new RegExp(`/prediction/${first.event.slug}$`));
  // The cash is the same as at the start and no combo is held, so no attempt went through.
  expect([venueCashOf(sandbox, id).total, combosOf(sandbox, id)]).toEqual([before, []]);
});

test('a linked account buys with its own cash, and hears of it with the ticket closed', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  test.setTimeout(300_000);
  const ada = await openSignedIn('/prediction');
  steerHabits(sandbox, []);
  const [linked] = await linkAccounts(page, sandbox, ada);
  // The order is fixed: the linked account first, Ada's own account second. The comparison at the
  // end relies on it.
  const cash = () => [linked.holder, ada.id].map((holder) => venueCashOf(sandbox, holder).total);
  const [before = 0n, managed = 0n] = cash();

  // Picked before the account is changed; the picks have to survive the change, as the ticket is
  // opened only afterwards.
  await pickTwo(page, sandbox);
  await visible(page, 'global.dock.account').click();
  await pickAccount(page, linked.accountId);
  await openTicket(page);
  await expect(combo(page, 'payer')).toHaveText('Paid from Polymarket account 1');
  const submit = combo(page, 'submit');
  await submit.click();
  await expect(submit).toContainText('Sign quote');
  // Held at "matched" after signing, so that there is time to close the ticket while the purchase
  // is still pending.
  steerMoney(sandbox, { stageMs: 300, stuckIn: 'matched' });
  await submit.click();
  await expect(submit).toContainText('Matched');
  await takePictures(page, 'combo-placing');
  await combo(page, 'close').click();
  await expect(visible(page, 'global.dock.middle')).toContainText('Pending');
  // Released with the ticket closed, so the confirmation has to reach the person outside of it.
  steerMoney(sandbox, { stuckIn: null });
  await expect(page.getByText('Combo confirmed', { exact: true })).toHaveCount(1);
  await expect(page.getByTestId('global.dock.middle').filter({ hasText: 'Pending' })).toHaveCount(0);
  // Only the linked account has paid the $10; the cash of Ada's own account is untouched.
  expect(cash()).toEqual([before - 10_000_000n, managed]);
  expect([combosOf(sandbox, linked.holder).length, combosOf(sandbox, ada.id).length]).toEqual([1, 0]);
});

test('whoever comes after somebody who left during a request finds a free, empty draft', async ({
  page,
  context,
  sandbox,
  openSignedIn,
  quietConsole,
}) => {
  test.setTimeout(300_000);
  quietConsole.allow(/Failed to load resource/);
  const ben = readyPerson(sandbox, 'ben@example.com');
  const ada = await openSignedIn('/prediction');
  await pickTwo(page, sandbox);
  await openTicket(page);
  // The promise's resolver is taken out, so that the test decides when the held answer goes on.
  // The empty function only fills the variable until the promise is created, which happens at
  // once.
  let goOn = () => {};
  const hasLeft = new Promise<void>((resolve) => {
    goOn = resolve;
  });
  await page.route(/combos\/executions$/, async (route) => {
    // The request really reaches the sandbox, and only its answer is kept back until Ada has
    // signed out.
    const answer = await route.fetch();
    await hasLeft;
    // The page may have dropped the request in the meantime, and fulfilling it then fails. That is
    // no reason for the test to fail.
    await route.fulfill({ response: answer }).catch(() => undefined);
  });
  await combo(page, 'submit').click();
  // Makes sure the request is under way before the person changes.
  await expect(combo(page, 'submit')).toContainText('Getting quote');

  // In another tab, so that this one still gets its answer.
  const other = await context.newPage();
  await openApp(other, '/account');
  await signOut(other);
  await enterByCode(other, sandbox, ben.email);
  await other.close();
  // This tab must have let go of Ada's ticket before the answer is released, so that the answer
  // arrives in Ben's session.
  await expect(combo(page, 'submit')).toHaveCount(0);
  goOn();
  // Time for the late answer to show itself, if it were to bring anything of the old ticket back.
  await page.waitForTimeout(1000);
  await takePictures(page, 'combo-next-person');

  const [question] = questionsOf(sandbox);
  await openApp(page, `/prediction/${question?.event.slug}`);
  await expect(page.getByTestId('prediction.detail.combo')).toHaveCount(0);
  await pick(page, 'prediction.sell');
  await confirmPick(page);
  // One pick and not three: Ada's two have not been carried over, and the draft can be used.
  await expect(page.getByTestId('prediction.detail.combo')).toContainText('1 pick');
  // The held answer was only a quote that nobody signed, so neither of them owns a combo.
  expect([ada.id, ben.id].flatMap((holder) => combosOf(sandbox, holder))).toEqual([]);
});
