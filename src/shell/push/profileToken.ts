import { useAuthStore } from '@/core/auth/authStore';
import { registerForPushNotificationsAsync } from '@/core/pushRegistration';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { noteOwner, type WorkOwner } from '@/core/session/owner';

/** Asking for the token takes a request, for which a logout has little time. */
let knownToken: string | null = null;
let upload: { owner: WorkOwner; ended: Promise<unknown> } | undefined;
/** Who is logging out: their token must not go back into the profile. */
let leaving: WorkOwner | undefined;

/** This device's token, without a prompt. Never fails. */
export async function readDeviceToken(): Promise<string | null> {
  const token = await registerForPushNotificationsAsync({ requestPermission: false }).catch(() => null);
  knownToken = token ?? knownToken;
  return token;
}

/** Runs a save of the token, unless another one is on its way. */
export function uploadToken(save: () => Promise<unknown>): void {
  if (upload?.owner.isCurrent() || leaving?.isCurrent()) return;
  const started = {
    owner: noteOwner(),
    ended: save().finally(() => {
      if (upload === started) upload = undefined;
    }),
  };
  upload = started;
}

/**
 * Takes this device out of the profile, or the person's notices would reach the phone's next user. The token of
 * another phone stays, and so does their choice: it comes back when they sign in again.
 */
export async function clearTokenFromProfile(sdk: NuvraSDK, owner: WorkOwner): Promise<void> {
  leaving = owner;
  if (upload?.owner.isCurrent()) await upload.ended;
  const saved = useAuthStore.getState().user?.notificationsToken;
  if (!saved) return;
  const isThisDevice = saved === knownToken || saved === (await readDeviceToken());
  if (isThisDevice && owner.isCurrent()) await sdk.user.updateProfile({ notificationsToken: null });
}
