import { serverNow } from '@/core/serverClock';
import { noteOwner } from '@/core/session/owner';
import { t } from '@/core/translate';
import { generateOrderKey } from '../../tradingStore';
import { lookUpOrder, useFollowedOrders } from './followOrders';
import { readOpenOrders, type SentOrder } from './openOrders';

type OrderTerms = Omit<SentOrder, 'orderId' | 'sentAt'>;

/** The price moves between two taps, and the shares with it. The same money is still the same order. */
const SAME_AMOUNT = 0.95;
/** If nobody can tell for so long, the person decides. */
const LONGEST_BLOCK_MS = 600_000;

export const describeOrderInProgress = () =>
  t('trade.order.inProgress', 'Order already in progress. Please wait for it to complete.');

const repeatable = new Set<string>();

/** For somebody who has looked at their orders, and wants the same once more. */
export const allowRepeat = (orderId: string): void => void repeatable.add(orderId);

/** Fails while the same order is out and nobody knows yet what became of it: the person could pay twice. */
export async function refuseRepeat(order: OrderTerms): Promise<void> {
  const isOver = ({ orderId }: SentOrder) =>
    repeatable.has(orderId) || Boolean(useFollowedOrders.getState().standings[orderId]?.end);
  const open = readOpenOrders(noteOwner().subject ?? '').find(
    (one) => !isOver(one) && isSameOrder(one, order),
  );
  if (!open) return;
  // Asked at once: the sooner it is known, the sooner the person hears it and is free.
  const lookUp = lookUpOrder(open);
  if (serverNow() - open.sentAt > LONGEST_BLOCK_MS) {
    await lookUp;
    if (!isOver(open)) return;
  }
  throw new Error(describeOrderInProgress());
}

function isSameOrder(one: OrderTerms, other: OrderTerms): boolean {
  const isAlike = (['accountId', 'platform', 'tokenId', 'side'] as const).every(
    (field) => one[field] === other[field],
  );
  if (!isAlike) return false;
  // Orders that wait in the book at different prices are a ladder.
  if (!fillsAtOnce(one) || !fillsAtOnce(other)) return keyOf(one) === keyOf(other);
  const [less = 0, more = 0] = [amountOf(one), amountOf(other)].sort((a, b) => a - b);
  return less >= more * SAME_AMOUNT;
}

const fillsAtOnce = ({ strategy, isMarketable }: OrderTerms) =>
  strategy === 'MARKET' || isMarketable === true;

const keyOf = ({ platform, tokenId, side, size, price }: OrderTerms) =>
  generateOrderKey(platform, tokenId, side, size, price);

/** The dollars of a buy, the shares of a sale. */
const amountOf = ({ side, size, price }: OrderTerms) => (side === 0 ? size * price : size);
