import { ANALYTICS_EVENTS, analyticsErrorCategory, track } from '@/core/analytics';
import { useAuthStore } from '@/core/auth/authStore';
import { registerForPushNotificationsAsync } from '@/core/pushRegistration';
import type { UnknownRecord } from '@/core/records';
import { noteOwner } from '@/core/session/owner';

/** "permission_unavailable" when this device gets no push, mostly because the person said no. */
export type PushAlertsOutcome = 'saved' | 'failed' | 'permission_unavailable';

/** Turns push alerts on or off in the profile. Never fails. */
export async function savePushAlerts(
  enabled: boolean,
  updateUser: (changes: UnknownRecord) => Promise<boolean>,
): Promise<PushAlertsOutcome> {
  const report = (outcome: PushAlertsOutcome, details: UnknownRecord = {}) => {
    void track(ANALYTICS_EVENTS.PREFERENCE_CHANGED, {
      preference: 'push_alerts',
      enabled,
      outcome,
      ...details,
    });
    return outcome;
  };
  const owner = noteOwner();
  try {
    // Turned off, the token stays: the backend knows this device by it.
    const notificationsToken = enabled
      ? await registerForPushNotificationsAsync({ requestPermission: true })
      : (useAuthStore.getState().user?.notificationsToken ?? null);
    if (enabled && !notificationsToken) return report('permission_unavailable');
    // The system's question may have stood there for long.
    owner.assertCurrent();
    const isSaved = await updateUser({ notificationsEnabled: enabled, notificationsToken });
    return report(isSaved ? 'saved' : 'failed');
  } catch (error) {
    return report('failed', { error_category: analyticsErrorCategory(error) });
  }
}
