import { Platform } from 'react-native';
import * as Keychain from 'react-native-keychain';
import { whenInFront } from './appState';
import { SerialQueue } from './SerialQueue';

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
 * The system has destroyed its key, as it does when the screen lock is removed. Where a new one has been made since, it does
 * not open what the old one has closed. What may pass never reads so.
 */
const isKeyLost = (error: unknown): boolean =>
  codeOf(error) === Keychain.ERROR_CODE.AUTH_INVALIDATED ||
  (error instanceof Error && /authentication tag verification failed/i.test(error.message));

const prompts = new SerialQueue();

/**
 * Android never shows a prompt that it is asked for while the app is not in front, nor tells of it, and lets all later ones
 * wait for that one.
 */
const prompting = <Result>(ask: () => Promise<Result>): Promise<Result> =>
  prompts.run(async () => {
    await whenInFront();
    try {
      return await ask();
    } catch (error) {
      // The system's message is in the phone's language.
      throw codeOf(error) === Keychain.ERROR_CODE.AUTH_CANCELED
        ? new Error('Authentication was cancelled')
        : error;
    }
  });

const codeOf = (error: unknown) => (error as { code?: unknown } | null)?.code;

/** Secrets that open only to the person's finger, face or device passcode. For all others there is `secrets`. */
export const keychain = {
  /** Biometrics cannot be set up without a passcode. `canImplyAuthentication` always says no on Android. */
  canAuthenticate: async (): Promise<boolean> =>
    knowsPasscodes()
      ? Keychain.isPasscodeAuthAvailable()
      : (await Keychain.getSupportedBiometryType()) !== null,

  /** A dismissed prompt rejects with a message that says "cancelled", here and in `get`. */
  async set(
    service: string,
    item: KeychainItem,
    { thisDeviceOnly, prompt }: KeychainOptions = {},
  ): Promise<void> {
    // Without a screen lock, Android's side would store the item unguarded.
    if (!(await keychain.canAuthenticate())) throw new Error('This device has no passcode');
    const options = {
      ...guarded(service, prompt),
      accessible: thisDeviceOnly
        ? Keychain.ACCESSIBLE.WHEN_PASSCODE_SET_THIS_DEVICE_ONLY
        : Keychain.ACCESSIBLE.WHEN_UNLOCKED,
      securityLevel: Keychain.SECURITY_LEVEL.SECURE_SOFTWARE,
    };
    const store = () => prompting(() => Keychain.setGenericPassword(item.account, item.secret, options));
    const saved = await store().catch(async (error) => {
      if (!isKeyLost(error)) throw error;
      // Older phones keep the useless key, which refuses whatever is new, too.
      await keychain.remove(service);
      return store();
    });
    if (!saved) throw new Error('The keychain refused the item');
  },

  /** Null when there is none. */
  async get(service: string, { prompt }: KeychainOptions = {}): Promise<KeychainItem | null> {
    try {
      const found = await prompting(() => Keychain.getGenericPassword(guarded(service, prompt)));
      return found ? { account: found.username, secret: found.password } : null;
    } catch (error) {
      if (isKeyLost(error)) return null;
      throw error;
    }
  },

  async remove(service: string): Promise<void> {
    await Keychain.resetGenericPassword({ service });
  },
};
