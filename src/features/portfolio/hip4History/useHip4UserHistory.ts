import { useEffect, useEffectEvent, useMemo, useRef } from 'react';
import { useAuth } from '@/core/auth/AuthProvider';
import { type Hip4MetadataMap, useHip4MetadataStore } from '@/core/hyperliquid/catalog/metadataStore';
import type {
  Hip4HistoricalOrder,
  Hip4OpenOrder,
  Hip4RecentActivityItem,
  Hip4UserFill,
} from '@/core/hyperliquid/orders/activityRecords';
import { getHip4AssetIdentityFromOrder } from '@/core/hyperliquid/orders/orderRecords';
import { useSettledOutcomes } from '@/core/hyperliquid/outcomes/settledOutcomes';
import type { OpenOrder } from '@/core/hyperliquid/userState/activityState';
import { useUserActivityState } from '@/core/hyperliquid/userState/queries';
import { useMinute } from '@/core/markets/useMinute';
import { holdFailure, type Read } from '@/core/query/readState';
import { useTranslation } from '@/ui/language';
import { enrichHip4HistoricalOrders, enrichHip4OpenOrders, enrichHip4UserFills } from './enrichActivity';
import { type Hip4Events, needsHip4HistorySettlement } from './outcomeSources';

export interface Hip4UserHistory {
  isAuthenticated: boolean;
  userAddress: string | undefined;
  openOrders: Hip4OpenOrder[];
  fills: Hip4UserFill[];
  historicalOrders: Hip4HistoricalOrder[];
  /** All of them, the latest first. */
  recentActivity: Hip4RecentActivityItem[];
  /** Of the orders and fills themselves. */
  read: Read;
  isSuccess: boolean;
  isLoading: boolean;
  isFetching: boolean;
  error: string | undefined;
  refetch(): Promise<unknown[]>;
}

const listOf = <Item>(value: Item[] | undefined): Item[] => (Array.isArray(value) ? value : []);

/** The outcomes that were traded and whose verdict nobody here knows yet. */
function findUndecided(
  activity: ReturnType<typeof useUserActivityState>['data'],
  events: Hip4Events,
  cachedOutcomes: Hip4MetadataMap,
  now: number,
): number[] {
  const { openOrders, fills, historicalOrders } = activity ?? {};
  const traded = [listOf(openOrders), listOf(fills), listOf(historicalOrders)]
    .flat()
    .flatMap((record) => getHip4AssetIdentityFromOrder(record)?.outcomeId ?? []);
  return [...new Set(traded)]
    .filter((outcomeId) => needsHip4HistorySettlement(outcomeId, events, cachedOutcomes, now))
    .sort((one, other) => one - other);
}

/** The person's orders and fills in outcome markets, with the outcomes' names and results. */
export function useHip4UserHistory(
  events: Hip4Events,
  { enabled = true }: { enabled?: boolean } = {},
): Hip4UserHistory {
  const { isAuthenticated, walletInfo } = useAuth();
  const { t } = useTranslation();
  const userAddress = (isAuthenticated && walletInfo?.bnbAddress) || undefined;
  const cachedOutcomes = useHip4MetadataStore(({ outcomes }) => outcomes);
  const now = useMinute();

  const activity = useUserActivityState(userAddress, [], { enabled, staleTime: 5000 });
  const { data } = activity;
  useEndedOrders(data?.openOrders, () => {
    if (enabled && userAddress) void activity.refetch();
  });
  // Handed on to a hook below, they would otherwise be looked for at every drawing.
  const undecided = useMemo(
    () => findUndecided(data, events, cachedOutcomes, now),
    [data, events, cachedOutcomes, now],
  );
  const settled = useSettledOutcomes(undecided, { enabled: enabled && userAddress !== undefined });

  const knowledge = { events, cachedOutcomes, settledOutcomes: settled.data, now, t };
  const openOrders = enrichHip4OpenOrders(listOf(data?.openOrders), knowledge);
  const fills = enrichHip4UserFills(listOf(data?.fills), knowledge);
  const historicalOrders = enrichHip4HistoricalOrders(listOf(data?.historicalOrders), knowledge);

  const isAsking = undecided.length > 0;
  return {
    isAuthenticated,
    userAddress,
    openOrders,
    fills,
    historicalOrders,
    recentActivity: mergeRecentActivity(openOrders, fills, historicalOrders),
    read: holdFailure(activity),
    isSuccess: activity.isSuccess && (!isAsking || settled.isSuccess),
    isLoading: activity.isLoading || settled.isLoading,
    isFetching: activity.isFetching || settled.isFetching,
    error: activity.error?.message ?? settled.error?.message,
    async refetch() {
      if (!enabled || !userAddress) return [];
      return Promise.all([activity.refetch(), ...(isAsking ? [settled.refetch()] : [])]);
    },
  };
}

/** The exchange pushes which orders rest in the book, but not what became of those that have left it. */
function useEndedOrders(openOrders: OpenOrder[] | undefined, readAgain: () => void): void {
  const resting = listOf(openOrders)
    .map(({ oid }) => oid)
    .join();
  const known = useRef(resting);
  const compare = useEffectEvent((now: string) => {
    const orders = now.split(',');
    const haveLeft =
      known.current !== '' && known.current.split(',').some((order) => !orders.includes(order));
    known.current = now;
    if (haveLeft) readAgain();
  });
  useEffect(() => compare(resting), [resting]);
}

function mergeRecentActivity(
  openOrders: readonly Hip4OpenOrder[],
  fills: readonly Hip4UserFill[],
  orders: readonly Hip4HistoricalOrder[],
): Hip4RecentActivityItem[] {
  const items: Hip4RecentActivityItem[] = [
    ...openOrders.map((openOrder) => ({ ...head('open', openOrder), type: 'orders' as const, openOrder })),
    ...fills.map((fill) => ({ ...head('fill', fill), type: 'fills' as const, fill })),
    ...orders.map((order) => ({ ...head('order', order), type: 'orders' as const, order })),
  ];
  return items.sort((one, other) => (other.timestamp ?? 0) - (one.timestamp ?? 0));
}

const head = (kind: string, { id, timestamp }: { id: string; timestamp: number | null }) => ({
  id: `${kind}:${id}`,
  timestamp,
});
