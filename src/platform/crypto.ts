import { sha256 as hashSha256 } from '@noble/hashes/sha2.js';
import { getRandomValues, randomUUID } from 'expo-crypto';

interface Pbkdf2Input {
  password: Uint8Array;
  salt: Uint8Array;
  iterations: number;
  /** Length of the result in bytes. */
  length: number;
}

interface AesGcmInput {
  key: Uint8Array;
  iv: Uint8Array;
  data: Uint8Array;
  additionalData?: Uint8Array;
}

export { randomUUID };

// The phone's engine has no `crypto` of its own, and the chain libraries ask it for their random bytes.
if (!globalThis.crypto?.getRandomValues) {
  Object.defineProperty(globalThis, 'crypto', { configurable: true, value: { getRandomValues, randomUUID } });
}

/** Random bytes from the operating system, good enough for keys. */
export function randomBytes(length: number): Uint8Array {
  // Not expo-crypto's getRandomBytes: in development that can fall back to Math.random.
  return getRandomValues(new Uint8Array(length));
}

export function sha256(data: Uint8Array): Uint8Array {
  return hashSha256(data);
}

/** Turns a password into a key. Runs natively on a thread of its own, so the screen never freezes. */
export async function pbkdf2Sha256({ password, salt, iterations, length }: Pbkdf2Input): Promise<Uint8Array> {
  const { pbkdf2 } = await loadNativeCrypto();
  return await new Promise((resolve, reject) => {
    pbkdf2(password, salt, iterations, length, 'sha256', (error, key) => {
      if (key) resolve(new Uint8Array(key));
      else reject(error ?? new Error('No key was derived'));
    });
  });
}

/** The ciphertext, followed by its 16-byte tag. */
export async function encryptAesGcm({ key, iv, data, additionalData }: AesGcmInput): Promise<Uint8Array> {
  const { subtle } = await loadNativeCrypto();
  const imported = await subtle.importKey('raw', key, 'AES-GCM', false, ['encrypt']);
  return new Uint8Array(await subtle.encrypt({ name: 'AES-GCM', iv, additionalData }, imported, data));
}

/** Rejects when the tag does not match: another key, or changed data. */
export async function decryptAesGcm({ key, iv, data, additionalData }: AesGcmInput): Promise<Uint8Array> {
  const { subtle } = await loadNativeCrypto();
  const imported = await subtle.importKey('raw', key, 'AES-GCM', false, ['decrypt']);
  return new Uint8Array(await subtle.decrypt({ name: 'AES-GCM', iv, additionalData }, imported, data));
}

/** The native module is large and needed only where a wallet is; the first screen does without it. */
function loadNativeCrypto() {
  return import('react-native-quick-crypto');
}
