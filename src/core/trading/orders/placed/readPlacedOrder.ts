import * as v from 'valibot';
import { isRecord } from '@/core/records';
import { isRefusalStatus } from '@/core/sdk/NuvraError';
import { serverNow } from '@/core/serverClock';
import { getAccessToken } from '@/core/session';
import { MANAGED_ACCOUNT_ID } from '../../linked/linkedAccountStore';
import { createLinkedPredictionAccountsApi } from '../../linked/linkedPredictionAccountsApi';
import { createPredictionsSDKBridge } from '../../platformService';
import { getErrorCode, isTransportFailure } from '../errorReading';
import { readSubmitAnswer, type UnifiedOrderRequest, type UnifiedOrderResult } from '../unifiedOrder';

/** What an order can be asked for by. */
export interface PlacedOrder {
  /** The hash of the signed order. */
  orderId: string;
  /** The account that placed it, which alone can tell: "mpc" for the managed one, or a linked account's id. */
  accountId: string;
  /** Default: "polymarket". */
  platform?: string;
  /** Says what it means when the venue calls the order open: a market order is then still on its way. */
  strategy?: UnifiedOrderRequest['strategy'];
  /** Milliseconds, by the server's clock. */
  sentAt?: number;
}

/**
 * - `found`: the venue has the order, and says how it stands.
 * - `not_found`: it has no such order, yet.
 * - `refused`: it doesn't look for such an order. Some say so of one that they don't have, others of any.
 * - `unclear`: there was an answer, which says nothing of the order.
 * - `no_answer`: nobody could be asked.
 */
export type OrderReading =
  { kind: 'found'; answer: UnifiedOrderResult } | { kind: 'not_found' | 'refused' | 'unclear' | 'no_answer' };

/** Asks once. It never sends anything, and never fails. */
export async function readPlacedOrder(order: PlacedOrder): Promise<OrderReading> {
  const { orderId, accountId, platform = 'polymarket' } = order;
  try {
    if (platform === 'hyperliquid') return await readHip4Order(order);
    const answer = readSubmitAnswer(
      accountId === MANAGED_ACCOUNT_ID
        ? await createPredictionsSDKBridge(platform).getOrderStatus({ orderId })
        : await createLinkedPredictionAccountsApi(getAccessToken).reconcileOrder(accountId, orderId),
      orderId,
    );
    // Hashes are written in either case.
    const isSame = [answer.orderId, answer.orderHash].some(
      (id) => id.toLowerCase() === orderId.toLowerCase(),
    );
    return isSame ? { kind: 'found', answer } : { kind: 'unclear' };
  } catch (error) {
    return { kind: readFailure(error) };
  }
}

/** The exchange knows the order by the name that it was given here, and the account by its address. */
async function readHip4Order({ orderId, accountId, sentAt = 0 }: PlacedOrder): Promise<OrderReading> {
  const { askForHip4Order, ORDER_EXPIRES_IN_MS } = await import('@/core/hyperliquid/orders/sentOrder');
  const clientId = orderId as `0x${string}`;
  const expiresAfter = sentAt + ORDER_EXPIRES_IN_MS;
  const verdict = await askForHip4Order({ user: accountId, clientId, expiresAfter });
  // An order that has not arrived can still do so, until it expires.
  if (!verdict) return { kind: serverNow() < expiresAfter ? 'no_answer' : 'unclear' };
  if (verdict.kind === 'refused' && verdict.isMissing) return { kind: 'not_found' };
  const answer = { orderId, orderHash: orderId };
  if (verdict.kind !== 'filled') {
    return {
      kind: 'found',
      answer: { ...answer, status: verdict.kind === 'resting' ? 'OPEN' : 'CANCELLED' },
    };
  }
  const figures = { filledShares: verdict.shares, filledNotionalUsd: null, averagePrice: null };
  const fillReceipt = { state: 'FILLED', ...figures, source: 'ORDER_STATUS' };
  return { kind: 'found', answer: { ...answer, status: 'FILLED', fillReceipt } };
}

function readFailure(error: unknown): Exclude<OrderReading['kind'], 'found'> {
  const status = isRecord(error) ? error.status : undefined;
  const code = getErrorCode(error) ?? '';
  // Of the orders of an account that is no longer linked, nobody knows anything.
  if (status === 404) return code.includes('ACCOUNT') ? 'unclear' : 'not_found';
  // The backend had no time, or says under such a status that the venue gave no answer.
  if (status === 429 || isTransportFailure(error)) return 'no_answer';
  if (status === 400) return 'refused';
  const isAnswer = isRefusalStatus(status) || code === 'INVALID_RESPONSE' || v.isValiError(error);
  return isAnswer ? 'unclear' : 'no_answer';
}
