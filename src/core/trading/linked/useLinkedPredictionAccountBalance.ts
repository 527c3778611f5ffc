import { queryOptions, useQuery } from '@tanstack/react-query';
import { formatRawAmount } from '@/core/chains/decimalAmounts';
import { POLYGON_STABLECOIN_DECIMALS } from '@/core/chains/polygonTokens';
import { isRecord } from '@/core/records';
import { isRefusalStatus } from '@/core/sdk/NuvraError';
import { getAccessToken } from '@/core/session';
import { waitAtMost } from '@/platform/timeLimit';
import type { LinkedPredictionAccount } from './linkedAccountRecords';
import { useLinkedPredictionPortfolioAccount, useLinkedPredictionTradingAccount } from './linkedAccountStore';
import { createLinkedPredictionAccountsApi } from './linkedPredictionAccountsApi';

interface LinkedAccountBalance {
  /** Decimal text. */
  pusd: string;
  /** Of it, what no open order holds back. */
  available: string;
  usdce: string;
  /** Base units. */
  pusdRaw: string;
  usdceRaw: string;
}

/** The orders change while the cash is being read. What doesn't belong together is read again, but not for ever. */
const MOST_READINGS = 3;

/** Somebody looks at "Loading cash balance…" meanwhile. */
const LISTING_MS = 8000;

class OrdersNotListedError extends Error {
  /** So that it is not waited for once more. */
  override name = 'TimeoutError';
}

/** An account that is not authenticated with the venue has no orders that anybody could list. */
async function readCashInOrders({ accountId }: LinkedPredictionAccount): Promise<bigint> {
  const rows = await import('../orders/orderRows');
  try {
    const listing = createLinkedPredictionAccountsApi(getAccessToken).listOrders(accountId);
    const answer = await waitAtMost(LISTING_MS, listing);
    if (!answer) throw new OrdersNotListedError('The open orders were not listed in time.');
    return rows.readCashInOrders(answer.orders);
  } catch (error) {
    if (isRecord(error) && isRefusalStatus(error.status)) return 0n;
    throw error;
  }
}

async function readBalance(account: LinkedPredictionAccount | null): Promise<LinkedAccountBalance> {
  if (!account?.funderAddress) throw new Error('Linked account missing');
  const { polygonService } = await import('@/core/chains/evm/PolygonService');
  const readCash = () => polygonService.getCashBalances(account.funderAddress);
  let inOrders = await readCashInOrders(account);
  let cash = await readCash();
  for (let readings = 1; inOrders > 0n && readings < MOST_READINGS; readings++) {
    const before = inOrders;
    inOrders = await readCashInOrders(account);
    if (inOrders === before) break;
    cash = await readCash();
  }
  const { pusd, usdce } = cash;
  const format = (units: bigint) => formatRawAmount(units, POLYGON_STABLECOIN_DECIMALS);
  return {
    pusd: format(pusd),
    available: format(pusd > inOrders ? pusd - inOrders : 0n),
    usdce: format(usdce),
    pusdRaw: String(pusd),
    usdceRaw: String(usdce),
  };
}

/** One read for every screen that shows the account's cash, alone or among others. */
export const linkedBalanceQuery = (account: LinkedPredictionAccount | null, enabled = true) =>
  queryOptions({
    queryKey: ['linked-prediction-account-balance', account?.accountId, account?.funderAddress],
    queryFn: () => readBalance(account),
    enabled: enabled && Boolean(account?.funderAddress),
    staleTime: 15_000,
    refetchInterval: 20_000,
    refetchIntervalInBackground: false,
  });

/** The cash of this account, read from the chain. */
export function useBalanceOfLinkedAccount(account: LinkedPredictionAccount | null, enabled = true) {
  const { data, isLoading, isFetched, error, refetch } = useQuery(linkedBalanceQuery(account, enabled));
  return {
    account,
    /** What can be spent. */
    balance: data?.available,
    legacyBalance: data?.usdce,
    isBalanceLoaded: data !== undefined,
    isLoading,
    isFetched,
    error,
    refetch,
  };
}

/** The cash of the linked account that trades, or of the one that the portfolio shows. */
export function useLinkedPredictionAccountBalance({
  scope = 'portfolio',
  enabled = true,
}: {
  scope?: 'trading' | 'portfolio';
  enabled?: boolean;
} = {}) {
  const trading = useLinkedPredictionTradingAccount();
  const shown = useLinkedPredictionPortfolioAccount();
  return useBalanceOfLinkedAccount(scope === 'trading' ? trading : shown, enabled);
}
