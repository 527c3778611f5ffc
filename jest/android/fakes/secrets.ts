/** The keychain and both crypto modules. */
const keychain = new Map<string, string>();

Object.assign(globalThis.expo.modules, {
  ExpoSecureStore: {
    getValueWithKeyAsync: async (key: string) => keychain.get(key) ?? null,
    setValueWithKeyAsync: async (text: string, key: string) => void keychain.set(key, text),
    deleteValueWithKeyAsync: async (key: string) => void keychain.delete(key),
    canUseBiometricAuthentication: () => false,
  },
});

// The package's own mock leaves every random byte zero.
jest.mock('../../../node_modules/expo-crypto/build/ExpoCrypto', () => {
  const { randomFillSync, randomUUID } = require('node:crypto');
  return { getRandomValues: randomFillSync, randomUUID };
});

// It has the interface of Node's module.
jest.mock('react-native-quick-crypto', () => {
  const { pbkdf2, subtle } = require('node:crypto');
  return { pbkdf2, subtle };
});

export {};
