import { useAffiliate, useAffiliateProgram } from '@/features/rewards/referrals/affiliateQueries';
import type { ShareCardModel } from '../cards/shareCard';
import { useLimitedWait } from './useLimitedWait';

/** The code that a card's link carries, and what trading with it gives back. Guests have neither. */
export function useReferral(card: ShareCardModel, given: string | undefined) {
  const { referralCode: own, profileQuery } = useAffiliate();
  const { data: program, isLoading: isProgramLoading } = useAffiliateProgram();
  const code = card.referralCode || given || own || undefined;
  return {
    referralCode: code,
    cashbackRate: code ? program?.kickbackRate : undefined,
    isLoading: useLimitedWait((!code && profileQuery.isLoading) || isProgramLoading),
  };
}
