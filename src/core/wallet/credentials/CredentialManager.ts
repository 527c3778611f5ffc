/*
 * Encrypts a recovery phrase with a key derived from a PIN and keeps it in the secrets store, next
 * to what is needed to check that PIN. Storing sets up the PIN or checks it against the present
 * one, then derives the key, encrypts and saves. Reading takes the same key from the biometric
 * store, or derives it again after a PIN check that counts failures. State is read from storage on
 * each call, and two queues put overlapping calls in order.
 */
import { bytesToHex, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { base64 } from '@scure/base';
import { isRecord, parseJson, parseNumeric, readText, type UnknownRecord } from '@/core/records';
import { decryptAesGcm, encryptAesGcm, pbkdf2Sha256, randomBytes } from '@/platform/crypto';
import { SerialQueue } from '@/platform/SerialQueue';
import { secrets } from '@/platform/secrets';
import { readBiometricKey, removeBiometricKey, storeBiometricKey } from './biometricKey';
import {
  BiometricNotAvailableError,
  PinLockedError,
  PinRequiredError,
  PinValidationError,
} from './credentialErrors';

export const STORAGE_KEYS = {
  PIN_METADATA: 'wallet_pin_metadata',
  PIN_ATTEMPTS: 'wallet_pin_attempts',
  MNEMONIC_VAULT: 'wallet_mnemonic_vault',
  BIOMETRIC_FLAG: 'wallet_pin_biometric_enabled',
  BIOMETRIC_KEY: 'wallet_mnemonic_key',
} as const;

const MIN_PIN_LENGTH = 4;
/**
 * Not saved with the data: another number would give other hashes and keys, and PINs and vaults
 * already stored would no longer match.
 */
const ITERATIONS = 250_000;
const MAX_ATTEMPTS = 5;
const LOCKOUT_MS = 60_000;

/** Salts and hash as hex digits: one salt to check the PIN with, another to derive the key from it. */
interface PinMetadata {
  verificationSalt: string;
  verificationHash: string;
  /**
   * Must differ from the other salt: with the same one, the stored hash would be the vault's key
   * itself.
   */
  encryptionSalt: string;
}

interface Vault {
  /** Base64; ends in the 16-byte tag. */
  ciphertext: string;
  iv: string;
}

interface AttemptState {
  failedAttempts: number;
  /**
   * Milliseconds since 1970; missing while fewer than five wrong PINs have been counted.
   */
  lockoutUntil?: number;
}

/**
 * Keeps the recovery phrase of a seed-phrase wallet, closed with the person's PIN and, if they like, with their
 * finger or face. Five wrong PINs lock the entry for a minute, and so does every further one.
 */
export class CredentialManager {
  private static instance: CredentialManager | undefined;

  /** PINs are tried one after another, so that each wrong one counts. */
  private readonly attempts = new SerialQueue();
  /** One phrase at a time: two first ones would each set up a PIN, and the vault might open to neither. */
  private readonly storing = new SerialQueue();

  static getInstance(): CredentialManager {
    CredentialManager.instance ??= new CredentialManager();
    return CredentialManager.instance;
  }

  async isPinConfigured(): Promise<boolean> {
    return Boolean(await secrets.get(STORAGE_KEYS.PIN_METADATA));
  }

  async hasVault(): Promise<boolean> {
    return Boolean(await secrets.get(STORAGE_KEYS.MNEMONIC_VAULT));
  }

  isValidPin(pin: string): boolean {
    return pin.length >= MIN_PIN_LENGTH;
  }

  /**
   * Replaces a phrase already kept, provided the PIN is the present one. Leaving out
   * enableBiometrics also turns off biometrics that were on.
   */
  async storeMnemonicWithPin(
    mnemonic: string,
    givenPin: string,
    { enableBiometrics = false }: { enableBiometrics?: boolean } = {},
  ): Promise<void> {
    const pin = givenPin.trim();
    if (!this.isValidPin(pin)) throw new Error(`PIN must be at least ${MIN_PIN_LENGTH} characters`);
    await this.storing.run(async () => {
      const { encryptionSalt } = await this.ensurePinMetadata(pin);
      const key = await deriveKey(pin, encryptionSalt);
      // Saved before biometrics are touched: should that step fail, the PIN opens the new phrase.
      await secrets.set(STORAGE_KEYS.MNEMONIC_VAULT, JSON.stringify(await encryptMnemonic(mnemonic, key)));
      if (enableBiometrics) await turnBiometricsOn(key);
      else await turnBiometricsOff();
    });
  }

  /** The phrase, or null when none is kept. Biometrics are tried first, unless the caller prefers the PIN. */
  async retrieveMnemonic({
    preferBiometric = true,
    pin,
  }: {
    preferBiometric?: boolean;
    pin?: string;
  } = {}): Promise<string | null> {
    const vault = await readVault();
    if (!vault) return null;
    if (preferBiometric) {
      try {
        // The await keeps a failed decryption inside this try; a bare return would pass it to the
        // caller instead of going on to the PIN.
        return await decryptPayload(vault, await this.getDerivedKeyViaBiometric());
      } catch {
        // Off, cancelled, or a key that fits no longer: the PIN still opens it.
      }
    }
    if (!pin) throw new PinRequiredError();
    return decryptPayload(vault, await this.verifyPinAndDeriveKey(pin));
  }

  async setBiometricState(enabled: boolean, pin?: string): Promise<void> {
    if (!(await getPinMetadata())) throw new PinRequiredError('Cannot configure biometrics without a PIN');
    if (!enabled) return turnBiometricsOff();
    if (!pin) throw new PinRequiredError('PIN required to enable biometrics');
    // The PIN's key is the one the vault is encrypted with, so the biometric copy opens it without
    // the PIN.
    await turnBiometricsOn(await this.verifyPinAndDeriveKey(pin));
  }

  async isBiometricEnabled(): Promise<boolean> {
    return (await secrets.get(STORAGE_KEYS.BIOMETRIC_FLAG)) === 'true';
  }

  async verifyPin(pin: string): Promise<void> {
    // Two wrong PINs tried side by side could both read a count of 0 and both write 1; in the
    // queue they make 2.
    await this.attempts.run(() => tryPin(pin));
  }

  async clearMnemonicVault(): Promise<void> {
    await secrets.remove(STORAGE_KEYS.MNEMONIC_VAULT);
  }

  async resetPinData(): Promise<void> {
    await secrets.remove(STORAGE_KEYS.PIN_METADATA);
    await secrets.remove(STORAGE_KEYS.PIN_ATTEMPTS);
    await secrets.remove(STORAGE_KEYS.BIOMETRIC_FLAG);
    await removeBiometricKey();
  }

  /**
   * The vault goes first: without the encryption salt, a phrase left behind could not be opened by
   * its PIN.
   */
  async resetVault(): Promise<void> {
    await this.clearMnemonicVault();
    await this.resetPinData();
  }

  private async ensurePinMetadata(pin: string): Promise<PinMetadata> {
    const present = await getPinMetadata();
    if (present) {
      // Runs in the other queue, since the storing queue is still busy with the call that led
      // here.
      await this.verifyPin(pin);
      return present;
    }
    const verificationSalt = randomHex(16);
    const metadata = {
      verificationSalt,
      verificationHash: await deriveKey(pin, verificationSalt),
      encryptionSalt: randomHex(16),
    };
    await secrets.set(STORAGE_KEYS.PIN_METADATA, JSON.stringify(metadata));
    // Wrong tries and a lock left from an earlier PIN do not count against the new one.
    await updateAttemptState({ failedAttempts: 0 });
    return metadata;
  }

  private async verifyPinAndDeriveKey(pin: string): Promise<string> {
    const metadata = await getPinMetadata();
    if (!metadata) throw new PinRequiredError();
    await this.verifyPin(pin);
    return deriveKey(pin, metadata.encryptionSalt);
  }

  private async getDerivedKeyViaBiometric(): Promise<string> {
    if (!(await this.isBiometricEnabled())) throw new BiometricNotAvailableError();
    return readBiometricKey();
  }
}

export const credentialManager = CredentialManager.getInstance();

async function tryPin(pin: string): Promise<void> {
  const metadata = await getPinMetadata();
  if (!metadata) throw new PinRequiredError();
  const { failedAttempts, lockoutUntil } = await getAttemptState();
  // Comes before the comparison, so that during a lock even the right PIN is refused and no try is
  // counted.
  if (lockoutUntil !== undefined && lockoutUntil > Date.now()) throw new PinLockedError(lockoutUntil);
  if ((await deriveKey(pin, metadata.verificationSalt)) === metadata.verificationHash) {
    await updateAttemptState({ failedAttempts: 0 });
    return;
  }
  // The count outlives the lock. The first wrong PIN gives 1 and leaves 4 tries; the fifth locks,
  // and another after the minute makes 6 and locks again.
  const failed = failedAttempts + 1;
  if (failed < MAX_ATTEMPTS) {
    await updateAttemptState({ failedAttempts: failed });
    throw new PinValidationError(MAX_ATTEMPTS - failed);
  }
  const unlockAt = Date.now() + LOCKOUT_MS;
  await updateAttemptState({ failedAttempts: failed, lockoutUntil: unlockAt });
  throw new PinLockedError(unlockAt);
}

/**
 * The flag comes last, so it is not set when the key could not be stored. Turning off goes the
 * other way round: the flag is down even if removing the key fails.
 */
async function turnBiometricsOn(key: string): Promise<void> {
  await storeBiometricKey(key);
  await secrets.set(STORAGE_KEYS.BIOMETRIC_FLAG, 'true');
}

async function turnBiometricsOff(): Promise<void> {
  await secrets.set(STORAGE_KEYS.BIOMETRIC_FLAG, 'false');
  await removeBiometricKey();
}

async function deriveKey(pin: string, salt: string): Promise<string> {
  const password = utf8ToBytes(pin);
  return bytesToHex(
    await pbkdf2Sha256({ password, salt: hexToBytes(salt), iterations: ITERATIONS, length: 32 }),
  );
}

async function encryptMnemonic(mnemonic: string, key: string): Promise<Vault> {
  // A fresh value each time: the key stays the same for one PIN, and AES-GCM must not use a key
  // twice with the same IV.
  const iv = randomBytes(12);
  const ciphertext = await encryptAesGcm({ key: hexToBytes(key), iv, data: utf8ToBytes(mnemonic) });
  return { ciphertext: base64.encode(ciphertext), iv: base64.encode(iv) };
}

/**
 * AES-GCM checks the tag, so a wrong key or altered data makes this reject rather than return
 * garbled text.
 */
async function decryptPayload({ ciphertext, iv }: Vault, key: string): Promise<string> {
  const data = { key: hexToBytes(key), iv: base64.decode(iv), data: base64.decode(ciphertext) };
  return new TextDecoder().decode(await decryptAesGcm(data));
}

const randomHex = (length: number) => bytesToHex(randomBytes(length));

/**
 * An item that does not parse to a record becomes an empty one, so the readers below only have to
 * check its fields.
 */
async function readItem(key: string): Promise<UnknownRecord> {
  const stored = parseJson((await secrets.get(key)) ?? '');
  return isRecord(stored) ? stored : {};
}

async function getPinMetadata(): Promise<PinMetadata | undefined> {
  const stored = await readItem(STORAGE_KEYS.PIN_METADATA);
  const verificationSalt = readText(stored.verificationSalt);
  const verificationHash = readText(stored.verificationHash);
  const encryptionSalt = readText(stored.encryptionSalt);
  if (!verificationSalt || !verificationHash || !encryptionSalt) return undefined;
  return { verificationSalt, verificationHash, encryptionSalt };
}

async function readVault(): Promise<Vault | undefined> {
  const stored = await readItem(STORAGE_KEYS.MNEMONIC_VAULT);
  const ciphertext = readText(stored.ciphertext);
  const iv = readText(stored.iv);
  return ciphertext && iv ? { ciphertext, iv } : undefined;
}

async function getAttemptState(): Promise<AttemptState> {
  const { failedAttempts, lockoutUntil } = await readItem(STORAGE_KEYS.PIN_ATTEMPTS);
  return { failedAttempts: parseNumeric(failedAttempts) ?? 0, lockoutUntil: parseNumeric(lockoutUntil) };
}

/**
 * Replaces the whole item, so a state without lockoutUntil also lifts the lock.
 */
const updateAttemptState = (state: AttemptState) =>
  secrets.set(STORAGE_KEYS.PIN_ATTEMPTS, JSON.stringify(state));
