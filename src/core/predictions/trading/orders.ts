import { predictionsPaths, segment } from '@/core/backendPaths';
import type { TypedDataRecord } from '../purchases/purchaseRecords';
import type { Query } from '../transport/address';
import type { PredictionsTransport } from '../transport/PredictionsTransport';

export interface OrderBody {
  marketId: string;
  /** 0 buys, 1 sells. */
  side: 0 | 1;
  size: string | number;
  price: string | number;
  usdcAmount?: string | number;
  strategy: string;
  outcomeIndex?: number;
  orderType?: string;
  includePreview?: boolean;
  [member: string]: unknown;
}

interface OrderRequest extends OrderBody {
  platform: string;
}

export interface OrderPreview {
  executable?: boolean;
  quoteId?: string;
  quotedAtMs?: number;
  /** Null when it does not expire. */
  expiresAtMs?: number | null;
  /** Why it is not executable, such as "BELOW_MIN_ORDER_SIZE". */
  disabledReason?: string;
  [member: string]: unknown;
}

export interface PreparedOrder {
  typedData: TypedDataRecord;
  orderData: Record<string, unknown>;
  hash: string;
  pricePerShareWei?: string;
  orderType?: string;
  preview?: OrderPreview;
}

export interface SubmitOrderRequest {
  orderData: object;
  signature: string;
  strategy: string;
  hash: string;
  pricePerShareWei: string;
  slippageBps?: number | string;
  orderType?: string;
  socialAttribution?: object;
  platform: string;
}

interface SubmittedOrder {
  /** Either may be empty; the caller then uses the hash it signed. */
  orderId?: string;
  orderHash?: string;
  status?: string;
  fillReceipt?: object;
}

export interface RedeemRequest {
  conditionId: string;
  tokenId: string;
  shareBalance: string | number;
  negativeRisk?: boolean;
  amounts?: unknown;
  platform: string;
}

/** With a deadline for a deposit wallet; otherwise the hash and nonce of a Safe transaction. */
interface PreparedRedeem {
  proxyAddress?: string;
  walletType?: string;
  signatureMode?: string;
  typedData?: TypedDataRecord;
  nonce?: string;
  deadline?: string;
  hashToSign?: string;
  safeTransaction?: { nonce: string | number; [member: string]: unknown };
  /** In shares. */
  fee?: { amount: string | number };
}

export interface ExecuteRedeemRequest {
  signature: string;
  conditionId: string;
  tokenId: string;
  proxyAddress?: string;
  nonce: string;
  deadline?: string;
  walletType?: string;
  negativeRisk?: boolean;
  amounts?: unknown;
  feeShares?: string | number;
  shareBalance?: string | number;
  platform: string;
}

/** Orders on a venue and the redemption of decided positions. */
export const orderOperations = (api: PredictionsTransport) => ({
  previewOrder(record: OrderRequest): Promise<OrderPreview> {
    return api.request('POST', predictionsPaths.orderPreview, { body: record });
  },

  prepareOrder(record: OrderRequest): Promise<PreparedOrder> {
    return api.request('POST', '/predictions/orders/prepare', { body: record });
  },

  /** Without a key of its own the order's hash serves: the same signed order never enters twice. */
  submitOrder(record: SubmitOrderRequest, idempotencyKey?: string): Promise<SubmittedOrder> {
    return api.request('POST', '/predictions/orders/submit', {
      body: record,
      idempotencyKey: idempotencyKey || record.hash,
    });
  },

  cancelOrders<Answer = unknown>(platform: string, orderIds: string | readonly string[]): Promise<Answer> {
    const body = { platform, orderIds: typeof orderIds === 'string' ? [orderIds] : orderIds };
    return api.request('POST', '/predictions/orders/cancel', { body });
  },

  getOrders<Answer = unknown>(platform: string): Promise<Answer> {
    return api.request('GET', '/predictions/orders', { query: { platform } });
  },

  getOrderMatches<Answer = unknown>(record: Query & { platform: string }): Promise<Answer> {
    return api.request('GET', '/predictions/orders/matches', { query: record });
  },

  getOrder<Answer = { fillReceipt?: object; [member: string]: unknown }>(
    platform: string,
    orderId: string,
  ): Promise<Answer> {
    return api.request('GET', `/predictions/orders/${segment(orderId)}`, { query: { platform } });
  },

  prepareRedeem(record: RedeemRequest): Promise<PreparedRedeem> {
    return api.request('POST', '/predictions/redeem/prepare', { body: record });
  },

  /** The key stays the same for every try of one redemption. */
  executeRedeem(record: ExecuteRedeemRequest, idempotencyKey?: string): Promise<{ hash?: string }> {
    return api.request('POST', '/predictions/redeem/execute', { body: record, idempotencyKey });
  },
});
