import type { keychain as phoneKeychain } from './keychain';
import { secrets } from './secrets';

/** Browsers cannot prompt. Development and test builds do without, so that what needs the keychain can be tried. */
const standsIn = () => __DEV__ || process.env.EXPO_PUBLIC_GALLERY === '1';

export const keychain: typeof phoneKeychain = {
  canAuthenticate: async () => standsIn(),
  async set(service, item) {
    if (!standsIn()) throw new Error('Browsers have no keychain');
    await secrets.set(service, JSON.stringify(item));
  },
  async get(service) {
    const text = standsIn() ? await secrets.get(service) : null;
    return text === null ? null : JSON.parse(text);
  },
  remove: (service) => secrets.remove(service),
};
