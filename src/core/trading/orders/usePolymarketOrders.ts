import { useMutation, useQuery } from '@tanstack/react-query';
import { useAuthStore } from '@/core/auth/authStore';
import type { PredictionOrder } from '@/core/markets/account/openOrders';
import { noteRestingOrders } from '@/core/positions/freshTrades';
import { isRecord } from '@/core/records';
import { NuvraError } from '@/core/sdk/NuvraError';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { readAccepted } from '@/core/sdk/readAnswer';
import { getAccessToken } from '@/core/session';
import { noteOwner } from '@/core/session/owner';
import { translate } from '@/core/translate';
import { createIdempotencyKey } from '../idempotency';
import type { LinkedPredictionAccount } from '../linked/linkedAccountRecords';
import {
  MANAGED_ACCOUNT_ID,
  useLinkedPredictionPortfolioAccount,
  useLinkedPredictionTradingAccount,
} from '../linked/linkedAccountStore';
import { createLinkedPredictionAccountsApi } from '../linked/linkedPredictionAccountsApi';
import { DeviceSignerVaultError } from '../linked/signer/vaultErrors';
import { triggerPostTradeRefetch } from '../tradeRefetch';
import { isPlatformCredsMissing } from './errorReading';
import { type FinalOrderStatus, readFinalOrderStatus, readOrderRows, readRestingOrders } from './orderRows';

const FRESH_MS = 15_000;
const NO_ORDERS: PredictionOrder[] = [];

interface PolymarketOrdersOptions {
  enabled?: boolean;
  /** Whose orders: the account that trades (the default), the one that the portfolio shows, or the managed one. */
  scope?: 'trading' | 'portfolio' | 'managed';
}

interface Cancellation {
  sdk: NuvraSDK | null;
  userId: string | undefined;
  linked: LinkedPredictionAccount | null;
  orderIds: string[];
  keyPrefix: string;
}

/** The open orders of one account, and their cancellation. */
export function usePolymarketOrders({ enabled = true, scope = 'trading' }: PolymarketOrdersOptions = {}) {
  const { sdk } = useNuvraSDK();
  const userId = useAuthStore(({ user }) => (user ? String(user.id) : undefined));
  const managedAddress = useAuthStore(({ user }) => user?.polymarketProxyAddress);
  const [trading, portfolio] = [useLinkedPredictionTradingAccount(), useLinkedPredictionPortfolioAccount()];
  const linked = { trading, portfolio, managed: null }[scope];
  const address = (linked?.accountAddress ?? managedAddress)?.toLowerCase() ?? null;
  const accountKey = `${userId}:${linked?.accountId ?? MANAGED_ACCOUNT_ID}:${address}`;

  const isEnabled = enabled && sdk !== null && userId !== undefined;
  const query = useQuery({
    // The user channel finds the list by the address.
    queryKey: ['polymarket-orders', accountKey, address],
    queryFn: () => listOrders(sdk, linked),
    enabled: isEnabled,
    staleTime: FRESH_MS,
  });
  const orders = query.data ?? NO_ORDERS;
  const cancellation = useMutation({ mutationFn: cancelOrders });
  const cancel = (orderIds: string[], keyPrefix: string) =>
    cancellation.mutateAsync({ sdk, userId, linked, orderIds, keyPrefix });

  return {
    orders,
    /** Missing until they have been read once. */
    data: query.data,
    isEnabled: enabled,
    isFetched: query.isFetched,
    /** Also without a network: nobody knows then that there are none. */
    isLoading: isEnabled && query.isPending,
    isError: query.isError,
    /** Changes with the listed account, so that views drop what they kept for the one before. */
    accountKey,
    fetchOrders: query.refetch,
    isCancelling: cancellation.isPending,
    cancelOrder: (orderId: string): Promise<void> => cancel([orderId], 'linked-cancel-order'),
    async cancelAllOrders(): Promise<void> {
      const orderIds = orders.map(({ id }) => id);
      if (orderIds.length > 0) await cancel(orderIds, 'linked-cancel-orders');
    },
    /** Null while the order is not final, and always for a linked account. */
    async readOrderStatus(orderId: string): Promise<FinalOrderStatus | null> {
      const { polymarketTrading } = needSdk(sdk);
      return linked ? null : readFinalOrderStatus(await polymarketTrading.getOrder(orderId), orderId);
    },
  };
}

function needSdk(sdk: NuvraSDK | null): NuvraSDK {
  if (!sdk) throw new Error('SDK not ready');
  return sdk;
}

async function listOrders(
  sdk: NuvraSDK | null,
  linked: LinkedPredictionAccount | null,
): Promise<PredictionOrder[]> {
  const answer = await noteOwner().settle(askForOrders(sdk, linked));
  const haveTraded = noteRestingOrders(linked?.accountId ?? MANAGED_ACCOUNT_ID, readRestingOrders(answer));
  if (haveTraded) triggerPostTradeRefetch();
  return readOrderRows(answer);
}

async function askForOrders(sdk: NuvraSDK | null, linked: LinkedPredictionAccount | null): Promise<unknown> {
  const { polymarketTrading } = needSdk(sdk);
  if (linked) {
    const { orders } = await createLinkedPredictionAccountsApi(getAccessToken).listOrders(linked.accountId);
    return orders;
  }
  try {
    return await polymarketTrading.getOrders();
  } catch (error) {
    // An account that was never authorised has never ordered.
    if (isPlatformCredsMissing(error)) return [];
    throw error;
  }
}

/** The venue answers with success, and lists the orders that it has not cancelled, by their ids, with the reasons. */
function needCancelled(answer: unknown): void {
  const body = isRecord(answer) && isRecord(answer.data) ? answer.data : answer;
  const others = isRecord(body) ? body.not_canceled : undefined;
  if (Object.keys(Object(others)).length === 0) return;
  throw new NuvraError('The order was not cancelled', 'ORDER_NOT_CANCELLED', 400, undefined, answer);
}

async function cancelOrders({ sdk, userId, linked, orderIds, keyPrefix }: Cancellation): Promise<void> {
  const owner = noteOwner();
  let cancelling: Promise<unknown>;
  if (linked) {
    const { accountId, signerAddress } = linked;
    if (!sdk || !userId || !signerAddress) {
      throw new DeviceSignerVaultError(
        'NEEDS_REIMPORT',
        translate('signer.error.cancelNeedsKey', 'Re-import this wallet to cancel its orders.'),
      );
    }
    // Lists of orders need no signer, and should not load one.
    const { linkedPredictionAccountSigner } = await owner.settle(
      import('../linked/signer/linkedPredictionAccountSigner'),
    );
    await owner.settle(
      linkedPredictionAccountSigner.confirmCancellation({ userId, signerAddress, accountId }),
    );
    const api = createLinkedPredictionAccountsApi(getAccessToken);
    cancelling = api.cancelOrders(accountId, orderIds, createIdempotencyKey(keyPrefix));
  } else {
    cancelling = needSdk(sdk).polymarketTrading.cancelOrders({ orderIds }).then(readAccepted);
  }
  try {
    needCancelled(await cancelling);
  } finally {
    // Also after a failure: only the answer may have been lost. The reserved cash is free again, too.
    if (owner.isCurrent()) triggerPostTradeRefetch(undefined, true);
  }
}
