/*
 * Holds the latest account records in memory, outside the query cache, so that pushes have
 * something to build on when no query is there. Setters file a record under the user named in it,
 * and the selectors look it up by the same normalized address. Records carry no network, so a
 * switch empties the store.
 */
import type { StateCreator } from 'zustand';
import { devtools } from 'zustand/middleware';
import { createPersonStore } from '@/core/stores/createStore';
import { onNetworkSwitch } from '../network';
import type { UserActivityState } from './activityState';
import type { MaybeUser } from './keys';
import { normalizeUserAddress } from './names';
import type { UserPerpsState } from './perpsState';
import type { UserSpotState } from './spotState';

/**
 * A record is missing until its first snapshot or push.
 */
interface UserRecords {
  perps?: UserPerpsState;
  spot?: UserSpotState;
  activity?: UserActivityState;
}

interface RuntimeState {
  users: Record<string, UserRecords>;
  setUserPerpsState(perps: UserPerpsState): void;
  setUserSpotState(spot: UserSpotState): void;
  setUserActivityState(activity: UserActivityState): void;
  reset(): void;
}

const createRuntimeState: StateCreator<RuntimeState> = (set) => {
  const put = (address: string, records: UserRecords) => {
    const user = normalizeUserAddress(address);
    // Replaces one kind of record and keeps the user's others: new spot balances leave `perps` as
    // it was. Other users' objects stay the same ones, so their selectors see no change.
    set(({ users }) => ({ users: { ...users, [user]: { ...users[user], ...records } } }));
  };
  return {
    users: {},
    setUserPerpsState: (perps) => put(perps.user, { perps }),
    setUserSpotState: (spot) => put(spot.user, { spot }),
    setUserActivityState: (activity) => put(activity.user, { activity }),
    // `set` merges, so the setters survive.
    reset: () => set({ users: {} }),
  };
};

/** The latest records of each user, from snapshots and pushes alike. The query cache receives the same ones. */
export const useHyperliquidRuntimeStore = createPersonStore(
  devtools(createRuntimeState, {
    name: 'hyperliquid-runtime-store',
    enabled: __DEV__,
  }) as StateCreator<RuntimeState>,
);

onNetworkSwitch(() => useHyperliquidRuntimeStore.getState().reset());

/**
 * Yields the stored object itself, or undefined for no user or an unknown one.
 */
const selectRecord =
  <Kind extends keyof UserRecords>(kind: Kind) =>
  (user: MaybeUser) =>
  (state: RuntimeState): UserRecords[Kind] =>
    user ? state.users[normalizeUserAddress(user)]?.[kind] : undefined;

export const selectRuntimeUserPerpsState = selectRecord('perps');
export const selectRuntimeUserSpotState = selectRecord('spot');
export const selectRuntimeUserActivityState = selectRecord('activity');
