import { useFeatureFlag } from '@/core/sdk/featureFlags';
import { useIsAppActive } from '@/core/sdk/useIsAppActive';
import { useSocialDigestWatchSync } from '@/features/digest/useSocialDigestWatchSync';
import { useSeasonXpNotifications } from '@/features/rewards/useSeasonXpNotifications';
import { usePushNotificationsSync } from '../push/usePushNotificationsSync';

/** What only runs while the app is in use. */
export function ForegroundEffects() {
  const active = useIsAppActive();
  usePushNotificationsSync(active);
  useSocialDigestWatchSync(useFeatureFlag('socialMorningDigest') && active);
  useSeasonXpNotifications(active);
  return null;
}
