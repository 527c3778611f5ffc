import {
  askForPushPermission,
  canReceivePush,
  createDefaultChannel,
  getPushToken,
  readPushPermission,
} from '@/platform/push';

/** Whether alerts come to devices like this one, once the person allows them. */
export const isPushOffered = (): boolean => true;

/** "granted", another status of the phone's, or "unavailable" where it has none to tell. Never fails. */
export async function getPushNotificationPermissionStatus(): Promise<string> {
  return canReceivePush() ? readPushPermission().catch(() => 'unavailable') : 'unavailable';
}

/**
 * This device's push token, or null when it gets no push. Saving it in the profile is up to the caller. Fails only
 * when the channel can't be made or the prompt can't be shown.
 */
export async function registerForPushNotificationsAsync({
  requestPermission = true,
}: {
  requestPermission?: boolean;
} = {}): Promise<string | null> {
  if (!canReceivePush()) return null;
  await createDefaultChannel();
  let status = await getPushNotificationPermissionStatus();
  if (status !== 'granted' && requestPermission) status = await askForPushPermission();
  return status === 'granted' ? getPushToken().catch(() => null) : null;
}
