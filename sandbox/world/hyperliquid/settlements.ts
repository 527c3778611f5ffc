import { defineState, type Sandbox } from '../../sandbox.ts';
import { SPLIT_OUTCOME } from '../markets/catalogue/hip4.ts';
import type { WorldMarket } from '../markets/catalogue/worldModel.ts';
import { resolutionOf, settleMarket } from '../markets/world.ts';
import { ONE } from './amounts.ts';

/** The verdicts of the world know one winner only; here a payout can be shared. By outcome id, what YES gets. */
const splits = defineState(() => new Map([[SPLIT_OUTCOME, ONE / 2n]]));

export interface Settlement {
  /** What one share of YES is paid; NO gets the rest of a dollar. */
  toYes: bigint;
  at: number;
}

export function settlementOf(sandbox: Sandbox, market: WorldMarket): Settlement | undefined {
  const resolution = resolutionOf(sandbox, market);
  if (!resolution) return undefined;
  const { winner, at } = resolution;
  return { toYes: splits(sandbox).get(market.outcomeId ?? -1) ?? (winner === 0 ? ONE : 0n), at };
}

/** Decides an outcome by hand, now. */
export function settleOutcome(sandbox: Sandbox, market: WorldMarket, toYes: bigint): void {
  if (market.outcomeId !== undefined) splits(sandbox).set(market.outcomeId, toYes);
  settleMarket(sandbox, market, toYes * 2n >= ONE ? 0 : 1);
}
