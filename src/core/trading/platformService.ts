import type { ExecuteApprovalsRequest } from '@/core/predictions/accounts/positionsAndCash';
import { getPredictionsClient } from '@/core/predictions/predictionsClient';
import type {
  ExecuteRedeemRequest,
  OrderBody,
  RedeemRequest,
  SubmitOrderRequest,
} from '@/core/predictions/trading/orders';
import type { ExecuteSetupRequest, VerifyAuthRequest } from '@/core/predictions/trading/setup';
import type { Query } from '@/core/predictions/transport/address';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { getPlatformConfig, toPredictionApiPlatform } from './platformConfig';

type Body<Request> = Omit<Request, 'platform'>;

type CancelOrdersRequest = { orderIds: string[] } | { orderIds?: undefined; orderId: string };

/** Every trading operation of one platform, over the predictions client. */
export function createPredictionsSDKBridge(platformKey: string) {
  const client = getPredictionsClient();
  const platform = toPredictionApiPlatform(platformKey);
  return {
    getAuthMessage: (address: string) => client.getAuthMessage(platform, address),
    verifyAuth: (body: Body<VerifyAuthRequest>) => client.verifyAuth({ ...body, platform }),
    previewOrder: (body: OrderBody) => client.previewOrder({ ...body, platform }),
    prepareOrder: (body: OrderBody) => client.prepareOrder({ ...body, platform }),
    submitOrder: (body: Body<SubmitOrderRequest>, idempotencyKey: string) =>
      client.submitOrder({ ...body, platform }, idempotencyKey),
    cancelOrders: (request: CancelOrdersRequest) =>
      client.cancelOrders(platform, request.orderIds ?? [request.orderId]),
    getOrders: () => client.getOrders(platform),
    getOrderMatches: (query: Query = {}) => client.getOrderMatches({ ...query, platform }),
    async getOrderStatus({ orderId }: { orderId: string }) {
      const order = await client.getOrder(platform, orderId);
      if (!order.fillReceipt) return order;
      return { ...order, fillReceipt: { ...order.fillReceipt, source: 'ORDER_STATUS' } };
    },
    getPositions: (address: string) => client.getPositions(platform, address),
    getSetupStatus: () => client.getSetupStatus(platform),
    getApprovalStatus: (address: string, proxyAddress?: string, walletType?: string) =>
      client.getApprovalStatus(platform, address, proxyAddress, walletType),
    prepareApprovals: (address: string, proxyAddress?: string, walletType?: string) =>
      client.prepareApprovals(platform, address, proxyAddress, walletType),
    executeApprovals: (body: Body<ExecuteApprovalsRequest>) => client.executeApprovals({ ...body, platform }),
    prepareSetup: (address: string, walletType?: string) =>
      client.prepareSetup(platform, address, walletType),
    executeSetup: (body: Body<ExecuteSetupRequest>) => client.executeSetup({ ...body, platform }),
    prepareRedeem: (body: Body<RedeemRequest>) => client.prepareRedeem({ ...body, platform }),
    executeRedeem: (body: Body<ExecuteRedeemRequest>, idempotencyKey?: string) =>
      client.executeRedeem({ ...body, platform }, idempotencyKey),
  };
}

type PredictionsSDKBridge = ReturnType<typeof createPredictionsSDKBridge>;
type BridgeOnly = 'getOrderMatches' | 'prepareRedeem' | 'executeRedeem';

export type PredictionPlatformService = Omit<PredictionsSDKBridge, BridgeOnly> &
  Partial<Pick<PredictionsSDKBridge, BridgeOnly>>;

/** How trading talks to a platform; null until the SDK is there. It holds no state, so make one for each use. */
export function getPlatformService(
  sdk: NuvraSDK | null | undefined,
  platform: string,
): PredictionPlatformService | null {
  if (!sdk) return null;
  const bridge = createPredictionsSDKBridge(platform);
  if (getPlatformConfig(platform).sdkType !== 'nuvra-rn-sdk' || platform !== 'polymarket') return bridge;
  const { getOrderMatches: _matches, prepareRedeem: _prepare, executeRedeem: _execute, ...shared } = bridge;
  return {
    ...shared,
    cancelOrders: (request) => sdk.polymarketTrading.cancelOrders(request),
    getOrders: () => sdk.polymarketTrading.getOrders(),
    getPositions: (address) => sdk.polymarketTrading.getPositions(address),
  };
}
