// The native side of react-native-keychain, on a phone with a passcode whose owner passes every prompt.
const items = new Map();

module.exports = {
  isPasscodeAuthAvailable: jest.fn(async () => true),
  getSupportedBiometryType: jest.fn(async () => 'Fingerprint'),
  setGenericPasswordForOptions: jest.fn(async ({ service }, username, password) => {
    items.set(service, { service, username, password });
    return { service };
  }),
  getGenericPasswordForOptions: jest.fn(async ({ service }) => items.get(service) ?? false),
  resetGenericPasswordForOptions: async ({ service }) => items.delete(service),
};
