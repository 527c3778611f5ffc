import type { PredictionPurchaseTerms } from '@/core/predictions/purchases/purchaseRecords';

/** The venue orders that purchases have placed, each with the time until which it is remembered. Oldest first. */
export type OrderOwners = Record<string, number>;

const REMEMBERED_MS = 24 * 60 * 60 * 1000;
const MOST_ORDERS = 256;

const ownerKey = (account: string, orderHash: string) => `${account}\u0000${orderHash.toLowerCase()}`;

export function rememberPurchaseOrder(
  owners: OrderOwners,
  account: string,
  { terms: { target } }: { terms: PredictionPurchaseTerms },
  now = Date.now(),
): OrderOwners {
  if (target.kind === 'hip4_ioc') return owners;
  const kept = Object.entries(owners)
    .filter(([, until]) => until > now)
    .slice(1 - MOST_ORDERS);
  return { ...Object.fromEntries(kept), [ownerKey(account, target.orderHash)]: now + REMEMBERED_MS };
}

/** Such an order has the purchase's notice, and needs no toasts from the venue's channel. */
export function isPurchaseOrder(
  owners: OrderOwners,
  account: string,
  orderId: unknown,
  now = Date.now(),
): boolean {
  return typeof orderId === 'string' && (owners[ownerKey(account, orderId)] ?? 0) > now;
}
