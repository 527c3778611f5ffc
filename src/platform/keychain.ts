import { Platform } from 'react-native';
import * as Keychain from 'react-native-keychain';

interface KeychainItem {
  account: string;
  secret: string;
}

export interface UnlockPrompt {
  title: string;
  subtitle?: string;
  description?: string;
  cancel?: string;
}

interface KeychainOptions {
  /** Exists only while the device has a passcode, and is never carried over to another device. */
  thisDeviceOnly?: boolean;
  /** Without one, the system's own shows. */
  prompt?: UnlockPrompt;
}

/** Below Android 11 one prompt can't offer finger and passcode, and nobody tells whether there is a passcode. */
const knowsPasscodes = () => Platform.OS !== 'android' || Number(Platform.Version) >= 30;

const guarded = (service: string, prompt: UnlockPrompt | undefined) => ({
  service,
  accessControl: knowsPasscodes()
    ? Keychain.ACCESS_CONTROL.BIOMETRY_ANY_OR_DEVICE_PASSCODE
    : Keychain.ACCESS_CONTROL.BIOMETRY_ANY,
  ...(prompt && { authenticationPrompt: prompt }),
});

/**
 * The system has destroyed its key, as it does when the screen lock is removed. Android's side then makes a new one, which
 * does not open what the old one has closed.
 */
const isKeyLost = (code: unknown, message: string): boolean =>
  code === Keychain.ERROR_CODE.AUTH_INVALIDATED || /authentication tag verification failed/i.test(message);

/** Secrets that open only to the person's finger, face or device passcode. For all others there is `secrets`. */
export const keychain = {
  /** Biometrics cannot be set up without a passcode. `canImplyAuthentication` always says no on Android. */
  canAuthenticate: async (): Promise<boolean> =>
    knowsPasscodes()
      ? Keychain.isPasscodeAuthAvailable()
      : (await Keychain.getSupportedBiometryType()) !== null,

  async set(
    service: string,
    item: KeychainItem,
    { thisDeviceOnly, prompt }: KeychainOptions = {},
  ): Promise<void> {
    // Without a screen lock, Android's side would store the item unguarded.
    if (!(await keychain.canAuthenticate())) throw new Error('This device has no passcode');
    const saved = await Keychain.setGenericPassword(item.account, item.secret, {
      ...guarded(service, prompt),
      accessible: thisDeviceOnly
        ? Keychain.ACCESSIBLE.WHEN_PASSCODE_SET_THIS_DEVICE_ONLY
        : Keychain.ACCESSIBLE.WHEN_UNLOCKED,
      securityLevel: Keychain.SECURITY_LEVEL.SECURE_SOFTWARE,
    });
    if (!saved) throw new Error('The keychain refused the item');
  },

  /** Null when there is none. A dismissed prompt rejects with a message that says "cancelled". */
  async get(service: string, { prompt }: KeychainOptions = {}): Promise<KeychainItem | null> {
    try {
      const found = await Keychain.getGenericPassword(guarded(service, prompt));
      return found ? { account: found.username, secret: found.password } : null;
    } catch (error) {
      const code = (error as { code?: unknown } | null)?.code;
      if (isKeyLost(code, error instanceof Error ? error.message : '')) return null;
      // The system's message is in the phone's language.
      throw code === Keychain.ERROR_CODE.AUTH_CANCELED ? new Error('Authentication was cancelled') : error;
    }
  },

  async remove(service: string): Promise<void> {
    await Keychain.resetGenericPassword({ service });
  },
};
