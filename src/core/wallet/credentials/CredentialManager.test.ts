/*
 * Runs the credential manager through the app's secrets module with real cryptography, while the
 * clock and the biometric key are replaced. The tests share one manager and one clock that only
 * moves forward; each begins with an emptied vault, so no lock or PIN carries over. They cover
 * opening by PIN or finger, two stores at once, and the counting of wrong PINs.
 */
import { webcrypto } from 'node:crypto';
import { secrets } from '@/platform/secrets';
import { CredentialManager, STORAGE_KEYS } from './CredentialManager';
import { PinLockedError, PinRequiredError, PinValidationError } from './credentialErrors';

// The browser's own cryptography, which jsdom lacks: in JavaScript the many rounds of a PIN take seconds.
Object.defineProperty(globalThis.crypto, 'subtle', { configurable: true, value: webcrypto.subtle });

const PHRASE = 'test test test test test test test test test test test junk';
const vault = CredentialManager.getInstance();
// On the phone the keychain asks for the finger; here the person may refuse.
let mockFingerGiven = true;
// Jest moves this call above the imports; mockFingerGiven is read only when a key is asked for, by
// which time it has its value.
jest.mock('./biometricKey', () => {
  let kept: string | undefined;
  return {
    storeBiometricKey: async (key: string) => {
      kept = key;
    },
    readBiometricKey: async () => {
      if (!mockFingerGiven || !kept) throw new Error('Cancelled');
      return kept;
    },
    removeBiometricKey: async () => {
      kept = undefined;
    },
  };
});

let now = 1_800_000_000_000;
beforeEach(async () => {
  jest.spyOn(Date, 'now').mockImplementation(() => now);
  mockFingerGiven = true;
  await vault.resetVault();
});
afterEach(() => jest.restoreAllMocks());

const attemptState = async () => JSON.parse((await secrets.get(STORAGE_KEYS.PIN_ATTEMPTS)) ?? 'null');

test('a phrase comes back to its PIN, and to the finger when that is on', async () => {
  expect(await vault.retrieveMnemonic()).toBeNull();
  // Five characters as typed, three once trimmed: too short, and refused before any PIN is set up.
  await expect(vault.storeMnemonicWithPin(PHRASE, ' 123 ')).rejects.toThrow(
    'PIN must be at least 4 characters',
  );
  expect(await vault.isPinConfigured()).toBe(false);
  await expect(vault.setBiometricState(false)).rejects.toThrow('Cannot configure biometrics without a PIN');

  await vault.storeMnemonicWithPin(PHRASE, ' 1234 ');
  expect(await vault.retrieveMnemonic({ pin: '1234' })).toBe(PHRASE);
  await expect(vault.retrieveMnemonic()).rejects.toThrow(PinRequiredError);
  await expect(vault.verifyPin(' 1234 ')).rejects.toThrow(PinValidationError);
  expect(await secrets.get(STORAGE_KEYS.MNEMONIC_VAULT)).not.toContain('test');

  await vault.setBiometricState(true, '1234');
  expect(await vault.retrieveMnemonic()).toBe(PHRASE);
  await expect(vault.retrieveMnemonic({ preferBiometric: false })).rejects.toThrow('PIN required');
  mockFingerGiven = false;
  await expect(vault.retrieveMnemonic()).rejects.toThrow('PIN required');
  expect(await vault.retrieveMnemonic({ pin: '1234' })).toBe(PHRASE);
});

test('of two phrases stored at once, the first sets the PIN and keeps its place', async () => {
  // The second waits for the first, then finds a PIN set and is checked against it; 5678 fails, so
  // its phrase is not written.
  const stored = await Promise.allSettled([
    vault.storeMnemonicWithPin(PHRASE, '1234'),
    vault.storeMnemonicWithPin('another phrase', '5678'),
  ]);
  expect(stored.map(({ status }) => status)).toEqual(['fulfilled', 'rejected']);
  expect(await vault.retrieveMnemonic({ pin: '1234' })).toBe(PHRASE);
});

test('five wrong PINs lock the entry for a minute, and every one after that again', async () => {
  await vault.storeMnemonicWithPin(PHRASE, '1234');
  // Tried all at once, each of them still counts.
  const outcomes = await Promise.allSettled(
    ['0', '1', '2', '3', '4', '1234'].map((pin) => vault.verifyPin(pin)),
  );
  const reasons = outcomes.map((outcome) => outcome.status === 'rejected' && outcome.reason);
  expect(reasons.slice(0, 4).map(({ attemptsRemaining }) => attemptsRemaining)).toEqual([4, 3, 2, 1]);
  // The fifth wrong PIN sets the lock, and the sixth entry, although right, is turned away by it.
  // Errors are compared by their message here, hence the separate look at unlockAt.
  expect(reasons.slice(4)).toEqual([new PinLockedError(now + 60_000), new PinLockedError(now + 60_000)]);
  expect(reasons[5]).toMatchObject({ unlockAt: now + 60_000 });
  // The try made during the lock is not counted, so the number stays at 5.
  expect(await attemptState()).toEqual({ failedAttempts: 5, lockoutUntil: now + 60_000 });

  // A lock ends at the very millisecond it names. The count is still 5, so one more wrong PIN
  // makes 6 and locks at once.
  now += 60_000;
  await expect(vault.storeMnemonicWithPin('another phrase', '4321')).rejects.toThrow(PinLockedError);
  expect(await attemptState()).toEqual({ failedAttempts: 6, lockoutUntil: now + 60_000 });
  now += 60_000;
  expect(await vault.retrieveMnemonic({ pin: '1234' })).toBe(PHRASE);
  expect(await attemptState()).toEqual({ failedAttempts: 0 });
});
