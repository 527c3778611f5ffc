import { noteOwner } from '@/core/session/owner';
import { OrderInProgressError } from '../orderErrors';
import { askedFor, hasJustEnded, lookUpOrder } from './followOrders';
import { readOpenOrders } from './openOrders';
import { isSameOrder, type OrderTerms } from './sameOrder';
import { describeMissingOrder } from './tellOrderEnd';

/** If nobody who is asked can tell for so long, the person decides. */
const LONGEST_BLOCK_MS = 600_000;

const repeatable = new Set<string>();

/** For somebody who knows what became of an order, and may want the same once more. */
export const allowRepeat = (orderId: string): void => void repeatable.add(orderId);

/** Fails while the same order is out and the person hasn't heard what became of it: they could pay twice. */
export async function refuseRepeat(order: OrderTerms): Promise<void> {
  if (hasJustEnded(order)) throw new OrderInProgressError({ hasJustEnded: true });
  const open = readOpenOrders(noteOwner().subject ?? '').find(
    (one) => !repeatable.has(one.orderId) && isSameOrder(one, order),
  );
  if (!open) return;
  // Asked at once: the sooner it is known, the sooner the person hears it and is free.
  const lookUp = lookUpOrder(open);
  if (askedFor(open.orderId) > LONGEST_BLOCK_MS) {
    const { answer, end } = (await lookUp) ?? {};
    if (!answer && !end) return;
    if (end === 'missing') throw new Error(describeMissingOrder());
  }
  throw new OrderInProgressError();
}
