import { useQuery } from '@tanstack/react-query';
import { useAuth } from '@/core/auth/AuthProvider';
import { retryOnce } from '@/core/query/queryClient';
import type { PnlHistoryRange } from '../header/headerRecords';
import { fetchPortfolioPnlHistory } from './pnlHistory';

export const PORTFOLIO_PNL_HISTORY_QUERY_KEY = 'portfolio-pnl-history';

interface PnlHistoryRequest {
  range: PnlHistoryRange;
  /** See `toPnlHistoryAccount`. */
  account: string;
  enabled?: boolean;
}

/** The profit curve of an account. Until the one of a new range is there, the last one stays. */
export function usePortfolioPnlHistory({ range, account, enabled = true }: PnlHistoryRequest) {
  const { user } = useAuth();
  const userId = user?.id;
  return useQuery({
    queryKey: [PORTFOLIO_PNL_HISTORY_QUERY_KEY, userId, account, range],
    queryFn: ({ signal }) => fetchPortfolioPnlHistory(range, account, signal),
    enabled: enabled && Boolean(userId),
    staleTime: 60_000,
    refetchInterval: 120_000,
    refetchIntervalInBackground: false,
    retry: retryOnce,
    placeholderData: (previous, previousQuery) => {
      const [, person, shown] = previousQuery?.queryKey ?? [];
      return person === userId && shown === account ? previous : undefined;
    },
  });
}
