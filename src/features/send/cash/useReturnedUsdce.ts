import { useAuth } from '@/core/auth/AuthProvider';
import { useOlderDollars } from '@/features/transfers/usdce/useOlderDollars';

/**
 * The older dollars as which a cash send has come back, in base units. Only a deposit wallet sends the dollar that its
 * cash was made from, and gets that one back.
 */
export function useReturnedUsdce(hasReturned: boolean, isShown = true): bigint {
  const isDepositWallet = useAuth().user?.polymarketWalletType === 'deposit';
  const olderRaw = useOlderDollars(hasReturned && isShown);
  return hasReturned && isDepositWallet ? olderRaw : 0n;
}
