import { useIsAppActive } from '@/core/sdk/useIsAppActive';
import { useSeasonXpNotifications } from '@/features/rewards/useSeasonXpNotifications';
import { usePushNotificationsSync } from '../push/usePushNotificationsSync';

/** What only runs while the app is in use. */
export function ForegroundEffects() {
  const active = useIsAppActive();
  usePushNotificationsSync(active);
  useSeasonXpNotifications(active);
  return null;
}
