import { defineState, type Sandbox } from '../../sandbox.ts';
import { payoutOf } from '../markets/quotes.ts';
import { resolutionOf } from '../markets/world.ts';
import { type Position, positionsOf } from './venueAccount.ts';

/** What the venue's lists tell of an account. They hear of a trade or a payout a moment later than the chain. */

export const LISTED_AFTER_MS = 1000;

/** Of what the venue pays by itself, they hear so much later still. */
export const LISTED_LATER_MS = 120_000;

interface ListSteering {
  /** How long a trade or a payout takes to be listed. */
  lagMs: number;
  /** Where bets are that were lost and have not been cleared away: nobody comes to collect them. */
  lostIn: 'held' | 'closed' | 'both';
  /** How long after its verdict a market is called resolved. The venue may have paid by then. */
  resolvedAfterMs: number;
}

export const USUAL_LISTS: ListSteering = { lagMs: LISTED_AFTER_MS, lostIn: 'held', resolvedAfterMs: 0 };

const steering = defineState(() => ({ ...USUAL_LISTS, steeredAt: 0 }));

/** What they have heard of by now, they go on telling. */
export function steerLists(sandbox: Sandbox, wishes: Partial<ListSteering>): void {
  Object.assign(steering(sandbox), wishes, { steeredAt: sandbox.now() - LISTED_AFTER_MS });
}

/** What happened up to then, the lists have heard of. */
export function heardUntil(sandbox: Sandbox): number {
  const { lagMs, steeredAt } = steering(sandbox);
  return Math.max(sandbox.now() - lagMs, steeredAt);
}

const listedOf = (sandbox: Sandbox, holder: string): Position[] =>
  positionsOf(sandbox, holder, heardUntil(sandbox));

/** Whether the lists call the market of a position resolved. */
export function isRedeemable(sandbox: Sandbox, { place }: Pick<Position, 'place'>): boolean {
  const resolution = resolutionOf(sandbox, place.market);
  return resolution !== undefined && resolution.at + steering(sandbox).resolvedAfterMs <= sandbox.now();
}

function isLost(sandbox: Sandbox, { place, shares }: Position): boolean {
  const resolution = shares > 0 && resolutionOf(sandbox, place.market);
  return resolution ? payoutOf(resolution, place.outcome) === 0 : false;
}

export function listHeld(sandbox: Sandbox, holder: string): Position[] {
  const hasLost = steering(sandbox).lostIn !== 'closed';
  return listedOf(sandbox, holder).filter(
    (position) => position.shares > 0 && (hasLost || !isLost(sandbox, position)),
  );
}

/** Sales leave less than this: the held positions go on naming it. */
const SOLD = 0.01;

/** The latest first. */
export function listClosed(sandbox: Sandbox, holder: string): Position[] {
  const hasLost = steering(sandbox).lostIn !== 'held';
  return listedOf(sandbox, holder)
    .flatMap((position) => {
      if (position.shares < SOLD) return position;
      if (!hasLost || !isLost(sandbox, position)) return [];
      const lastAt = resolutionOf(sandbox, position.place.market)?.at ?? position.lastAt;
      return { ...position, realized: position.realized - position.cost, lastAt };
    })
    .sort((one, other) => other.lastAt - one.lastAt);
}
