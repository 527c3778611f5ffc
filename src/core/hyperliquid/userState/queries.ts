/*
 * Describes how each part of a user's account is read and cached, and gives screens hooks onto it.
 * The query builders take the common settings from `forUser` and then override some, so the spread
 * has to come first. Perps, spot and activity are read through the snapshot functions, and pushes
 * write into the same cache entries between reads. Orders, fills and order history are selections
 * from one activity record, so hooks with the same user and dex names share one read.
 */
import { queryOptions, useQuery } from '@tanstack/react-query';
import { useSyncExternalStore } from 'react';
import * as v from 'valibot';
import { retryTwice } from '@/core/query/queryClient';
import { FilledText } from '@/core/schemas';
import { loadInfoClient } from '../loadClients';
import { onNetworkSwitch } from '../network';
import { hyperliquidKeys } from '../queryKeys';
import {
  selectUserActivityFills,
  selectUserActivityHistoricalOrders,
  selectUserActivityOpenOrders,
} from './activityState';
import {
  type MaybeUser,
  runtimeNetworkKey,
  userActivityStateQueryKey,
  userPerpsStateQueryKey,
  userSpotStateQueryKey,
} from './keys';
import { type ClearinghouseState, selectMainClearinghouseState } from './perpsState';
import { bootstrapUserActivityState, bootstrapUserPerpsState, bootstrapUserSpotState } from './snapshots';

/** What all queries of one user's account have in common. */
function forUser<Data>(user: MaybeUser, read: (user: string) => Promise<Data>) {
  return {
    // `enabled` only stops automatic reads; a manual `refetch` still gets here without a user and
    // must fail rather than ask about nobody.
    queryFn: () => (user ? read(user) : Promise.reject(new Error('No user address specified'))),
    enabled: Boolean(user),
    staleTime: 10_000,
    gcTime: 60_000,
    retry: retryTwice,
  };
}

/**
 * Here a record counts as fresh for 30 seconds instead of the common 10.
 */
export const userPerpsStateQuery = (user: MaybeUser, dexNames?: readonly string[]) =>
  queryOptions({
    ...forUser(user, (address) => bootstrapUserPerpsState({ user: address, dexNames })),
    queryKey: userPerpsStateQueryKey(user, dexNames),
    staleTime: 30_000,
  });

/**
 * The network goes into the key only, which gives each network an entry of its own; the read
 * itself isn't told of it.
 */
export const userSpotStateQuery = (user: MaybeUser, network?: string) =>
  queryOptions({
    ...forUser(user, (address) => bootstrapUserSpotState({ user: address })),
    queryKey: userSpotStateQueryKey(user, network),
  });

const userActivityStateQuery = (user: MaybeUser, dexNames?: readonly string[]) =>
  queryOptions({
    ...forUser(user, (address) => bootstrapUserActivityState({ user: address, dexNames })),
    queryKey: userActivityStateQueryKey(user, dexNames),
  });

/** Whether the account keeps spot and perps money apart, in the exchange's words. */
export const fetchUserAbstraction = async (user: string): Promise<string> =>
  v.parse(FilledText, await (await loadInfoClient()).userAbstraction({ user }));

/**
 * Without a user the key still needs a value, so all such queries share the entry `disabled`,
 * which isn't read by itself. The answer is fresh for one minute and kept for ten after its last
 * use.
 */
export const userAbstractionQuery = (user: MaybeUser) =>
  queryOptions({
    ...forUser(user, fetchUserAbstraction),
    queryKey: hyperliquidKeys.userAbstraction(user || 'disabled'),
    staleTime: 60_000,
    gcTime: 600_000,
  });

export function useUserSpotState(user: MaybeUser, { enabled = true }: { enabled?: boolean } = {}) {
  // Renders again on a network switch, so that the key changes and the other network's balances
  // are not shown as this one's.
  const network = useSyncExternalStore(onNetworkSwitch, runtimeNetworkKey);
  // A caller can turn the query off, but can't turn it on without an address.
  return useQuery({ ...userSpotStateQuery(user, network), enabled: Boolean(user) && enabled });
}

/**
 * `staleTime` belongs to the calling hook, not to the cache entry: two screens may share a record
 * and differ on when it is old.
 */
export function useUserActivityState(
  user: MaybeUser,
  dexNames?: readonly string[],
  { enabled = true, staleTime = 10_000 }: { enabled?: boolean; staleTime?: number } = {},
) {
  return useQuery({
    ...userActivityStateQuery(user, dexNames),
    enabled: Boolean(user) && enabled,
    staleTime,
  });
}

/** Margin and positions on the main dex. */
export function useAccountBalance<Selected = ClearinghouseState | undefined>(
  user: MaybeUser,
  { select }: { select?: (main: ClearinghouseState | undefined) => Selected } = {},
) {
  // No dex names are given, so only the main dex is asked for.
  return useQuery({
    ...userPerpsStateQuery(user),
    // Without `select` the result type is its default, the state itself, and that is what the cast
    // relies on.
    select(perps) {
      // Undefined when the record has no state for the main dex, so a given `select` must cope
      // with that.
      const main = selectMainClearinghouseState(perps);
      return select ? select(main) : (main as Selected);
    },
  });
}

export function useUserAbstraction(user: MaybeUser) {
  return useQuery(userAbstractionQuery(user));
}

/** The open orders of the main dex, then those of `dexNames`. */
export function useOpenOrders(user: MaybeUser, dexNames: readonly string[] = []) {
  return useQuery({
    ...userActivityStateQuery(user, dexNames),
    staleTime: 5000,
    // The names are used twice: in the key they settle what is read, and here they keep out orders
    // of other dexes that the record may hold.
    select: (activity) => selectUserActivityOpenOrders(activity, dexNames),
  });
}

/** The user's fills. */
export function useTrades(user: MaybeUser, dexNames?: readonly string[]) {
  // The selector is the same function on every render, so it runs again only when the record
  // changes.
  return useQuery({ ...userActivityStateQuery(user, dexNames), select: selectUserActivityFills });
}

export function useHistoricalOrders(user: MaybeUser, dexNames?: readonly string[]) {
  return useQuery({ ...userActivityStateQuery(user, dexNames), select: selectUserActivityHistoricalOrders });
}
