import { defineState, type Sandbox } from '../../sandbox.ts';
import type { WorldMarket } from '../markets/catalogue/worldModel.ts';

/** Outcomes whose trading the exchange has stopped. Their books still show, and every order is refused. */
const halted = defineState(() => new Set<WorldMarket>());

export function haltOutcome(sandbox: Sandbox, market: WorldMarket, isHalted = true): void {
  if (isHalted) halted(sandbox).add(market);
  else halted(sandbox).delete(market);
}

export const isHalted = (sandbox: Sandbox, market: WorldMarket): boolean => halted(sandbox).has(market);
