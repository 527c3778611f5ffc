import { sha256 as hashSha256 } from '@noble/hashes/sha2.js';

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

/** Browsers hand out at most this many random bytes at once. */
const RANDOM_BYTES_AT_ONCE = 65_536;

/** Random bytes from the operating system, good enough for keys. */
export function randomBytes(length: number): Uint8Array {
  const bytes = new Uint8Array(length);
  for (let start = 0; start < length; start += RANDOM_BYTES_AT_ONCE) {
    globalThis.crypto.getRandomValues(bytes.subarray(start, start + RANDOM_BYTES_AT_ONCE));
  }
  return bytes;
}

export function randomUUID(): string {
  // Pages without https have random bytes, but no randomUUID.
  const bytes = randomBytes(16);
  bytes.set([((bytes[6] ?? 0) & 0x0f) | 0x40], 6);
  bytes.set([((bytes[8] ?? 0) & 0x3f) | 0x80], 8);
  const hex = Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
  return hex.replace(/^(.{8})(.{4})(.{4})(.{4})(.{12})$/, '$1-$2-$3-$4-$5');
}

export function sha256(data: Uint8Array): Uint8Array {
  return hashSha256(data);
}

/** Turns a password into a key, without freezing the screen. */
export async function pbkdf2Sha256({ password, salt, iterations, length }: Pbkdf2Input): Promise<Uint8Array> {
  const subtle = findSubtle();
  if (!subtle) {
    const { pbkdf2Async } = await import('@noble/hashes/pbkdf2.js');
    return await pbkdf2Async(hashSha256, password, salt, { c: iterations, dkLen: length });
  }
  const imported = await subtle.importKey('raw', own(password), 'PBKDF2', false, ['deriveBits']);
  const parameters = { name: 'PBKDF2', hash: 'SHA-256', salt: own(salt), iterations };
  return new Uint8Array(await subtle.deriveBits(parameters, imported, length * 8));
}

/** The ciphertext, followed by its 16-byte tag. */
export async function encryptAesGcm({ key, iv, data, additionalData }: AesGcmInput): Promise<Uint8Array> {
  const subtle = findSubtle();
  if (!subtle) return (await importGcm())(key, iv, additionalData).encrypt(data);
  const imported = await subtle.importKey('raw', own(key), 'AES-GCM', false, ['encrypt']);
  return new Uint8Array(await subtle.encrypt(gcmParameters(iv, additionalData), imported, own(data)));
}

/** Rejects when the tag does not match: another key, or changed data. */
export async function decryptAesGcm({ key, iv, data, additionalData }: AesGcmInput): Promise<Uint8Array> {
  const subtle = findSubtle();
  if (!subtle) return (await importGcm())(key, iv, additionalData).decrypt(data);
  const imported = await subtle.importKey('raw', own(key), 'AES-GCM', false, ['decrypt']);
  return new Uint8Array(await subtle.decrypt(gcmParameters(iv, additionalData), imported, own(data)));
}

/** Absent on pages without https; then the same algorithms run in JavaScript, which is loaded for them alone. */
function findSubtle(): SubtleCrypto | undefined {
  return globalThis.crypto.subtle;
}

const importGcm = async () => (await import('@noble/ciphers/aes.js')).gcm;

function gcmParameters(iv: Uint8Array, additionalData: Uint8Array | undefined): AesGcmParams {
  return { name: 'AES-GCM', iv: own(iv), ...(additionalData && { additionalData: own(additionalData) }) };
}

/** A copy in memory of its own: Web Crypto takes no view of shared memory. */
function own(bytes: Uint8Array): Uint8Array<ArrayBuffer> {
  return new Uint8Array(bytes);
}
