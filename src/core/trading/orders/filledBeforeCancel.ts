import type { PredictionOrder } from '@/core/markets/account/openOrders';
import type { WorkOwner } from '@/core/session/owner';
import { translate } from '@/core/translate';
import { MANAGED_ACCOUNT_ID } from '../linked/linkedAccountStore';
import { describePredictionExecution } from '../notices/executionStatus';
import { showPredictionToast } from '../notices/predictionToasts';
import { readFinalOrderStatus } from './orderRows';
import { type PlacedOrder, readPlacedOrder } from './placed/readPlacedOrder';

interface CancelledOrder {
  owner: WorkOwner;
  /** As the person saw it when they cancelled it. */
  shown: PredictionOrder;
  /** Undefined for an order on Hyperliquid. */
  accountId: string | undefined;
  /** The shares that it has traded in all; undefined while nobody can tell. */
  readFilled(): Promise<number | undefined>;
}

const FIRST_PAUSE_MS = 1000;
const LONGEST_PAUSE_MS = 60_000;
/** The venue counts hundredths of a share. */
const DUST = 0.005;

/**
 * Says how an order has ended that was to be cancelled, and has left the list. It can have been filled before that
 * arrived: then this tells what it has traded that the list had not shown. Never fails.
 */
export async function tellCancelledOrder({
  owner,
  shown,
  accountId,
  readFilled,
}: CancelledOrder): Promise<void> {
  for (let pause = FIRST_PAUSE_MS; pause < LONGEST_PAUSE_MS; pause *= 2) {
    const filled = await readFilled().catch(() => undefined);
    if (!owner.isCurrent()) return;
    if (filled !== undefined) {
      if (filled > (shown.filledSize || 0) + DUST) tellFill(shown, filled);
      // Of the managed account's cancellations, the venue's own channel tells.
      else if (accountId !== MANAGED_ACCOUNT_ID) tellCancellation(shown);
      return;
    }
    await new Promise((resolve) => setTimeout(resolve, pause));
  }
}

const tellCancellation = ({ id, outcome, marketTitle }: PredictionOrder) =>
  showPredictionToast({
    type: 'order-cancelled',
    outcome,
    eventTitle: marketTitle ?? undefined,
    orderId: id,
  });

function tellFill({ side, outcome, marketTitle, price, size }: PredictionOrder, shares: number): void {
  const isPart = shares < size - DUST;
  showPredictionToast({
    type: 'order-filled',
    side: side === 'buy' ? 'BUY' : 'SELL',
    outcome,
    eventTitle: marketTitle ?? undefined,
    shares,
    price,
    message: isPart ? describePredictionExecution(translate).partial.title : undefined,
  });
}

/** For `readFilled`: what Polymarket says, for the managed account and for linked ones. */
export async function readFilledShares(order: PlacedOrder): Promise<number | undefined> {
  const reading = await readPlacedOrder(order);
  if (reading.kind !== 'found') return undefined;
  return readFinalOrderStatus(reading.answer, reading.answer.orderId)?.filledSize;
}
