import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useRef } from 'react';
import { useAuth } from '@/core/auth/AuthProvider';
import { messageOf } from '@/core/errorMessage';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { toasts } from '@/core/toasts';
import { t } from '@/ui/language';
import { AFFILIATE_QUERY_KEYS } from './affiliate/affiliateKeys';
import { isDuplicateOrSelfReferralError } from './attributionErrors';
import {
  applyPendingReferralAttribution,
  getPendingReferralCode,
  type PendingReferralAttributionResult,
  subscribePendingReferralCode,
} from './pendingReferral';

const RETRY_MS = 30_000;

/**
 * Sends the code of an invite link for whoever signs in, again and again until the backend takes it or refuses it for
 * good. It runs once for the app's whole life.
 */
export function useReferralAttribution(): void {
  const { sdk } = useNuvraSDK();
  const { user } = useAuth();
  const queryClient = useQueryClient();
  /** The one attempt under way, whoever it was for. */
  const attempt = useRef<Promise<void>>(undefined);
  const affiliate = sdk?.affiliate;
  const userId = user && String(user.id);

  useEffect(() => {
    if (!affiliate || userId === null) return;
    let isCurrent = true;
    let timer: ReturnType<typeof setTimeout> | undefined;

    const send = () => {
      const code = getPendingReferralCode();
      if (!isCurrent || attempt.current || !code) return;
      attempt.current = applyPendingReferralAttribution(affiliate, code)
        .then((result) => {
          if (!isCurrent || result.status === 'retry') return;
          void queryClient.invalidateQueries({ queryKey: AFFILIATE_QUERY_KEYS.attribution() });
          tell(result);
        })
        .finally(() => {
          attempt.current = undefined;
          wait();
        });
    };
    const wait = () => {
      if (!isCurrent || attempt.current || timer !== undefined || !getPendingReferralCode()) return;
      timer = setTimeout(() => {
        timer = undefined;
        send();
      }, RETRY_MS);
    };

    // The last person's attempt may still be under way. If it takes the code, nothing is left to send.
    if (attempt.current) void attempt.current.then(wait);
    else send();
    // The screen of a link tries at once itself.
    const unsubscribe = subscribePendingReferralCode(wait);
    return () => {
      isCurrent = false;
      clearTimeout(timer);
      unsubscribe();
    };
  }, [affiliate, userId, queryClient]);
}

function tell({ status, error }: PendingReferralAttributionResult): void {
  if (status === 'success') {
    toasts.success(t('referrals.applied', 'Referral applied! You will earn cashback as you trade.'));
  } else if (error !== undefined && !isDuplicateOrSelfReferralError(error)) {
    toasts.error(messageOf(error) ?? t('referrals.notApplied', 'Could not process referral'));
  }
}

/** The same as a host, which draws nothing. */
export function ReferralAttribution(): null {
  useReferralAttribution();
  return null;
}
