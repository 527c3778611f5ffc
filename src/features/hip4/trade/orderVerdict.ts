import * as v from 'valibot';
import {
  askForHip4Order,
  type Hip4OrderVerdict,
  type SentHip4Order,
} from '@/core/hyperliquid/orders/sentOrder';
import { HyperliquidOutcomeUnknownError } from '@/core/hyperliquid/secure/unknownOutcome';
import { isRecord, parseNumeric } from '@/core/records';
import { serverNow } from '@/core/serverClock';
import type { WorkOwner } from '@/core/session/owner';
import { t } from '@/ui/language';
import { whileOpen } from './openTrades';

const FIRST_PAUSE_MS = 500;
const LONGEST_PAUSE_MS = 4000;
/** Two minutes of them. */
const MOST_EMPTY_ANSWERS = 30;

/** Reads one status of an order's answer. Undefined when it does not tell how the order ended. */
export function readHip4OrderStatus(status: unknown): Hip4OrderVerdict | undefined {
  if (!isRecord(status)) return undefined;
  if ('error' in status) {
    const error = String(status.error ?? '') || t('hip4.order.statusFailed', 'HIP-4 order status failed');
    return { kind: 'refused', error };
  }
  if (isRecord(status.resting)) return { kind: 'resting' };
  const shares = isRecord(status.filled) ? parseNumeric(status.filled.totalSz) : undefined;
  return shares === undefined ? undefined : { kind: 'filled', shares };
}

/**
 * Asks the exchange until it knows what has become of the order. Throws when its owner has left, and when the exchange
 * answers again and again without a word of it: nobody could trade any more.
 */
export async function lookUpHip4Order(order: SentHip4Order, owner: WorkOwner): Promise<Hip4OrderVerdict> {
  owner.assertCurrent();
  return whileOpen('lost', order, async () => {
    let emptyAnswers = 0;
    for (let pause = FIRST_PAUSE_MS; ; pause = Math.min(pause * 2, LONGEST_PAUSE_MS)) {
      const verdict = await owner.settle(
        askForHip4Order(order).catch((error) => (v.isValiError(error) ? undefined : 'no answer')),
      );
      if (verdict && verdict !== 'no answer') return verdict;
      // Until then it may still be on its way.
      if (!verdict && serverNow() > order.expiresAfter) emptyAnswers += 1;
      if (emptyAnswers > MOST_EMPTY_ANSWERS) {
        throw new HyperliquidOutcomeUnknownError(new Error('The exchange tells nothing of the order'));
      }
      await owner.settle(new Promise((resolve) => setTimeout(resolve, pause)));
    }
  });
}
