import { useAuthStore } from '@/core/auth/authStore';
import type { UnknownRecord } from '@/core/records';
import { noteOwner } from '@/core/session/owner';
import { registerForPushNotificationsAsync } from '@/features/settings/pushRegistration';

/** Sees to it that alerts reach this device. False where they can't. */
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
  return updateUser({ notificationsEnabled: true, notificationsToken });
}
