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
  /** Of it, what no open order holds back. Missing while the orders have never been read. */
  available?: string;
  usdce: string;
  /** Base units. */
  pusdRaw: string;
  inOrdersRaw?: string;
  usdceRaw: string;
}

/** The orders change while the cash is being read. What doesn't belong together is read again, but not for ever. */
const MOST_READINGS = 3;

/** Somebody looks at "Loading cash balance…" meanwhile. */
const LISTING_MS = 8000;
const REFRESH_MS = 20_000;
const REFRESH_WITHOUT_ORDERS_MS = 4000;

const ORDERS_UNKNOWN = new Error('The open orders can’t be read.');

/** An account that is not authenticated with the venue has no orders that anybody could list. */
async function readCashInOrders({ accountId }: LinkedPredictionAccount): Promise<bigint> {
  const rows = await import('../orders/orderRows');
  try {
    const listing = createLinkedPredictionAccountsApi(getAccessToken).listOrders(accountId);
    const answer = await waitAtMost(LISTING_MS, listing);
    if (!answer) throw ORDERS_UNKNOWN;
    return rows.readCashInOrders(answer.orders);
  } catch (error) {
    if (isRecord(error) && isRefusalStatus(error.status)) return 0n;
    throw error;
  }
}

/** The cash lies on the chain and is known without the orders: while they can't be read, the last known ones count. */
async function readBalance(
  account: LinkedPredictionAccount | null,
  { inOrdersRaw }: Partial<LinkedAccountBalance> = {},
): Promise<LinkedAccountBalance> {
  if (!account?.funderAddress) throw new Error('Linked account missing');
  const { polygonService } = await import('@/core/chains/evm/PolygonService');
  const readCash = () => polygonService.getCashBalances(account.funderAddress);
  const lastKnown = inOrdersRaw === undefined ? undefined : BigInt(inOrdersRaw);
  let inOrders = await readCashInOrders(account).catch(() => lastKnown);
  let cash = await readCash();
  for (let readings = 1; inOrders && readings < MOST_READINGS; readings++) {
    const before = inOrders;
    inOrders = await readCashInOrders(account).catch(() => before);
    if (inOrders === before) break;
    cash = await readCash();
  }
  const { pusd, usdce } = cash;
  const format = (units: bigint) => formatRawAmount(units, POLYGON_STABLECOIN_DECIMALS);
  return {
    pusd: format(pusd),
    ...(inOrders !== undefined && {
      available: format(pusd > inOrders ? pusd - inOrders : 0n),
      inOrdersRaw: String(inOrders),
    }),
    usdce: format(usdce),
    pusdRaw: String(pusd),
    usdceRaw: String(usdce),
  };
}

/** One read for every screen that shows the account's cash, alone or among others. */
export const linkedBalanceQuery = (account: LinkedPredictionAccount | null, enabled = true) =>
  queryOptions({
    queryKey: ['linked-prediction-account-balance', account?.accountId, account?.funderAddress],
    queryFn: ({ client, queryKey }) => readBalance(account, client.getQueryData(queryKey)),
    enabled: enabled && Boolean(account?.funderAddress),
    staleTime: 15_000,
    refetchInterval: ({ state: { data } }) =>
      data && data.available === undefined ? REFRESH_WITHOUT_ORDERS_MS : REFRESH_MS,
    refetchIntervalInBackground: false,
  });

/** The cash of this account, read from the chain. */
export function useBalanceOfLinkedAccount(account: LinkedPredictionAccount | null, enabled = true) {
  const { data, isLoading, isFetched, error, refetch } = useQuery(linkedBalanceQuery(account, enabled));
  const isAvailableKnown = data?.available !== undefined;
  return {
    account,
    /** What can be spent. */
    balance: data?.available,
    legacyBalance: data?.usdce,
    isBalanceLoaded: isAvailableKnown,
    isLoading,
    isFetched,
    error: error ?? (data && !isAvailableKnown ? ORDERS_UNKNOWN : null),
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
