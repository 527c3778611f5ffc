import { useInfiniteQuery } from '@tanstack/react-query';
import * as v from 'valibot';
import { useAuthStore } from '@/core/auth/authStore';
import {
  buildPolymarketTradesPageParams,
  POLYMARKET_HISTORY_PAGE_SIZE,
} from '@/core/markets/account/historyPages';
import { readPagedList } from '@/core/query/pagedList';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import type { PredictionMarketService } from '@/core/sdk/predictions/PredictionMarketService';
import { useLinkedPredictionPortfolioAccount } from '@/core/trading/linked/linkedAccountStore';
import {
  ActivityPage,
  ClosedPositionsPage,
  type HistoryRecord,
  TradesPage,
  withNames,
} from './historyRecords';

/** The first elements of the queries' keys; the account's address comes second. */
export const ACTIVITY_QUERY_KEY = 'polymarket-activity';
export const TRADES_QUERY_KEY = 'polymarket-trades';
export const CLOSED_POSITIONS_QUERY_KEY = 'polymarket-closed-positions';

const FRESH_MS = 120_000;

export interface HistoryQueryOptions {
  enabled?: boolean;
}

/** What the shown account did besides trading: payouts, merges and the like. Its trades are listed here, too. */
export function usePolymarketActivity({ enabled = true }: HistoryQueryOptions = {}) {
  const { rows, reload, ...state } = useHistoryPages(
    ACTIVITY_QUERY_KEY,
    async (markets, user, offset) =>
      v.parse(ActivityPage, await markets.getActivity({ user, limit: POLYMARKET_HISTORY_PAGE_SIZE, offset })),
    enabled,
  );
  return { activity: rows, fetchActivity: reload, ...state };
}

export function usePolymarketTrades({ enabled = true }: HistoryQueryOptions = {}) {
  const { rows, reload, ...state } = useHistoryPages(
    TRADES_QUERY_KEY,
    async (markets, user, offset) =>
      v.parse(TradesPage, await markets.getTrades(buildPolymarketTradesPageParams(user, offset))),
    enabled,
  );
  return { trades: rows, fetchTrades: reload, ...state };
}

/** The latest come first. For figures over a whole period take `useClosedPositionsSince`. */
export function usePolymarketClosedPositions({ enabled = true }: HistoryQueryOptions = {}) {
  const { rows, reload, ...state } = useHistoryPages(
    CLOSED_POSITIONS_QUERY_KEY,
    async (markets, user, offset) =>
      v.parse(
        ClosedPositionsPage,
        await markets.getClosedPositions({
          user,
          limit: POLYMARKET_HISTORY_PAGE_SIZE,
          offset,
          sortBy: 'TIMESTAMP',
          sortDirection: 'DESC',
        }),
      ),
    enabled,
  );
  return { closedPositions: rows, fetchClosedPositions: reload, ...state };
}

/** Pages are joined as they come: something that happens between two reads can be in both. */
function useHistoryPages<Row extends HistoryRecord>(
  family: typeof ACTIVITY_QUERY_KEY | typeof TRADES_QUERY_KEY | typeof CLOSED_POSITIONS_QUERY_KEY,
  readPage: (markets: PredictionMarketService, user: string, offset: number) => Promise<(Row | null)[]>,
  enabled: boolean,
) {
  const { sdk } = useNuvraSDK();
  const linked = useLinkedPredictionPortfolioAccount();
  const ownAddress = useAuthStore(({ user }) => user?.polymarketProxyAddress);
  const address = linked?.accountAddress ?? ownAddress ?? undefined;
  const query = useInfiniteQuery({
    queryKey: [family, address],
    async queryFn({ pageParam }) {
      if (!sdk || !address) throw new Error('SDK not ready or proxy address missing');
      return withNames(await readPage(sdk.predictionMarkets, address, pageParam));
    },
    initialPageParam: 0,
    getNextPageParam: (last, pages) =>
      last.length >= POLYMARKET_HISTORY_PAGE_SIZE ? pages.length * POLYMARKET_HISTORY_PAGE_SIZE : undefined,
    enabled: enabled && sdk !== null && Boolean(address),
    staleTime: FRESH_MS,
  });
  return {
    ...readPagedList(query),
    rows: query.data?.pages.flat().filter((row) => row !== null) ?? [],
    reload: query.refetch,
    /** Something was read, maybe nothing but an empty list, or there is no account to read from. */
    hasLoaded: query.data !== undefined || !address,
  };
}
