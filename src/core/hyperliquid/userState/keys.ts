import type { QueryKey } from '@tanstack/react-query';
import { hyperliquidNetwork } from '../network';
import { hyperliquidKeys } from '../queryKeys';
import { normalizeRequestedDexNames, normalizeUserAddress } from './names';

export const USER_PERPS_STATE_QUERY_KEY_PREFIX = [
  ...hyperliquidKeys.all,
  'runtime',
  'userPerpsState',
] as const;
export const USER_SPOT_STATE_QUERY_KEY_PREFIX = [...hyperliquidKeys.all, 'runtime', 'userSpotState'] as const;
export const USER_ACTIVITY_STATE_QUERY_KEY_PREFIX = [
  ...hyperliquidKeys.all,
  'runtime',
  'userActivityState',
] as const;

export const runtimeNetworkKey = hyperliquidNetwork;

/** An address, or nothing while nobody is signed in. */
export type MaybeUser = string | null | undefined;

const userElements = (user: MaybeUser, dexNames?: readonly string[]) =>
  user ? [normalizeUserAddress(user), ...normalizeRequestedDexNames(dexNames)] : ['disabled'];

export function userPerpsStateQueryKey(user: MaybeUser, dexNames?: readonly string[]) {
  return [...USER_PERPS_STATE_QUERY_KEY_PREFIX, ...userElements(user, dexNames)] as const;
}

export function userActivityStateQueryKey(user: MaybeUser, dexNames?: readonly string[]) {
  return [...USER_ACTIVITY_STATE_QUERY_KEY_PREFIX, ...userElements(user, dexNames)] as const;
}

export function userSpotStateQueryKey(user: MaybeUser, network: string = runtimeNetworkKey()) {
  return [...USER_SPOT_STATE_QUERY_KEY_PREFIX, ...userElements(user), network] as const;
}

/** The extra dexes that a perps or activity key asks for. */
export function readRequestedDexNames(key: QueryKey): string[] {
  return normalizeRequestedDexNames(key.slice(4).filter((element) => typeof element === 'string'));
}
