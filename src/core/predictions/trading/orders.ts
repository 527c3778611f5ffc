import * as v from 'valibot';
import { predictionsPaths, segment } from '@/core/backendPaths';
import { anyRecord, FilledText, maybe, whenGiven } from '@/core/schemas';
import { API_TIMEOUT } from '@/core/sdk/environment';
import { NuvraError } from '@/core/sdk/NuvraError';
import { readAnswer } from '@/core/sdk/readAnswer';
import { withTimeLimit } from '@/platform/timeLimit';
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

const OrderPreview = v.looseObject({
  executable: maybe(v.boolean()),
  quoteId: maybe(v.string()),
  quotedAtMs: maybe(v.number()),
  /** Null when it does not expire. */
  expiresAtMs: maybe(v.nullable(v.number())),
  /** Why it is not executable, such as "BELOW_MIN_ORDER_SIZE". */
  disabledReason: maybe(v.string()),
});
export type OrderPreview = v.InferOutput<typeof OrderPreview>;

/** It is signed and sent as it came: of what it says, nothing may be guessed. */
const PreparedOrder = v.object({
  typedData: anyRecord<TypedDataRecord>(),
  orderData: anyRecord(),
  hash: FilledText,
  pricePerShareWei: whenGiven(v.string()),
  orderType: whenGiven(v.string()),
  preview: maybe(OrderPreview),
});
export type PreparedOrder = v.InferOutput<typeof PreparedOrder>;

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

/** A part of a placed order. What it says of the trade is read by whoever asks. */
const PlacedOrder = v.looseObject({ fillReceipt: maybe(anyRecord()) });

export interface RedeemRequest {
  conditionId: string;
  tokenId: string;
  shareBalance: string | number;
  negativeRisk?: boolean;
  amounts?: unknown;
  platform: string;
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
  async previewOrder(record: OrderRequest): Promise<OrderPreview> {
    return readAnswer(
      OrderPreview,
      await api.request('POST', predictionsPaths.orderPreview, { body: record }),
    );
  },

  async prepareOrder(record: OrderRequest): Promise<PreparedOrder> {
    return readAnswer(
      PreparedOrder,
      await api.request('POST', '/predictions/orders/prepare', { body: record }),
    );
  },

  /**
   * Without a key of its own the order's hash serves: the same signed order never enters twice. The limit counts from
   * here, and not from when the session is renewed: nobody waits any more for an order that leaves so late.
   */
  submitOrder(record: SubmitOrderRequest, idempotencyKey?: string): Promise<unknown> {
    return withTimeLimit(API_TIMEOUT, (signal) =>
      api.request('POST', '/predictions/orders/submit', {
        body: record,
        idempotencyKey: idempotencyKey || record.hash,
        signal,
      }),
    );
  },

  cancelOrders(platform: string, orderIds: string | readonly string[]): Promise<unknown> {
    const body = { platform, orderIds: typeof orderIds === 'string' ? [orderIds] : orderIds };
    return api.request('POST', '/predictions/orders/cancel', { body });
  },

  getOrders(platform: string): Promise<unknown> {
    return api.request('GET', '/predictions/orders', { query: { platform } });
  },

  getOrderMatches(record: Query & { platform: string }): Promise<unknown> {
    return api.request('GET', '/predictions/orders/matches', { query: record });
  },

  async getOrder(platform: string, orderId: string): Promise<v.InferOutput<typeof PlacedOrder>> {
    const path = `/predictions/orders/${segment(orderId)}`;
    const order = await api.request('GET', path, { query: { platform }, mayBeNone: true });
    // Some servers say so without an error.
    if (order === undefined || order === null) throw new NuvraError('No such order', 'ORDER_NOT_FOUND', 404);
    return readAnswer(PlacedOrder, order);
  },

  prepareRedeem(record: RedeemRequest): Promise<unknown> {
    return api.request('POST', '/predictions/redeem/prepare', { body: record });
  },

  /** The key stays the same for every try of one redemption. */
  executeRedeem(record: ExecuteRedeemRequest, idempotencyKey?: string): Promise<unknown> {
    return api.request('POST', '/predictions/redeem/execute', { body: record, idempotencyKey });
  },
});
