import { defineState, type Sandbox } from '../../sandbox.ts';
import { isSaidOtherwise } from '../forms.ts';

/**
 * What honest services do with money on an ordinary day: they charge, round, let quotes run out and mine late. Each habit is met by
 * chance, as other forms are (`FORMS=1` always, `FORMS=0` never). A new one is a line here, and asked for where it happens.
 */
export const HABITS = [
  // The chains
  'approval-mined-late',
  'own-node-behind',
  'closes-what-it-empties',
  // Cash-outs
  'exchange-fee-on-top',
  'exchange-sends-assets',
  'bridge-keeps-a-part',
  'asks-for-the-signature-anew',
  'lets-the-quote-run-out',
  'payout-in-whole-cents',
  'pays-out-from-25',
  // The bridge
  'bridge-fee-on-top',
  'bridge-delivers-less',
  'bridge-price-moves',
  'bridge-resets-approvals',
  'bridge-approves-without-end',
  'bridge-names-its-request',
  'bridge-takes-coins-by-call',
  'bridge-insists-on-its-nonce',
  'bridge-quotes-in-version-3',
  'bridge-uses-older-contracts',
  'bridge-sends-dollars',
  'bridge-swaps-by-program',
  // Purchases
  'takes-a-fee-by-price',
  'moves-whole-cents',
  'keeps-a-transfer-reserve',
  'moves-cash-for-a-share',
  'refuses-dear-moves',
  'keeps-below-the-highest-price',
  'expects-only-what-is-on-offer',
  // Hyperliquid
  'lists-fee-approvals-late',
  // Purchases on Hyperliquid
  'counts-spot-only',
  'bridge-takes-by-contract',
  // Orders for outcomes that fill at once
  'prices-move-on-the-way',
  // Orders on Polymarket
  'takes-a-fee-of-orders',
  'sells-new-shares-later',
  'repeats-its-refusals',
  'missing-order-is-null',
  'missing-order-is-nothing',
  'missing-order-is-a-bad-request',
  'trade-fails-at-first',
  'failed-try-told-late',
  // Card payments
  'card-fees-rounded-apart',
  'card-fee-on-top',
  'network-fee-in-coins',
  'card-fees-not-all-listed',
  'card-says-paid-at-last',
  // Rewards
  'bonus-paid-later',
  // Combos
  'combo-shares-to-the-nearest',
  'new-combo-found-later',
  // Winnings
  'collection-fee-in-shares',
  'safe-mined-late',
  'collects-by-itself',
  // Setting up trading on Polymarket
  'approves-an-unknown-contract',
  'asks-for-older-approvals',
  'tells-only-the-hash-of-approvals',
  'confirms-approvals-later',
  // Cash that leaves Polymarket
  'cash-leaves-as-dollars',
  // The venue's relayer
  'new-wallet-known-later',
  'wallet-busy-at-first',
  'relayer-quoted-in-details',
  'safe-takes-one-at-a-time',
  // Nodes
  'node-lists-few-blocks',
  // Previews of orders
  'preview-without-end',
  'preview-runs-out-soon',
] as const;
export type Habit = (typeof HABITS)[number];

/** They take more time than most tests have. */
export const SLOW_HABITS: readonly Habit[] = [
  'new-wallet-known-later',
  'wallet-busy-at-first',
  'confirms-approvals-later',
  'sells-new-shares-later',
];

/**
 * They ask for a press that most tests don't make, or for too much time, or belong to earlier days: only who steers habits meets
 * them.
 */
const NEVER_BY_CHANCE: readonly Habit[] = [
  'approves-an-unknown-contract',
  'asks-for-older-approvals',
  'lets-the-quote-run-out',
  'refuses-dear-moves',
  ...SLOW_HABITS,
];
export const CHANCE_HABITS = HABITS.filter((habit) => !NEVER_BY_CHANCE.includes(habit));

interface Habits {
  steered?: readonly Habit[] | undefined;
  met: Set<Habit>;
}
const habitsOf = defineState((): Habits => ({ met: new Set() }));

/** From now on these habits are always met, and no others. Without a list, chance decides again. */
export function steerHabits(sandbox: Sandbox, habits?: readonly Habit[]): void {
  habitsOf(sandbox).steered = habits;
}

/** `id` names what it befalls, such as the person and the amount: the next time it is the same. */
export function hasHabit(sandbox: Sandbox, habit: Habit, id: string): boolean {
  const { steered, met } = habitsOf(sandbox);
  const isByChance = CHANCE_HABITS.includes(habit) && isSaidOtherwise(id, habit);
  const isMet = steered?.includes(habit) ?? isByChance;
  if (isMet) met.add(habit);
  return isMet;
}

/** What somebody has met so far. */
export const metHabits = (sandbox: Sandbox): readonly Habit[] => [...habitsOf(sandbox).met];
