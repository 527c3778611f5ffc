import { useAuthStore } from '@/core/auth/authStore';
import { fetchPredictionPositions } from '@/core/positions/fetchPredictionPositions';
import { toServerTime } from '@/core/serverClock';
import {
  MANAGED_ACCOUNT_ID,
  useLinkedPredictionAccountStore,
} from '@/core/trading/linked/linkedAccountStore';
import { lookUpOrder } from '@/core/trading/orders/placed/followOrders';
import { describeMissingOrder, describeNothingTraded } from '@/core/trading/orders/placed/tellOrderEnd';
import type { FillReceipt } from '@/core/trading/orders/unifiedOrder';
import { readFill } from './fills';
import { type OrderStanding, readOrderStanding } from './orderStanding';
import type { PendingUpOrDownOrder } from './pendingOrder';
import { ORDER_DUST, round8 } from './roundPositions';

/** Finds out what came of an order whose answer was lost or said too little. It only ever reads. */

export interface PendingUpOrDownOrderStatus extends Omit<OrderStanding, 'stage'> {
  stage: OrderStanding['stage'] | 'checking_positions' | 'unknown';
  /** Only the person can lift the block, once they have looked at their orders. */
  requiresAcknowledgement: boolean;
  /** Why nothing was traded, and nothing will be. */
  failure?: string;
}

const POSITION_FALLBACK_DELAY_MS = 5000;
const NO_FILL: FillReceipt = {
  state: 'UNFILLED',
  filledShares: 0,
  filledNotionalUsd: 0,
  averagePrice: null,
  source: 'ORDER_STATUS',
};

export async function reconcilePendingUpOrDownOrder(
  order: PendingUpOrDownOrder,
): Promise<PendingUpOrDownOrderStatus> {
  const sentAt = toServerTime(order.submittedAt);
  const { end, answer } = (await lookUpOrder({ ...order, strategy: 'MARKET', sentAt })) ?? {};
  const { stage, fillReceipt } = readOrderStanding(answer ?? {});
  if (fillReceipt) return { stage, fillReceipt, requiresAcknowledgement: false };
  if (end === 'unfilled') return { stage: end, fillReceipt: NO_FILL, requiresAcknowledgement: false };

  const now = Date.now();
  const isPositionDue = now - order.submittedAt >= POSITION_FALLBACK_DELAY_MS;
  const seen = isPositionDue ? await findBoughtShares(order) : undefined;
  if (seen) return { stage: 'confirmed', fillReceipt: seen, requiresAcknowledgement: false };
  if (end === 'rejected' || end === 'missing') {
    const failure = end === 'missing' ? describeMissingOrder() : describeNothingTraded();
    return { stage: 'failed', failure, requiresAcknowledgement: false };
  }
  // biome-ignore lint/plugin/phoneClock: the phone has set this deadline
  const requiresAcknowledgement = now >= order.deadlineAt;
  // It has traded, though nobody says how much.
  if (end && end !== 'unknown') return { stage: 'confirmed', requiresAcknowledgement };
  if (requiresAcknowledgement) return { stage: 'unknown', requiresAcknowledgement };
  return {
    stage: isPositionDue && stage === 'checking_order' ? 'checking_positions' : stage,
    requiresAcknowledgement: false,
  };
}

/** How long to wait before looking again: most answers come within a second or two. */
export function getUpOrDownOrderStatusPollInterval(submittedAt: number, now: number): number {
  const elapsed = now - submittedAt;
  if (elapsed < 1000) return 1000;
  if (elapsed < 3000) return 2000;
  return elapsed < 7000 ? 4000 : 5000;
}

/**
 * Shares that came with the order prove a buy. A sale can't be told like this: the list does not say what was paid.
 */
async function findBoughtShares(order: PendingUpOrDownOrder): Promise<FillReceipt | undefined> {
  const { action, accountId, tokenId, baselineShares, baselinePosition, requestedNotionalUsd } = order;
  const address =
    accountId === MANAGED_ACCOUNT_ID
      ? useAuthStore.getState().user?.polymarketProxyAddress
      : useLinkedPredictionAccountStore.getState().accounts.find((one) => one.accountId === accountId)
          ?.accountAddress;
  if (action === 'SELL' || baselineShares === null || !address) return undefined;
  const records = await fetchPredictionPositions(address, undefined, { isAsListed: true }).catch(() => []);
  const { size = 0, avgPrice = 0 } = records.find((record) => record.tokenId === tokenId) ?? {};
  const filledShares = round8(size - baselineShares);
  const filledNotionalUsd = round8(size * avgPrice - (baselinePosition?.costBasis ?? 0));
  const receipt = {
    state: 'FILLED',
    filledShares,
    filledNotionalUsd,
    averagePrice: null,
    source: 'POSITIONS',
  };
  // More than the stake can't have come from this order alone.
  return readFill(receipt) && filledNotionalUsd <= requestedNotionalUsd + ORDER_DUST ? receipt : undefined;
}
