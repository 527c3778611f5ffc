/*
 * Wraps the writes to the referral programme as mutations and marks the cached answers they affect
 * as outdated. Each looks the service up when it runs, so a missing service rejects the mutation
 * instead of breaking the render. The retroactive one is also bound to the account it was started
 * for.
 */
import { useMutation, useQueryClient } from '@tanstack/react-query';
import { useAuth } from '@/core/auth/AuthProvider';
import { useAuthStore } from '@/core/auth/authStore';
import { repeatableMutation } from '@/core/query';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { getSessionState } from '@/core/session';
import { applyReferralCode } from '../applyReferralCode';
import { AFFILIATE_QUERY_KEYS, ensureAffiliateService } from './affiliateKeys';

/** Gives the person an invite code of their own choice. */
export function useAffiliateVanityCode() {
  const { sdk } = useNuvraSDK();
  const queryClient = useQueryClient();
  return useMutation({
    ...repeatableMutation,
    mutationFn: async (code: string) => ensureAffiliateService(sdk).setVanityCode(code),
    onSuccess: () => void queryClient.invalidateQueries({ queryKey: AFFILIATE_QUERY_KEYS.profile() }),
  });
}

/** Names, by their code, who brought the signed-in person. */
export function useAffiliateAttributeReferral() {
  const { sdk } = useNuvraSDK();
  const queryClient = useQueryClient();
  return useMutation({
    ...repeatableMutation,
    mutationFn: async (code: string) => ensureAffiliateService(sdk).attributeReferral(code),
    // Without an account id this key is a prefix, so it matches the attribution of every account.
    onSuccess: () => void queryClient.invalidateQueries({ queryKey: AFFILIATE_QUERY_KEYS.attribution() }),
  });
}

/** The same for a code that somebody types after they have signed up. */
export function useAffiliateAddRetroactive() {
  const { sdk } = useNuvraSDK();
  const { user } = useAuth();
  const queryClient = useQueryClient();
  const accountId = user ? String(user.id) : '';
  // Reads the stores at the moment of the call, not the rendered `user`, so a change of account
  // during a request is noticed. Without a user `accountId` is empty and the answer is false.
  const isCurrentAccount = () => {
    const current = useAuthStore.getState().user;
    return (
      accountId !== '' &&
      getSessionState().status === 'signed_in' &&
      current !== null &&
      String(current.id) === accountId
    );
  };
  return useMutation({
    mutationFn: async (code: string) =>
      applyReferralCode(ensureAffiliateService(sdk), code, isCurrentAccount),
    // Runs after a failure too, because the code may have been applied although its answer was
    // lost. The refetched attribution then settles what the form shows.
    onSettled() {
      if (isCurrentAccount()) void queryClient.invalidateQueries({ queryKey: AFFILIATE_QUERY_KEYS.all });
    },
  });
}
