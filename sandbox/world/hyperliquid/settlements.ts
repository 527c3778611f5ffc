import { defineState, type Sandbox } from '../../sandbox.ts';
import { SPLIT_OUTCOME } from '../markets/catalogue/hip4.ts';
import type { WorldMarket } from '../markets/catalogue/worldModel.ts';
import { chancesAt } from '../markets/odds.ts';
import { resolutionOf, settleMarket } from '../markets/world.ts';
import { ONE, units } from './amounts.ts';

/** The verdicts of the world know one winner only; here a payout can be shared. By outcome id, what YES gets. */
const splits = defineState(() => new Map([[SPLIT_OUTCOME, ONE / 2n]]));

export interface Settlement {
  /** What one share of YES is paid; NO gets the rest of a dollar. */
  toYes: bigint;
  at: number;
}

/** A market on where a price ends pays by how far it came; unless somebody decided it before its end. */
function partAtEnd({ event }: WorldMarket, decidedAt: number): bigint | undefined {
  if (event.odds.kind !== 'between' || decidedAt < event.endsAt) return undefined;
  return units((chancesAt(event, event.endsAt)[0] ?? 0).toFixed(4));
}

export function settlementOf(sandbox: Sandbox, market: WorldMarket): Settlement | undefined {
  const resolution = resolutionOf(sandbox, market);
  if (!resolution) return undefined;
  const { winner, at } = resolution;
  const toWinner = winner === 0 ? ONE : 0n;
  return { toYes: splits(sandbox).get(market.outcomeId ?? -1) ?? partAtEnd(market, at) ?? toWinner, at };
}

/** Decides an outcome by hand, now. Of a question's outcomes only one pays a whole dollar. */
export function settleOutcome(sandbox: Sandbox, market: WorldMarket, toYes: bigint): void {
  if (market.outcomeId !== undefined) splits(sandbox).set(market.outcomeId, toYes);
  settleMarket(sandbox, market, toYes * 2n >= ONE ? 0 : 1);
  if (toYes !== ONE) return;
  for (const rival of market.event.markets) {
    if (rival !== market && !resolutionOf(sandbox, rival)) settleMarket(sandbox, rival, 1);
  }
}
