import * as v from 'valibot';
import { parseJson } from '@/core/records';
import { FilledText } from '@/core/schemas';
import { noteOwner } from '@/core/session/owner';
import { personHome } from '@/core/stores/homes';
import type { UpOrDownPosition } from './roundPositions';

/**
 * The one order whose outcome is open. It is saved before it leaves, so that after a lost answer or a restart the
 * person is not offered the same bet again before its outcome is known.
 */

const STORAGE_KEY = 'nuvra:up-or-down:pending-order:v1';
const LIFETIME_MS = 600_000;
/** From then on, the person is asked to look at their orders. */
const DEADLINE_MS = 20_000;

const FiniteNumber = v.pipe(v.number(), v.finite());
const Side = v.picklist(['UP', 'DOWN']);
const OutcomeIndex = v.picklist([0, 1]);

const Position: v.GenericSchema<unknown, UpOrDownPosition> = v.object({
  side: Side,
  tokenId: FilledText,
  marketSlug: FilledText,
  conditionId: FilledText,
  outcomeIndex: OutcomeIndex,
  redeemable: v.boolean(),
  negativeRisk: v.exactOptional(v.boolean()),
  shares: v.pipe(FiniteNumber, v.gtValue(0)),
  costBasis: FiniteNumber,
  entryPrice: FiniteNumber,
});

const PendingOrder = v.pipe(
  v.object({
    /** Whose order it is. Account ids don't tell: the managed account's is the same for everybody. */
    personId: FilledText,
    accountId: FilledText,
    action: v.optional(v.picklist(['BUY', 'SELL']), 'BUY'),
    slug: FilledText,
    conditionId: FilledText,
    tokenId: FilledText,
    outcomeIndex: OutcomeIndex,
    side: Side,
    idempotencyKey: v.string(),
    /** The hash of the signed order, by which the venue knows it. */
    orderId: v.string(),
    /** Milliseconds. */
    submittedAt: FiniteNumber,
    deadlineAt: FiniteNumber,
    /** The stake in dollars; 0 for a sale. */
    amount: FiniteNumber,
    requestedShares: FiniteNumber,
    requestedNotionalUsd: FiniteNumber,
    /** Shares held before the order; null when that was not known. */
    baselineShares: v.nullable(FiniteNumber),
    baselinePosition: v.optional(Position),
  }),
  v.check(
    ({ action, baselinePosition: held, tokenId, side }) =>
      action === 'BUY' || (held?.tokenId === tokenId && held.side === side),
  ),
);
export type PendingUpOrDownOrder = v.InferOutput<typeof PendingOrder>;

export const startPendingPeriod = (submittedAt = Date.now()) => ({
  submittedAt,
  deadlineAt: submittedAt + DEADLINE_MS,
});

/** Throws when the device can't keep it. Then the order must not leave. */
export const savePendingUpOrDownOrder = (order: PendingUpOrDownOrder): Promise<void> =>
  personHome.async.setItem(STORAGE_KEY, JSON.stringify(order));

export const clearPendingUpOrDownOrder = (): Promise<void> => personHome.async.removeItem(STORAGE_KEY);

/** The order that the signed-in person left open. Never fails: what can't be read is none. */
export async function loadPendingUpOrDownOrder(): Promise<PendingUpOrDownOrder | null> {
  const owner = noteOwner();
  try {
    const read = v.safeParse(PendingOrder, parseJson((await personHome.async.getItem(STORAGE_KEY)) ?? ''));
    if (!read.success || !owner.isCurrent() || read.output.personId !== owner.subject) return null;
    if (Date.now() - read.output.submittedAt <= LIFETIME_MS) return read.output;
    await clearPendingUpOrDownOrder();
  } catch {
    // As if there were none.
  }
  return null;
}
