import { useQueries } from '@tanstack/react-query';
import { holdFailure } from '@/core/query/readState';
import { parseNumeric } from '@/core/records';
import { useLinkedAccounts } from '@/core/trading/linked/linkedAccountStore';
import { linkedBalanceQuery } from '@/core/trading/linked/useLinkedPredictionAccountBalance';
import type { CashRead } from './portfolioTotals';

interface LinkedCash {
  accountId: string;
  /**
   * What can be spent, and what orders hold back while they can't be read. An account without a place for cash has none
   * that anybody could read.
   */
  read: CashRead;
  /** What buy orders hold back. */
  inOrders: number;
}

/** The cash of every linked account of the signed-in person, in dollars. */
export function useLinkedPredictionAccountsBalance({ enabled = true }: { enabled?: boolean } = {}) {
  const { accounts } = useLinkedAccounts();
  const queries = useQueries({ queries: accounts.map((account) => linkedBalanceQuery(account, enabled)) });
  const held = queries.map(({ data }) => parseNumeric(data?.pusd));
  return {
    /** All that an account holds, by its id; missing until it has been read. */
    balances: Object.fromEntries(accounts.map(({ accountId }, index) => [accountId, held[index]])),
    /** All of them together; one that has not been read counts as nothing. */
    balance: held.reduce<number>((sum, amount = 0) => sum + amount, 0),
    hasBalance: held.every((amount) => amount !== undefined),
    isLoaded: queries.every(({ isSuccess }) => isSuccess),
    isLoading: queries.some(({ isLoading }) => isLoading),
    isError: queries.some(({ isError }) => isError),
    cash: accounts.map(({ accountId, funderAddress }, index): LinkedCash => {
      const { data, isError = false, isFetched = false } = queries[index] ?? {};
      const available = parseNumeric(data?.available ?? data?.pusd);
      return {
        accountId,
        read: holdFailure({ data: available, isError: isError || !funderAddress, isFetched }),
        inOrders: (parseNumeric(data?.pusd) ?? 0) - (available ?? 0),
      };
    }),
    async refetch(): Promise<void> {
      await Promise.all(queries.map(({ refetch }) => refetch()));
    },
  };
}
