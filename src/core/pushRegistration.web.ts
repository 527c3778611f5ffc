/*
 * Answers the same two questions in a browser as on a phone: may alerts be shown, and what is the
 * push token. Both answers begin with the offer check, and only a granted permission leads on to
 * the sandbox's token request.
 */
import { env, IS_LOCAL_BACKEND } from '@/core/sdk/environment';
import { isRecord, readText } from './records';

/** Browsers get no push from us; the sandbox stands in, so that everything that needs push can be walked. */
export const isPushOffered = (): boolean => IS_LOCAL_BACKEND && 'Notification' in globalThis;

const toStatus = (permission: NotificationPermission) =>
  permission === 'default' ? 'undetermined' : permission;

export async function getPushNotificationPermissionStatus(): Promise<string> {
  return isPushOffered() ? toStatus(Notification.permission) : 'unavailable';
}

export async function registerForPushNotificationsAsync({
  requestPermission = true,
}: {
  requestPermission?: boolean;
} = {}): Promise<string | null> {
  let status = await getPushNotificationPermissionStatus();
  // Has to come before the prompt: where nothing is offered, `Notification` may not even exist.
  if (status === 'unavailable') return null;
  if (status !== 'granted' && requestPermission) status = toStatus(await Notification.requestPermission());
  return status === 'granted' ? requestToken().catch(() => null) : null;
}

async function requestToken(): Promise<string | null> {
  const response = await fetch(`${env.MPC_API_URL}/sandbox/push-token`, { method: 'POST' });
  const answer: unknown = await response.json();
  // A body of another shape gives null; one that is no JSON throws, which the caller turns into
  // null.
  return isRecord(answer) && isRecord(answer.data) ? (readText(answer.data.token) ?? null) : null;
}
