import * as v from 'valibot';
import { getPredictionsClient } from '@/core/predictions/predictionsClient';
import { BaseUnits, FilledText, validItems } from '@/core/schemas';
import { serverNow } from '@/core/serverClock';
import { createFastPendingMoneyStore } from '@/core/stores/pendingMoney';
import { MANAGED_ACCOUNT_ID } from '../linked/linkedAccountStore';
import { readCashByOrder } from '../orders/orderRows';
import type { SentOrder } from '../orders/placed/openOrders';

/**
 * The buys on Polymarket that this device has signed and that may rest there, by person. Cash that they hold lies in the
 * wallet all the same, and only the backend says how much it is. It is believed no more than the person has ordered.
 */

const OwnBuy = v.object({
  orderId: FilledText,
  /** The most that it takes, in base units. */
  cost: BaseUnits,
  sentAt: v.number(),
});

const saved = createFastPendingMoneyStore<v.InferOutput<typeof OwnBuy>[]>({
  name: 'own buys',
  key: (personId) => `nuvra:own-buys:v1:${personId}`,
  schema: validItems(OwnBuy),
  // Whoever has cash in orders that are not known here can still move some themselves.
  whenDamaged: [],
});

const MOST_KEPT = 200;
/** By then an order is listed, if it rests. */
const LISTED_WITHIN_MS = 60_000;

/** For an order that is about to leave. */
export function noteOwnBuy(personId: string, order: SentOrder): void {
  const { orderId, accountId, platform, side, strategy, size, price, sentAt } = order;
  const mayRest = side === 0 && strategy === 'LIMIT';
  if (!mayRest || platform !== 'polymarket' || accountId !== MANAGED_ACCOUNT_ID) return;
  const cost = String(Math.ceil(Number((size * price * 1e6).toFixed(3))));
  saved.update(personId, (buys = []) => [...buys, { orderId, cost, sentAt }].slice(-MOST_KEPT));
}

/** What they hold of the wallet's cash, in base units. Forgets those that no longer rest. */
export async function readCashInOwnBuys(personId: string): Promise<bigint> {
  if (!saved.read(personId)?.length) return 0n;
  const cashOf = readCashByOrder(await getPredictionsClient().getOrders('polymarket'));
  let held = 0n;
  saved.update(personId, (buys = []) =>
    buys.filter(({ orderId, cost, sentAt }) => {
      const listed = cashOf.get(orderId.toLowerCase());
      if (listed === undefined) return serverNow() - sentAt < LISTED_WITHIN_MS;
      held += listed < BigInt(cost) ? listed : BigInt(cost);
      return true;
    }),
  );
  return held;
}
