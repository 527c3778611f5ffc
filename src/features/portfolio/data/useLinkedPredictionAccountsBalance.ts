import { useQueries } from '@tanstack/react-query';
import { holdFailure } from '@/core/query/readState';
import { parseNumeric } from '@/core/records';
import { useLinkedAccounts } from '@/core/trading/linked/linkedAccountStore';
import { linkedBalanceQuery } from '@/core/trading/linked/useLinkedPredictionAccountBalance';
import type { CashRead } from './portfolioTotals';

interface LinkedCash {
  accountId: string;
  /** What can be spent. An account without a place for cash has none that anybody could read. */
  read: CashRead;
  /** What buy orders hold back. */
  inOrders: number;
}

/** The cash of every linked account of the signed-in person, in dollars. */
export function useLinkedPredictionAccountsBalance({ enabled = true }: { enabled?: boolean } = {}) {
  const { accounts } = useLinkedAccounts();
  const queries = useQueries({ queries: accounts.map((account) => linkedBalanceQuery(account, enabled)) });
  return {
    cash: accounts.map(({ accountId, funderAddress }, index): LinkedCash => {
      const { data, isError = false, isFetched = false } = queries[index] ?? {};
      const available = parseNumeric(data?.available);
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
