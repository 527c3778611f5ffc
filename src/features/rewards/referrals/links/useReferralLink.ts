import { useQueryClient } from '@tanstack/react-query';
import { router, useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useState } from 'react';
import { useAuth } from '@/core/auth/AuthProvider';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { noteOwner } from '@/core/session/owner';
import { toasts } from '@/core/toasts';
import type { RouteParam } from '@/frame/routeParams';
import { GLOBAL_DESTINATION_ROUTES } from '@/frame/tabs/destinations';
import { t } from '@/ui/language';
import { AFFILIATE_QUERY_KEYS } from '../affiliate/affiliateKeys';
import {
  applyPendingReferralAttribution,
  normalizeReferralCode,
  savePendingReferralCode,
} from '../pendingReferral';

const LONGEST_STAY_MS = 3000;
/** What a mangled link carries is no code. The backend would be asked about it again and again. */
const PLAUSIBLE_CODE = /^[^%\p{C}]{1,100}$/u;

/**
 * Saves the code of an invite link, sends it at once if somebody is signed in, and leads home. Neither ends with the
 * screen: whoever leaves early is still brought by their friend.
 */
export function useReferralLink(param: RouteParam | undefined, { refreshesStatus = false } = {}): void {
  const { sdk } = useNuvraSDK();
  const { isAuthenticated } = useAuth();
  const queryClient = useQueryClient();
  const [isDone, setIsDone] = useState(false);
  const affiliate = sdk?.affiliate;
  const given = normalizeReferralCode(param);
  const linkCode = PLAUSIBLE_CODE.test(given) ? given : '';

  // Whoever has gone on to another screen stays there.
  useFocusEffect(
    useCallback(() => {
      // A plain redirect would lay a second set of tabs over those that are open.
      if (isDone) router.dismissTo(GLOBAL_DESTINATION_ROUTES.portfolio);
    }, [isDone]),
  );

  useEffect(() => {
    const leave = () => setIsDone(true);
    const apply = async (code: string) => {
      if (!isAuthenticated || !affiliate) return;
      const owner = noteOwner();
      const { status } = await applyPendingReferralAttribution(affiliate, code);
      if (!owner.isCurrent()) return;
      if (refreshesStatus && status !== 'retry') {
        void queryClient.invalidateQueries({ queryKey: AFFILIATE_QUERY_KEYS.attribution() });
      }
      if (status !== 'success') return;
      toasts.success(t('referrals.link.applied', "Referral applied! You'll earn cashback as you trade."));
    };

    const code = savePendingReferralCode(linkCode);
    if (!code) {
      leave();
      return;
    }
    const timer = setTimeout(leave, LONGEST_STAY_MS);
    void apply(code).finally(() => {
      clearTimeout(timer);
      leave();
    });
  }, [linkCode, affiliate, isAuthenticated, queryClient, refreshesStatus]);
}
