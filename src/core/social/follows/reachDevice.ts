import { useAuthStore } from '@/core/auth/authStore';
import { registerForPushNotificationsAsync } from '@/core/pushRegistration';
import type { UnknownRecord } from '@/core/records';
import { noteOwner } from '@/core/session/owner';

/** Sees to it that alerts reach this device. False where the phone allows none; throws when it can't be saved. */
export async function reachDevice(
  updateUser: (changes: UnknownRecord) => Promise<boolean>,
  { requestPermission }: { requestPermission: boolean },
): Promise<boolean> {
  const owner = noteOwner();
  // The system's question may stand there for long.
  const notificationsToken = await owner.settle(registerForPushNotificationsAsync({ requestPermission }));
  if (!notificationsToken) return false;
  const { user } = useAuthStore.getState();
  if (user?.notificationsEnabled && user.notificationsToken === notificationsToken) return true;
  if (!(await updateUser({ notificationsEnabled: true, notificationsToken }))) {
    throw new Error('The device could not be saved');
  }
  return true;
}
