import { defineState, type Sandbox } from '../../sandbox.ts';

/**
 * How money moves go from now on, for tests and for people who want to see a screen's rarer states.
 * `POST /sandbox/money` with any of these fields sets them in a browser test.
 */
export interface Steering {
  /** How long each stage takes. */
  stageMs: number;
  /** How long a prepared purchase can be executed. */
  preparationMs: number;
  /** How long a quote for a combo holds, if a purchase could be executed as long. */
  quoteMs: number;
  /** Purchases, cash-outs and combos come this far and no further, until this is cleared. */
  stuckIn: string | null;
  /** The state in which purchases and cash-outs end instead of succeeding. */
  endsIn: string | null;
  /** Purchases are prepared, and combos quoted, for another outcome, amount or wallet than was asked for. */
  misprepares: (typeof MISPREPARATIONS)[number] | null;
}

export const MISPREPARATIONS = ['outcome', 'amount', 'wallet'] as const;

const usual = (): Steering => ({
  stageMs: 1500,
  preparationMs: 60_000,
  quoteMs: 5000,
  stuckIn: null,
  endsIn: null,
  misprepares: null,
});

export const steering = defineState(usual);

export function steerMoney(sandbox: Sandbox, wishes: Partial<Steering>): void {
  Object.assign(steering(sandbox), wishes);
}

export const stopSteering = (sandbox: Sandbox): void => steerMoney(sandbox, usual());

type MoneyChange = { personId: string; id: string } & (
  | { kind: 'purchase' | 'cashOut'; revision: number }
  | { kind: 'bridge'; status: string }
);
type Listener = (change: MoneyChange) => void;
const listeners = defineState(() => new Set<Listener>());

/** Tells of every new revision of a purchase or cash-out, and every new status of a bridge, for the live sockets. Returns a function that ends it. */
export function subscribeToMoney(sandbox: Sandbox, listener: Listener): () => void {
  listeners(sandbox).add(listener);
  return () => {
    listeners(sandbox).delete(listener);
  };
}

export const tellMoney = (sandbox: Sandbox, change: MoneyChange): void => {
  for (const listener of listeners(sandbox)) listener(change);
};
