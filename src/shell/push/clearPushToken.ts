import { useAuthStore } from '@/core/auth/authStore';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import type { WorkOwner } from '@/core/session/owner';

/** For the logout. Most people have no token and none on its way, and wait for nothing. */
export function clearPushToken(sdk: NuvraSDK, owner: WorkOwner): Promise<void> | undefined {
  const { user } = useAuthStore.getState();
  if (!user?.notificationsToken && !user?.notificationsEnabled) return undefined;
  return import('./profileToken').then(({ clearTokenFromProfile }) => clearTokenFromProfile(sdk, owner));
}
