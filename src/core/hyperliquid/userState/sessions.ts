/** A user's live account. Screens never subscribe themselves: they hold a share in one of these sessions. */
import type { SubscriptionClient } from '@nktkas/hyperliquid';
import type { QueryClient } from '@tanstack/react-query';
import * as v from 'valibot';
import { maybe, validItems } from '@/core/schemas';
import { onSignedOut } from '@/core/signOut';
import { reading } from '../answers';
import { createSharedStreams, type RetainHandle, reportRealtimeFailure } from '../realtime/sharedStream';
import { OpenOrders, UserFills } from './activityState';
import { runtimeNetworkKey } from './keys';
import { MAIN_DEX_KEY, normalizeRequestedDexNames, normalizeUserAddress } from './names';
import { ClearinghouseState } from './perpsState';
import {
  applyUserFillsRealtimeUpdate,
  applyUserOpenOrdersRealtimeUpdate,
  applyUserPerpsStateRealtimeUpdate,
  applyUserSpotStateRealtimeUpdate,
  applyUserTwapStatesRealtimeUpdate,
  type SpotBalanceListener,
} from './pushes';
import { SpotClearinghouseState } from './spotState';

/**
 * Pairs of dex name and state, which later become an object by name.
 */
const AllDexsMessage = v.object({
  /** A dex that can't be read keeps its previous state. */
  clearinghouseStates: validItems(v.tuple([v.string(), ClearinghouseState])),
});
const MainDexMessage = v.object({ clearinghouseState: ClearinghouseState });
const SpotMessage = v.object({ spotState: SpotClearinghouseState });
const OrdersMessage = v.object({ orders: OpenOrders });
const FillsMessage = v.object({ fills: UserFills });
/**
 * The states stay unchecked here, as `normalizeTwapStates` drops the unusable ones. User and dex
 * may be missing and are then taken from the request.
 */
const TwapMessage = v.object({
  user: maybe(v.string()),
  dex: maybe(v.string()),
  states: v.array(v.unknown()),
});

interface SessionRequest {
  client?: SubscriptionClient;
  queryClient: QueryClient;
  userAddress: string;
}

/**
 * One pool for all four kinds of session, which the keys tell apart. Only spot sessions hand in a
 * listener.
 */
const sessions = createSharedStreams<SpotBalanceListener>();

/** Query clients share no session. Numbering them keeps none alive after its last session. */
const cacheNumbers = new WeakMap<QueryClient, number>();
let lastCacheNumber = 0;

/**
 * Requests with equal keys share a session, so whatever changes what is received must be in
 * `detail`. The activity of `0xABC` on `zed` and `xyz` gives `1:activity:0xabc:xyz|zed` in the
 * first cache.
 */
function sessionKey(kind: string, { queryClient, userAddress }: SessionRequest, detail = ''): string {
  if (!cacheNumbers.has(queryClient)) cacheNumbers.set(queryClient, ++lastCacheNumber);
  return [cacheNumbers.get(queryClient), kind, normalizeUserAddress(userAddress), detail].join(':');
}

// Ends every session at sign-out, whoever still holds a share.
onSignedOut('hyperliquid user subscriptions', sessions.closeAll);

/** Follows all dexes, or the main one when that is refused or the session's first holder wants no more. */
export function retainUserPerpsStateRealtime(
  request: SessionRequest & { subscribeAllDexsClearinghouseState?: boolean },
): RetainHandle {
  const { client, queryClient, userAddress: user, subscribeAllDexsClearinghouseState = true } = request;
  const hasUserAddress = Boolean(user);
  const apply = (statesByDex: Record<string, ClearinghouseState>) =>
    applyUserPerpsStateRealtimeUpdate({ queryClient, statesByDex, userAddress: user });
  // The key leaves out whether all dexes are wanted, so a later holder joins the running session
  // as it is.
  return sessions.retain(sessionKey('perps', request), {
    client,
    failure: {
      operation: 'user_perps_state_realtime_subscribe',
      context: { hasUserAddress, subscribeAllDexsClearinghouseState },
    },
    async start(subscribe) {
      // False when all dexes aren't wanted or the subscription didn't come about; either way the
      // main dex is tried next. A refusal is reported on its own, as the session may still
      // succeed.
      const followsAllDexes =
        subscribeAllDexsClearinghouseState &&
        (await subscribe(
          (socket, options) =>
            socket.allDexsClearinghouseState(
              { user },
              reading(AllDexsMessage, (event) => apply(Object.fromEntries(event.clearinghouseStates))),
              options,
            ),
          (refusal) =>
            reportRealtimeFailure(refusal, {
              operation: 'all_dexs_clearinghouse_state_subscribe',
              context: { hasUserAddress },
            }),
        ));
      // The main dex is among all of them, so following it too would apply its state twice.
      if (followsAllDexes) return;
      // These messages name one dex, so the extra dexes keep the states they had.
      await subscribe((socket, options) =>
        socket.clearinghouseState(
          { user },
          reading(MainDexMessage, (event) => apply({ [MAIN_DEX_KEY]: event.clearinghouseState })),
          options,
        ),
      );
    },
  });
}

export function retainUserSpotStateRealtime(
  request: SessionRequest & { onSpotBalances?: SpotBalanceListener },
): RetainHandle {
  const { client, queryClient, userAddress } = request;
  // The network is part of the key, so after a switch a new request doesn't join the old network's
  // session.
  return sessions.retain(sessionKey('spot', request, runtimeNetworkKey()), {
    client,
    holder: request.onSpotBalances,
    failure: {
      operation: 'user_spot_state_realtime_subscribe',
      feature: 'hyperliquid',
      context: { hasUserAddress: Boolean(userAddress) },
    },
    // The listeners are asked for at each message, not once at the start, so holders who join or
    // leave later are taken into account.
    start: (subscribe, listeners) =>
      subscribe((socket, options) =>
        socket.spotState(
          { user: userAddress },
          reading(SpotMessage, ({ spotState }) =>
            applyUserSpotStateRealtimeUpdate({ listeners: listeners(), queryClient, spotState, userAddress }),
          ),
          options,
        ),
      ),
  });
}

/** Open orders on the main dex and on `dexNames`, and fills. */
export function retainUserActivityRealtime(
  request: SessionRequest & { dexNames?: readonly string[] },
): RetainHandle {
  const { client, queryClient, userAddress } = request;
  // Normalized before it goes into the key: `['zed', 'XYZ']` and `['xyz', 'zed']` share one
  // session.
  const dexNames = normalizeRequestedDexNames(request.dexNames);
  return sessions.retain(sessionKey('activity', request, dexNames.join('|')), {
    client,
    failure: {
      operation: 'user_activity_realtime_subscribe',
      context: { hasUserAddress: Boolean(userAddress) },
    },
    async start(subscribe) {
      // Each dex has a subscription of its own, and its messages are filed under the dex of this
      // call. Undefined is the main dex.
      const followOrders = (dex?: string) =>
        subscribe((socket, options) =>
          socket.openOrders(
            { user: userAddress, dex },
            reading(OrdersMessage, ({ orders }) =>
              applyUserOpenOrdersRealtimeUpdate({ dex, orders, queryClient, userAddress }),
            ),
            options,
          ),
        );
      // The order subscriptions start together. If one of them rejects, so does the start, and the
      // fills are not subscribed to.
      await Promise.all([undefined, ...dexNames].map(followOrders));
      await subscribe((socket, options) =>
        socket.userFills(
          { user: userAddress },
          reading(FillsMessage, ({ fills }) =>
            applyUserFillsRealtimeUpdate({ fills, queryClient, userAddress }),
          ),
          options,
        ),
      );
    },
  });
}

export function retainUserTwapStatesRealtime(request: SessionRequest & { dex?: string }): RetainHandle {
  const { client, queryClient, userAddress } = request;
  // Trimmed the same way as when the push is stored, so that the session and the cache entry agree
  // on the dex.
  const dex = request.dex?.trim() || undefined;
  return sessions.retain(sessionKey('twap', request, dex ?? MAIN_DEX_KEY), {
    client,
    failure: {
      operation: 'twap_states_realtime_subscribe',
      context: { hasUserAddress: Boolean(userAddress), dex },
    },
    // What the message says of its user and dex goes before the request. A blank dex in it falls
    // back to the session's own.
    start: (subscribe) =>
      subscribe((socket, options) =>
        socket.twapStates(
          { user: userAddress, dex },
          reading(TwapMessage, (event) =>
            applyUserTwapStatesRealtimeUpdate({
              dex: event.dex?.trim() || dex,
              queryClient,
              states: event.states,
              userAddress: event.user || userAddress,
            }),
          ),
          options,
        ),
      ),
  });
}
