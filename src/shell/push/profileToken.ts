import { useAuthStore } from '@/core/auth/authStore';
import { registerForPushNotificationsAsync } from '@/core/pushRegistration';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { noteOwner, type WorkOwner } from '@/core/session/owner';
import { deviceHome } from '@/core/stores/homes';

/** Asking for the token takes a request, for which a logout has little time. */
let knownToken: string | null = null;
let upload: { owner: WorkOwner; ended: Promise<unknown> } | undefined;
/** Who is logging out: their token must not go back into the profile. */
let leaving: WorkOwner | undefined;

/** The last token of this device, or an empty text when it was only asked whether it allows alerts. */
const TOKEN_KEY = 'nuvra.push.deviceToken';

/** This device's token, without a prompt. Never fails. */
export async function readDeviceToken({ requestPermission = false } = {}): Promise<string | null> {
  const token = await registerForPushNotificationsAsync({ requestPermission }).catch(() => null);
  if (token) deviceHome.fast.setItem(TOKEN_KEY, token);
  knownToken = token ?? knownToken;
  return token;
}

/** Whether it is this device that the profile's alerts go to. One that allows none cannot tell its token any more. */
export const hadAlerts = (savedToken: string | undefined): boolean =>
  Boolean(savedToken) && deviceHome.fast.getItem(TOKEN_KEY) === savedToken;

/** Asks a device that has never had alerts whether it allows them, once. Gives its token if it does. */
export async function askForAlertsOnce(): Promise<string | null> {
  if (deviceHome.fast.getItem(TOKEN_KEY) !== null) return null;
  deviceHome.fast.setItem(TOKEN_KEY, '');
  return readDeviceToken({ requestPermission: true });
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
