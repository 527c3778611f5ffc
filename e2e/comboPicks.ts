import type { Page } from '@playwright/test';
import type { Sandbox } from '../sandbox/sandbox.ts';
import { DAY, type WorldMarket } from '../sandbox/world/markets/catalogue/worldModel.ts';
import { comboEligibility } from '../sandbox/world/markets/unified.ts';
import { allEvents, isTrading, quoteOf } from '../sandbox/world/markets/world.ts';
import { expect, newest, openApp, pressUntil } from './app.ts';
import { seeAll } from './slide.ts';

export const combo = (page: Page, id: string) => page.getByTestId(`combo.${id}`).filter({ visible: true });
export const comboMode = (page: Page, id: string) => page.getByTestId(`prediction.comboMode.${id}`);

export const canCombine = (sandbox: Sandbox, market: WorldMarket) =>
  comboEligibility(sandbox, market).state === 'eligible';

/** Questions with an open end, answered by Yes or No, that combos take. */
export function questionsOf(sandbox: Sandbox): WorldMarket[] {
  return allEvents(sandbox)
    .filter(({ platform, odds, endsAt }) => {
      const isLasting = endsAt > sandbox.now() + DAY;
      return platform === 'polymarket' && odds.kind === 'single' && isLasting;
    })
    .flatMap(({ markets }) => markets)
    .filter((market) => {
      const isOpen = isTrading(sandbox, market) && Math.abs(quoteOf(sandbox, market).price - 0.5) < 0.3;
      return isOpen && market.outcomes[1] === 'No' && canCombine(sandbox, market);
    });
}

/** Presses a price, and adds what it stands for to the combo. */
export async function pick(page: Page, price: string) {
  await pressUntil(page.getByTestId(price).first(), comboMode(page, 'combo'));
  await comboMode(page, 'combo').click();
  await expect(comboMode(page, 'action')).toHaveText('Add to Combo');
}
export async function confirmPick(page: Page) {
  await comboMode(page, 'action').click();
  await expect(comboMode(page, 'action')).toHaveCount(0);
}

/** Picks "No" on the pages of two markets, and then stands on the tab where the dock has the combo. */
export async function pickTwo(page: Page, sandbox: Sandbox) {
  for (const { event } of questionsOf(sandbox).slice(0, 2)) {
    await openApp(page, `/prediction/${event.slug}`);
    await pick(page, 'prediction.sell');
    await confirmPick(page);
  }
  await openApp(page, '/prediction');
  await expect(newest(page, 'global.dock.middle')).toContainText('2 picks');
}

/** Opens the ticket with a stake of $10. */
export async function openTicket(page: Page) {
  await pressUntil(newest(page, 'global.dock.middle'), combo(page, 'preset.10'));
  await combo(page, 'preset.10').click();
  // The estimate comes a moment later, and may need more room than there is.
  await expect(async () => {
    await seeAll(page);
    await expect(combo(page, 'submit')).not.toHaveAttribute('aria-disabled', 'true', { timeout: 2000 });
  }).toPass();
}
