import { useQueries } from '@tanstack/react-query';
import { holdFailure } from '@/core/query/readState';
import type { LinkedPredictionAccount } from '@/core/trading/linked/linkedAccountRecords';
import { useLinkedAccounts } from '@/core/trading/linked/linkedAccountStore';
import type { CashRead } from './portfolioTotals';

async function readDollars(funderAddress: string): Promise<number> {
  const { polygonService } = await import('@/core/chains/evm/PolygonService');
  return Number(await polygonService.getPusdBalance(funderAddress)) / 1e6;
}

/** The cash of every linked account of the signed-in person, in dollars. */
export function useLinkedPredictionAccountsBalance({ enabled = true }: { enabled?: boolean } = {}) {
  const { accounts } = useLinkedAccounts();
  const queries = useQueries({
    queries: accounts.map(({ accountId, funderAddress }: LinkedPredictionAccount) => ({
      // The balance of one account alone has a key, and a shape, of its own.
      queryKey: [
        'linked-prediction-account-balance',
        'portfolio-overview',
        accountId,
        funderAddress,
      ] as const,
      queryFn: () => readDollars(funderAddress),
      enabled: enabled && Boolean(funderAddress),
      staleTime: 15_000,
      refetchInterval: 20_000,
      refetchIntervalInBackground: false,
    })),
  });
  const named = accounts.map(({ accountId, funderAddress }, index) => {
    const query = queries[index];
    const read: CashRead = query ? holdFailure(query) : { data: undefined, isError: false };
    return { accountId, funderAddress, read };
  });
  return {
    /** By account id; missing until it has been read. */
    balances: Object.fromEntries(named.map(({ accountId, read }) => [accountId, read.data])),
    /** Of the accounts that have a place for cash. */
    reads: named.flatMap(({ funderAddress, read }) => (funderAddress ? read : [])),
    /** All of them together; one that has not been read counts as nothing. */
    balance: queries.reduce((sum, { data = 0 }) => sum + data, 0),
    hasBalance: queries.every(({ data }) => data !== undefined),
    isLoaded: queries.every(({ isSuccess }) => isSuccess),
    isLoading: queries.some(({ isLoading }) => isLoading),
    isError: queries.some(({ isError }) => isError),
    async refetch(): Promise<void> {
      await Promise.all(queries.map(({ refetch }) => refetch()));
    },
  };
}
