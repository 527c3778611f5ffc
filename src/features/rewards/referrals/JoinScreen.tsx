/*
 * Reads the referral code from the `ref` query parameter, not from the path, gives it to
 * `useReferralLink` without options, and draws the shared welcome.
 */
import { useLocalSearchParams } from 'expo-router';
import type { RouteParam } from '@/frame/routeParams';
import { useTranslation } from '@/ui/language';
import { ReferralWelcome } from './links/ReferralWelcome';
import { useReferralLink } from './links/useReferralLink';

/** The end of a link to join, "/join?ref=<code>". */
export function JoinScreen() {
  const { t } = useTranslation();
  useReferralLink(useLocalSearchParams<{ ref?: RouteParam }>().ref);
  return <ReferralWelcome subtitle={t('referrals.link.saved', 'Your referral has been saved')} />;
}
