import { useQuery } from '@tanstack/react-query';
import type { MaybeUser } from '../userState/keys';
import { userSpotStateQuery, useUserAbstraction } from '../userState/queries';
import { selectSpotClearinghouseState } from '../userState/spotState';
import { getAvailableSpotAssetBalance, isUnifiedAbstraction } from './cashState';

/** The user's spot balances as the exchange sends them; live pushes reach the same entry. */
export function useSpotBalance(user: MaybeUser) {
  return useQuery({ ...userSpotStateQuery(user), select: selectSpotClearinghouseState });
}

/** The spot USDC that a unified account can also trade perps with. */
export function useUnifiedSpotUsdcBoost(user: MaybeUser) {
  const isUnified = isUnifiedAbstraction(useUserAbstraction(user).data);
  const spot = useSpotBalance(user);
  return {
    spotUsdcBoost: isUnified ? getAvailableSpotAssetBalance(spot.data?.balances) : 0,
    isUnified,
    isLoading: isUnified && spot.isLoading,
  };
}
