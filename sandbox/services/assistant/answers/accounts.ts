/*
 * Gathers what one person holds on the venue, over their own account and each linked one. The
 * reads of positions and combos first let the venue settle or advance what is due, then collect
 * the records per holder. Positions in the same outcome are merged into one, while combos and
 * orders stay separate per account. Worth is shares times the current price, and that figure
 * drives both the sorting and the test for something to claim.
 */
import type { Sandbox } from '../../../sandbox.ts';
import { quoteOf, resolutionOf, type TokenPlace } from '../../../world/markets/world.ts';
import type { Person } from '../../../world/people/people.ts';
import { advanceCombos } from '../../../world/venue/comboExecutions.ts';
import { balanceOfCombo, combosOf, type HeldCombo } from '../../../world/venue/heldCombos.ts';
import { linkedAccountsOf } from '../../../world/venue/linkedAccounts.ts';
import { payDueRedemptions } from '../../../world/venue/redemptions.ts';
import { type Order, type Position, positionsOf, venueAccountOf } from '../../../world/venue/venueAccount.ts';

/** What somebody has on the venue, in the account that the app manages and in those they linked. */

const holdersOf = (sandbox: Sandbox, { id }: Person): string[] => [
  id,
  ...linkedAccountsOf(sandbox, id).map(({ holder }) => holder),
];

/** Every outcome they ever held, over all accounts. Nothing is left of what was sold. */
export function ownPositions(sandbox: Sandbox, person: Person): Position[] {
  // Has to run before the positions are read, so that the list shows the state after payouts that
  // are due.
  payDueRedemptions(sandbox);
  const positions = new Map<string, Position>();
  for (const position of holdersOf(sandbox, person).flatMap((holder) => positionsOf(sandbox, holder))) {
    const same = positions.get(position.tokenId);
    // The same outcome held in two accounts becomes one entry: 10 shares for $4 and 5 for $3 give
    // 15 for $7.
    if (same) {
      same.shares += position.shares;
      same.cost += position.cost;
    } else positions.set(position.tokenId, position);
  }
  // Highest worth first. A position without shares is worth 0, so it does not outrank one that has
  // value.
  return [...positions.values()].sort((one, other) => worthOf(sandbox, other) - worthOf(sandbox, one));
}

export const openPositions = (sandbox: Sandbox, person: Person): Position[] =>
  ownPositions(sandbox, person).filter(({ shares }) => shares > 0);

export function ownCombos(sandbox: Sandbox, person: Person): HeldCombo[] {
  // Moves pending combos on before they are read, as a purchase or sale may be due by now.
  advanceCombos(sandbox);
  return holdersOf(sandbox, person).flatMap((holder) => combosOf(sandbox, holder));
}

export const openCombos = (sandbox: Sandbox, person: Person): HeldCombo[] =>
  ownCombos(sandbox, person).filter((combo) => balanceOfCombo(combo).shares > 0n);

/**
 * Orders of any status come back, since nothing here filters for live ones.
 */
export const ownOrders = (sandbox: Sandbox, person: Person): Order[] =>
  holdersOf(sandbox, person).flatMap((holder) => venueAccountOf(sandbox, holder).orders);

/** What a share of the outcome costs now. */
export function priceOf(sandbox: Sandbox, { market, outcome }: TokenPlace): number {
  // The quote is the price of outcome 0, and outcome 1 costs the rest up to 1. Rounding to four
  // places removes floating-point residue: 1 - 0.9 gives 0.09999999999999998 and comes out as 0.1.
  const { price } = quoteOf(sandbox, market);
  return Number((outcome === 0 ? price : 1 - price).toFixed(4));
}

export const worthOf = (sandbox: Sandbox, { place, shares }: Position): number =>
  shares * priceOf(sandbox, place);

/** Decided, with something to pay out. */
export const isClaimable = (sandbox: Sandbox, position: Position): boolean =>
  resolutionOf(sandbox, position.place.market) !== undefined && worthOf(sandbox, position) > 0;
