import type { InvalidateQueryFilters, QueryClient } from '@tanstack/react-query';
import { hyperliquidKeys } from '../queryKeys';
import {
  type MaybeUser,
  userActivityStateQueryKey,
  userPerpsStateQueryKey,
  userSpotStateQueryKey,
} from './keys';

// The perps and activity keys end at the user, so they reach the queries of every dex list.
const SCOPE_KEYS = {
  activity: userActivityStateQueryKey,
  perps: userPerpsStateQueryKey,
  spot: userSpotStateQueryKey,
  twap: hyperliquidKeys.twapStates,
  userAbstraction: hyperliquidKeys.userAbstraction,
};

export type HyperliquidScope = keyof typeof SCOPE_KEYS;

/** Reads again what an action has changed in the user's account. Never fails. */
export async function refreshHyperliquidScopes({
  queryClient,
  user,
  scopes,
  refetchType = 'active',
}: {
  queryClient: QueryClient;
  user: MaybeUser;
  scopes: readonly HyperliquidScope[];
  refetchType?: InvalidateQueryFilters['refetchType'];
}): Promise<void> {
  if (!user) return;
  await Promise.allSettled(
    [...new Set(scopes)].map((scope) =>
      queryClient.invalidateQueries({ queryKey: SCOPE_KEYS[scope](user), refetchType }),
    ),
  );
}
