/** Each push goes into the runtime store and into every cached query of its user, as one change. */
import { notifyManager, type QueryClient, type QueryKey } from '@tanstack/react-query';
import { hyperliquidKeys } from '../queryKeys';
import {
  createUserActivityState,
  getFillId,
  mergeUserFills,
  type OpenOrder,
  type UserActivityState,
  type UserFill,
} from './activityState';
import {
  readRequestedDexNames,
  USER_SPOT_STATE_QUERY_KEY_PREFIX,
  userActivityStateQueryKey,
  userPerpsStateQueryKey,
} from './keys';
import { MAIN_DEX_KEY, normalizeDexName, normalizeUserAddress } from './names';
import { type ClearinghouseState, createUserPerpsState, type UserPerpsState } from './perpsState';
import { pushed } from './pushed';
import {
  selectRuntimeUserActivityState,
  selectRuntimeUserPerpsState,
  useHyperliquidRuntimeStore,
} from './runtimeStore';
import {
  createUserSpotState,
  type SpotBalance,
  type SpotClearinghouseState,
  toSpotBalances,
} from './spotState';
import { normalizeTwapStates } from './twapStates';

/**
 * Gets the whole balance list of one push, not the difference from the one before.
 */
export type SpotBalanceListener = (balances: SpotBalance[]) => void;

/**
 * The address may be written in either case: records, keys and `pushed` all normalize it.
 */
interface Push {
  queryClient: QueryClient;
  userAddress: string;
}

/**
 * Asked anew at each use, because the store replaces its state object on every change and a kept
 * one would grow old.
 */
const runtime = () => useHyperliquidRuntimeStore.getState();

/**
 * The prefix ends at the user, so the queries of every dex list are found. One that holds no data
 * yet is found too, with `data` undefined. Its dex list is read back from its key.
 */
function findQueries<State>(queryClient: QueryClient, prefix: QueryKey) {
  return queryClient
    .getQueriesData<State>({ queryKey: prefix })
    .map(([key, data]) => ({ key, data, requestedDexNames: readRequestedDexNames(key) }));
}

/**
 * Everything is worked out before the batch; inside it the store and the queries are only written,
 * so query observers are told once, after all of them agree.
 */
export function applyUserPerpsStateRealtimeUpdate({
  queryClient,
  statesByDex,
  userAddress: user,
}: Push & { statesByDex: Record<string, ClearinghouseState> }): void {
  const dexStates = Object.entries(statesByDex).map(([dex, state]) => ({ dex, state }));
  // One time for the store, the queries and any answer that the push is later laid over.
  const update = { user, dexStates, updatedAt: Date.now() };
  const latest = createUserPerpsState({
    ...update,
    previousState: selectRuntimeUserPerpsState(user)(runtime()),
  });
  // Named after its dexes: a later push of the same dexes takes its place, while one of other
  // dexes stands beside it. The change builds on whatever record it is given, so dexes that the
  // push doesn't mention keep what the answer said.
  pushed.perps.tell(user, Object.keys(statesByDex).join(), (previousState) =>
    createUserPerpsState({ ...update, previousState }),
  );
  const queries = findQueries<UserPerpsState>(queryClient, userPerpsStateQueryKey(user));
  notifyManager.batch(() => {
    runtime().setUserPerpsState(latest);
    // A query without data starts from the store's new record. Its own dex list is passed along,
    // so a dex that was asked for stays listed even while it has no state.
    for (const { key, data = latest, requestedDexNames } of queries) {
      queryClient.setQueryData(
        key,
        createUserPerpsState({ ...update, requestedDexNames, previousState: data }),
      );
    }
  });
}

export function applyUserSpotStateRealtimeUpdate({
  listeners = [],
  queryClient,
  spotState,
  userAddress: user,
}: Push & { spotState: SpotClearinghouseState; listeners?: Iterable<SpotBalanceListener> }): void {
  // Built without a previous record: a push carries all balances, so a coin that is missing from
  // it is gone.
  const latest = createUserSpotState({ user, spotState });
  const balances = toSpotBalances(spotState);
  pushed.spot.tell(user, 'balances', () => latest);
  notifyManager.batch(() => {
    runtime().setUserSpotState(latest);
    // Writes only into queries that exist already; none is created for a user whom no query has
    // asked about.
    queryClient.setQueriesData(
      { queryKey: [...USER_SPOT_STATE_QUERY_KEY_PREFIX, normalizeUserAddress(user)] },
      latest,
    );
    // Called after both writes, so a listener that looks into the store or the cache finds these
    // balances there.
    for (const listener of listeners) listener(balances);
  });
}

/** The orders of an extra dex reach only the queries that asked for that dex. */
export function applyUserOpenOrdersRealtimeUpdate({
  dex: dexName,
  orders,
  queryClient,
  userAddress: user,
}: Push & { dex?: string; orders: OpenOrder[] }): void {
  // A missing or blank name means the main dex.
  const dex = normalizeDexName(dexName);
  const isMain = dex === MAIN_DEX_KEY;
  // The main dex's orders and those of an extra dex go in by different fields, so that replacing
  // one list leaves the others as they were.
  const update = isMain ? { user, openOrders: orders } : { user, openOrdersByDex: { [dex]: orders } };
  const previousState = selectRuntimeUserActivityState(user)(runtime());
  const latest = createUserActivityState({ ...update, previousState });
  const queries = findQueries<UserActivityState>(queryClient, userActivityStateQueryKey(user));
  // The name holds the dex, so `orders:main` and `orders:xyz` don't push each other out. An answer
  // that was not asked about this dex is returned unchanged.
  pushed.activity.tell(user, `orders:${dex}`, (state) =>
    isMain || state.dexNames.includes(dex)
      ? createUserActivityState({ ...update, previousState: state })
      : state,
  );
  notifyManager.batch(() => {
    // The store takes the orders of every dex, even of one that no query asked for.
    runtime().setUserActivityState(latest);
    for (const { key, data = latest, requestedDexNames } of queries) {
      if (!isMain && !requestedDexNames.includes(dex)) continue;
      queryClient.setQueryData(
        key,
        createUserActivityState({ ...update, requestedDexNames, previousState: data }),
      );
    }
  });
}

export function applyUserFillsRealtimeUpdate({
  fills,
  queryClient,
  userAddress: user,
}: Push & { fills: readonly UserFill[] }): void {
  // A fill that is known already stays as it is, so the same push may be applied twice without
  // harm. That lets it serve the store, the queries and later answers alike.
  const withFills = (previousState?: UserActivityState) =>
    createUserActivityState({ user, previousState, fills: mergeUserFills(previousState?.fills, fills) });
  const queries = findQueries<UserActivityState>(queryClient, userActivityStateQueryKey(user));
  // With nothing in the store yet, the first query's record is the base. Otherwise the store would
  // hold these fills without the orders that are already known.
  const latest = withFills(selectRuntimeUserActivityState(user)(runtime()) ?? queries[0]?.data);
  // Each tells only what is new.
  pushed.activity.tell(user, `fills:${getFillId(fills[0] ?? {})}`, withFills);
  notifyManager.batch(() => {
    runtime().setUserActivityState(latest);
    for (const { key, data = latest } of queries) queryClient.setQueryData(key, withFills(data));
  });
}

/** TWAP orders are kept in the query cache only. */
export function applyUserTwapStatesRealtimeUpdate({
  dex: dexName,
  queryClient,
  states,
  userAddress,
}: Push & { dex?: string; states: unknown }): void {
  // A blank name becomes undefined, which stands for the main dex in both the key and the entries.
  const dex = dexName?.trim() || undefined;
  queryClient.setQueryData(hyperliquidKeys.twapStates(userAddress, dex), normalizeTwapStates(states, dex));
}
