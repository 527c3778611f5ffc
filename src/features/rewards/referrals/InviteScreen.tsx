/*
 * Hands the optional `code` route parameter to `useReferralLink` with `refreshesStatus` on, then
 * draws the shared welcome. What it draws depends neither on the code nor on what the hook
 * returns.
 */
import { useLocalSearchParams } from 'expo-router';
import type { RouteParam } from '@/frame/routeParams';
import { useTranslation } from '@/ui/language';
import { ReferralWelcome } from './links/ReferralWelcome';
import { useReferralLink } from './links/useReferralLink';

/** The end of an invite link, "/invite/<code>". */
export function InviteScreen() {
  const { t } = useTranslation();
  useReferralLink(useLocalSearchParams<{ code?: RouteParam }>().code, { refreshesStatus: true });
  return (
    <ReferralWelcome
      subtitle={t('referrals.link.friendSaved', "Your friend's referral has been saved")}
      testID="invite.screen"
    />
  );
}
