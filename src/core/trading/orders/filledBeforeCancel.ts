import type { PredictionOrder } from '@/core/markets/account/openOrders';
import type { WorkOwner } from '@/core/session/owner';
import { translate } from '@/core/translate';
import { describePredictionExecution } from '../notices/executionStatus';
import { showPredictionToast } from '../notices/predictionToasts';
import { readFinalOrderStatus } from './orderRows';
import { type PlacedOrder, readPlacedOrder } from './placed/readPlacedOrder';

interface CancelledOrder {
  owner: WorkOwner;
  /** As the person saw it when they cancelled it. */
  shown: PredictionOrder;
  /** The shares that it has traded in all; undefined while nobody can tell. */
  readFilled(): Promise<number | undefined>;
}

const FIRST_PAUSE_MS = 1000;
const LONGEST_PAUSE_MS = 60_000;
/** The venue counts hundredths of a share. */
const DUST = 0.005;

/**
 * An order can be filled before its cancellation arrives, and leaves the list all the same. Tells what it has traded that
 * the list had not shown. Never fails.
 */
export async function tellFillBeforeCancel({ owner, shown, readFilled }: CancelledOrder): Promise<void> {
  for (let pause = FIRST_PAUSE_MS; pause < LONGEST_PAUSE_MS; pause *= 2) {
    const filled = await readFilled().catch(() => undefined);
    if (!owner.isCurrent()) return;
    if (filled !== undefined) {
      if (filled > (shown.filledSize || 0) + DUST) tellFill(shown, filled);
      return;
    }
    await new Promise((resolve) => setTimeout(resolve, pause));
  }
}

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
