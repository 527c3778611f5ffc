/*
 * Passes the `code` route parameter to `useReferralLink` without options, so unlike the invite
 * screen it does not set `refreshesStatus`. The welcome carries the friend's subtitle but no test
 * ID.
 */
import { useLocalSearchParams } from 'expo-router';
import type { RouteParam } from '@/frame/routeParams';
import { useTranslation } from '@/ui/language';
import { ReferralWelcome } from './links/ReferralWelcome';
import { useReferralLink } from './links/useReferralLink';

/** The end of a referral link, "/ref/<code>". */
export function RefScreen() {
  const { t } = useTranslation();
  useReferralLink(useLocalSearchParams<{ code?: RouteParam }>().code);
  return (
    <ReferralWelcome subtitle={t('referrals.link.friendSaved', "Your friend's referral has been saved")} />
  );
}
