import * as v from 'valibot';
import { FilledText, maybe, validItems } from '@/core/schemas';
import { createFastPendingMoneyStore } from '@/core/stores/pendingMoney';
import { translate } from '@/core/translate';
import { isSameOrder } from './sameOrder';

/**
 * The orders that may have left without an answer, by person. Each is written down before it leaves, and stays until
 * the person has been told what became of it, whatever happens to the app meanwhile.
 */

const Amount = v.pipe(v.number(), v.finite());

const SentOrder = v.object({
  orderId: FilledText,
  accountId: FilledText,
  platform: FilledText,
  /** The condition id, where it is known. */
  marketId: v.string(),
  tokenId: v.string(),
  /** 0 buys, 1 sells. */
  side: v.picklist([0, 1]),
  strategy: v.picklist(['MARKET', 'LIMIT']),
  size: Amount,
  price: Amount,
  /** Of a limit order: it fills at once, or its screen has filled in the price. Another time it has another one. */
  isAtMarket: maybe(v.boolean()),
  /** The person has sent the same again, without waiting for news of this one. */
  isRepeated: maybe(v.boolean()),
  /** Milliseconds, by the server's clock. */
  sentAt: Amount,
  /** How many shares of the outcome the account had on the chain, if that was known. */
  sharesBefore: maybe(Amount),
  /** As its screen named them, where nobody can be asked for the names later. */
  marketTitle: maybe(v.string()),
  outcomeLabel: maybe(v.string()),
});
export type SentOrder = v.InferOutput<typeof SentOrder>;

const saved = createFastPendingMoneyStore<SentOrder[]>({
  name: 'open orders',
  key: (personId) => `nuvra:open-orders:v1:${personId}`,
  schema: validItems(SentOrder),
  // Nothing is ever sent again from here.
  whenDamaged: [],
});

export const readOpenOrders = (personId: string): readonly SentOrder[] => saved.read(personId) ?? [];

const withoutOrder = (orders: readonly SentOrder[] = [], orderId: string) =>
  orders.filter((order) => order.orderId !== orderId);

/** Throws when the device can't keep it. Then the order must not leave. */
export function keepOpenOrder(personId: string, order: SentOrder): void {
  try {
    saved.update(personId, (orders) => [
      ...withoutOrder(orders, order.orderId).map((one) =>
        isSameOrder(one, order) ? { ...one, isRepeated: true } : one,
      ),
      order,
    ]);
  } catch (cause) {
    const message = translate(
      'assistant.storage.orderNotSecured',
      'This pending order could not be secured on this device, so it was not submitted.',
    );
    throw new Error(message, { cause });
  }
}

export function forgetOpenOrder(personId: string, orderId: string): void {
  const orders = readOpenOrders(personId);
  const others = withoutOrder(orders, orderId);
  if (others.length === orders.length) return;
  if (others.length > 0) saved.write(personId, others);
  else saved.remove(personId);
}
