import type { Page } from '@playwright/test';
import type { Sandbox } from '../sandbox/sandbox.ts';
import type { WorldMarket } from '../sandbox/world/markets/catalogue/worldModel.ts';
import type { WorldGame } from '../sandbox/world/markets/scoreboard.ts';
import { comboEligibility } from '../sandbox/world/markets/unified.ts';
import { allEvents, isTrading, quoteOf } from '../sandbox/world/markets/world.ts';
import { steerMoney } from '../sandbox/world/money/steering.ts';
import { removeComboLeg } from '../sandbox/world/venue/comboLegs.ts';
import { combosOf } from '../sandbox/world/venue/heldCombos.ts';
import { venueCashOf } from '../sandbox/world/venue/venueAccount.ts';
import { expect, openApp, pressUntil, takePictures, test } from './app.ts';
import { begin, marketOf } from './games.ts';

test.use({ viewport: { width: 360, height: 740 } });

const combo = (page: Page, id: string) => page.getByTestId(`combo.${id}`).filter({ visible: true });
const mode = (page: Page, id: string) => page.getByTestId(`prediction.comboMode.${id}`);
const leg = (page: Page) => page.getByTestId('prediction.comboTicket.leg').filter({ visible: true });
const visible = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true }).last();

const canCombine = (sandbox: Sandbox, market: WorldMarket) =>
  comboEligibility(sandbox, market).state === 'eligible';

/** Who wins a game, as its page offers it and combos take it. */
function winnersOf(sandbox: Sandbox, game: WorldGame): string[] {
  const { home, away } = game.plan;
  const questions = { home: `Will ${home} win`, draw: 'end in a draw?', away: `Will ${away} win` };
  return Object.entries(questions).flatMap(([winner, words]) =>
    canCombine(sandbox, marketOf(game, words)) ? winner : [],
  );
}

/** Questions with an open end, answered by Yes or No, that combos take. */
function questionsOf(sandbox: Sandbox): WorldMarket[] {
  return allEvents(sandbox)
    .filter(({ platform, odds, endsAt }) => {
      const isLasting = endsAt > sandbox.now() + 86_400_000;
      return platform === 'polymarket' && odds.kind === 'single' && isLasting;
    })
    .flatMap(({ markets }) => markets)
    .filter((market) => {
      const isOpen = isTrading(sandbox, market) && Math.abs(quoteOf(sandbox, market).price - 0.5) < 0.3;
      return isOpen && market.outcomes[1] === 'No' && canCombine(sandbox, market);
    });
}

/** Presses a price, and adds what it stands for to the combo. */
async function pick(page: Page, price: string) {
  await pressUntil(page.getByTestId(price).first(), mode(page, 'combo'));
  await mode(page, 'combo').click();
  await expect(mode(page, 'action')).toHaveText('Add to Combo');
}
async function confirmPick(page: Page) {
  await mode(page, 'action').click();
  await expect(mode(page, 'action')).toHaveCount(0);
}

test('picks from a game and a market become one ticket, which pays what it showed', async ({
  page,
  sandbox,
  openSignedIn,
}) => {
  test.setTimeout(300_000);
  const game = begin(sandbox, 'soccer');
  const [winner] = winnersOf(sandbox, game);
  const [question] = questionsOf(sandbox);
  if (!winner || !question) throw new Error('There is nothing to combine');
  const { id } = await openSignedIn(`/sports/game/${game.plan.gameId}`);

  await pressUntil(page.getByTestId(`sports.winner.${winner}`), mode(page, 'combo'));
  await takePictures(page, 'combo-switch');
  await pick(page, `sports.winner.${winner}`);
  await takePictures(page, 'combo-first');
  await confirmPick(page);
  await expect(page.getByTestId('sports.game.comboDock')).toContainText('1 pick');
  await takePictures(page, 'combo-game-dock');
  await page.getByTestId('sports.game.comboDock').click();
  await expect(combo(page, 'pickCount')).toHaveText('1 of 2');
  await takePictures(page, 'combo-one-pick');
  await combo(page, 'close').click();

  // "No" first, then the other side instead.
  await openApp(page, `/prediction/${question.event.slug}`);
  await pick(page, 'prediction.sell');
  await takePictures(page, 'combo-second');
  await confirmPick(page);
  await expect(page.getByTestId('prediction.detail.combo')).toContainText('2 picks');
  await pressUntil(page.getByTestId('prediction.sell').first(), mode(page, 'message'));
  await expect(mode(page, 'message')).toHaveText('This pick is already in your combo.');
  await page.getByTestId('input-action.side.YES').click();
  await expect(mode(page, 'message')).toContainText('You already picked No');
  await takePictures(page, 'combo-swap');
  await mode(page, 'action').click();
  await expect(mode(page, 'action')).toHaveCount(0);

  await openApp(page, '/prediction');
  await expect(visible(page, 'global.dock.middle')).toContainText('2 picks');
  await takePictures(page, 'combo-dock');
  await pressUntil(visible(page, 'global.dock.middle'), combo(page, 'stake'));
  await expect(leg(page)).toHaveCount(2);
  await expect(leg(page).last()).toContainText('Yes');
  await expect(leg(page).first()).toContainText(/ to win|Draw/);
  await expect(combo(page, 'odds')).toHaveText(/^[\d.]+x$/);
  await takePictures(page, 'combo-review');
  await combo(page, 'stake').click();
  await page.keyboard.type('10');
  await takePictures(page, 'combo-typing');

  const before = venueCashOf(sandbox, id).total;
  const submit = combo(page, 'submit');
  await submit.click();
  await expect(submit).toContainText('Sign quote');
  await expect(combo(page, 'status')).toHaveText(/^Quote expires in \d+s$/);
  const quoted = await combo(page, 'toWin').innerText();
  expect(quoted).toMatch(/^\$[\d,]+\.\d\d$/);
  await takePictures(page, 'combo-quote');

  await combo(page, 'close').click();
  await expect(visible(page, 'global.dock.middle')).toContainText('Pending');
  await pressUntil(visible(page, 'global.dock.middle'), combo(page, 'stake'));
  await expect(combo(page, 'stake.amount')).toHaveText('$10');
  await expect(combo(page, 'toWin')).toHaveText(quoted);
  expect(venueCashOf(sandbox, id).total).toBe(before);

  steerMoney(sandbox, { stageMs: 300 });
  const told = page.getByText('Combo confirmed', { exact: true });
  await submit.click();
  await expect(told).toHaveCount(1);
  await expect(combo(page, 'empty')).toBeVisible();
  await takePictures(page, 'combo-confirmed');
  expect(before - venueCashOf(sandbox, id).total).toBe(10_000_000n);
  const [held] = combosOf(sandbox, id);
  const payout = Number(held?.entries[0]?.shares) / 1e6;
  expect(quoted).toBe(`$${payout.toFixed(2)}`);
  await expect(told).toHaveCount(0);

  await combo(page, 'continueBrowsing').click();
  await expect(page).toHaveURL(/\/prediction$/);
  await openApp(page, '/prediction/positions');
  await expect(told).toHaveCount(0);
  await pressUntil(visible(page, 'scoreboard.row.open'), visible(page, 'position-sheet'));
  await expect(visible(page, 'position-sheet')).toContainText(quoted);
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
  const game = begin(sandbox, 'soccer');
  const winners = winnersOf(sandbox, game);
  if (!first || !second || winners.length < 2) throw new Error('There is nothing to combine');
  const { id } = await openSignedIn(`/sports/game/${game.plan.gameId}`);
  const before = venueCashOf(sandbox, id).total;
  const submit = combo(page, 'submit');

  for (const winner of winners.slice(0, 2)) {
    await pick(page, `sports.winner.${winner}`);
    await confirmPick(page);
  }
  await page.getByTestId('sports.game.comboDock').click();
  await combo(page, 'preset.10').click();
  await expect(combo(page, 'notice')).toContainText('Two picks of the same game cannot be combined.');
  await expect(submit).toHaveAttribute('aria-disabled', 'true');
  await takePictures(page, 'combo-clash');
  await page.getByTestId('prediction.comboTicket.remove').last().click();
  await expect(combo(page, 'pickCount')).toHaveText('1 of 2');
  await combo(page, 'close').click();

  await openApp(page, `/prediction/${first.event.slug}`);
  await pick(page, 'prediction.sell');
  await confirmPick(page);
  await page.getByTestId('prediction.detail.combo').click();
  await combo(page, 'stake').click();
  await page.keyboard.type('0.99');
  await expect(combo(page, 'stake.problem')).toHaveText('Minimum Combo stake is $1.');
  await expect(submit).toHaveAttribute('aria-disabled', 'true');
  await takePictures(page, 'combo-too-little');

  // It leaves combos only now: the request for a quote finds out.
  await combo(page, 'preset.10').click();
  await expect(submit).not.toHaveAttribute('aria-disabled', 'true');
  removeComboLeg(sandbox, first.conditionId);
  await submit.click();
  await expect(leg(page).last()).toContainText('This market has left Combos.');
  await expect(submit).toHaveAttribute('aria-disabled', 'true');
  await takePictures(page, 'combo-removed');
  await page.getByTestId('prediction.comboTicket.replace').last().click();
  await expect(page).toHaveURL(new RegExp(`/prediction/${first.event.slug}$`));
  expect([venueCashOf(sandbox, id).total, combosOf(sandbox, id)]).toEqual([before, []]);
});
