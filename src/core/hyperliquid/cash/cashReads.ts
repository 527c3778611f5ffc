import type { QueryClient } from '@tanstack/react-query';
import { selectMainClearinghouseState, type UserPerpsState } from '../userState/perpsState';
import {
  fetchUserAbstraction,
  userAbstractionQuery,
  userPerpsStateQuery,
  userSpotStateQuery,
} from '../userState/queries';
import { bootstrapUserPerpsState, bootstrapUserSpotState } from '../userState/snapshots';
import { selectSpotClearinghouseState, type UserSpotState } from '../userState/spotState';
import { deriveHyperliquidCashState, type HyperliquidCashState } from './cashState';

/** What is not given is asked of the exchange. */
export interface CashReaders {
  getCashState?(user: string): Promise<HyperliquidCashState>;
  getUserAbstraction?(user: string): Promise<string | null | undefined>;
  getUserPerpsState?(user: string): Promise<UserPerpsState | undefined>;
  getUserSpotState?(user: string): Promise<UserSpotState | undefined>;
}

export async function getHyperliquidCashState(
  user: string,
  readers: CashReaders = {},
): Promise<HyperliquidCashState> {
  if (readers.getCashState) return readers.getCashState(user);
  const [abstraction, perps, spot] = await Promise.all([
    readers.getUserAbstraction?.(user) ?? fetchUserAbstraction(user),
    readers.getUserPerpsState?.(user) ?? bootstrapUserPerpsState({ user }),
    readers.getUserSpotState?.(user) ?? bootstrapUserSpotState({ user }),
  ]);
  return deriveHyperliquidCashState({
    abstraction,
    perpsState: selectMainClearinghouseState(perps),
    spotState: selectSpotClearinghouseState(spot),
  });
}

const FOR_ROUTE = {
  // An entry of any age serves, but not one that an action has invalidated: it would have the money moved again.
  staleTime: Number.POSITIVE_INFINITY,
} as const;

/** The cash state from the entries that the screens show; what is missing is fetched into them. */
export function getHyperliquidCashStateFromQueryCache(queryClient: QueryClient, user: string) {
  return getHyperliquidCashState(user, {
    getUserAbstraction: () => queryClient.fetchQuery({ ...userAbstractionQuery(user), ...FOR_ROUTE }),
    getUserPerpsState: () => queryClient.fetchQuery({ ...userPerpsStateQuery(user), ...FOR_ROUTE }),
    getUserSpotState: () => queryClient.fetchQuery({ ...userSpotStateQuery(user), ...FOR_ROUTE }),
  });
}
