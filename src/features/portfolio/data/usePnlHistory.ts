import { useQuery } from '@tanstack/react-query';
import * as v from 'valibot';
import { useAuth } from '@/core/auth/AuthProvider';
import { retryOnce } from '@/core/query/queryClient';
import { noteOwner } from '@/core/session/owner';
import { usePnlHistoryStore } from '@/features/positions/history/pnlHistoryStore';
import type { PnlHistoryRange, PnlPoint } from '../header/headerRecords';
import { fetchPortfolioPnlHistory } from './pnlHistory';

export const PORTFOLIO_PNL_HISTORY_QUERY_KEY = 'portfolio-pnl-history';

interface PnlHistoryRequest {
  range: PnlHistoryRange;
  /** See `toPnlHistoryAccount`. */
  account: string;
  enabled?: boolean;
}

const toSeriesKey = ({ range, account }: PnlHistoryRequest): string => `${account}:${range}`;

const FiniteNumber = v.pipe(v.number(), v.finite());
const KeptPoints = v.fallback(v.array(v.object({ time: FiniteNumber, value: FiniteNumber })), []);

/** The curve as it was last read, also before the app's start. Empty when there is none. */
export const useKeptPnlPoints = (request: PnlHistoryRequest): PnlPoint[] =>
  v.parse(
    KeptPoints,
    usePnlHistoryStore(({ series }) => series.get(toSeriesKey(request))),
  );

/** The profit curve of an account. Until the one of a new range is there, the last one stays. */
export function usePortfolioPnlHistory({ range, account, enabled = true }: PnlHistoryRequest) {
  const { user } = useAuth();
  const userId = user?.id;
  return useQuery({
    queryKey: [PORTFOLIO_PNL_HISTORY_QUERY_KEY, userId, account, range],
    async queryFn({ signal }) {
      const history = await noteOwner().settle(fetchPortfolioPnlHistory(range, account, signal));
      usePnlHistoryStore.getState().setSeries(toSeriesKey({ range, account }), history.points);
      return history;
    },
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
