import { getAccessToken } from '@/core/session';
import { MANAGED_ACCOUNT_ID } from '../linked/linkedAccountStore';
import { createLinkedPredictionAccountsApi } from '../linked/linkedPredictionAccountsApi';
import { createPredictionsSDKBridge } from '../platformService';
import { readSubmitAnswer, type UnifiedOrderResult } from './unifiedOrder';

export interface PlacedOrder {
  orderId: string;
  /** The account that placed it, which alone can tell: "mpc" for the managed one, or a linked account's id. */
  accountId: string;
}

/**
 * What Polymarket says of an order whose answer was lost or said too little. It only reads, and never fails: no
 * answer says nothing, and neither does an order that is not found.
 */
export async function readPlacedOrder(order: PlacedOrder): Promise<UnifiedOrderResult | undefined> {
  const { orderId, accountId } = order;
  if (!orderId) return undefined;
  try {
    const answer = readSubmitAnswer(
      accountId === MANAGED_ACCOUNT_ID
        ? await createPredictionsSDKBridge('polymarket').getOrderStatus({ orderId })
        : await createLinkedPredictionAccountsApi(getAccessToken).reconcileOrder(accountId, orderId),
      orderId,
    );
    return [answer.orderId, answer.orderHash].includes(orderId) ? answer : undefined;
  } catch {
    return undefined;
  }
}
