import { utf8ToBytes } from '@noble/hashes/utils.js';
import { base64 } from '@scure/base';
import { StorageError } from '../errors';
import { cryptoFor } from './cryptoProvider';

/** Three base64 texts; the ciphertext ends in its 16-byte tag. */
export interface EncryptedData {
  ciphertext: string;
  iv: string;
  salt: string;
}

// Stored keys open only under the numbers they were written with: these never change.
const ITERATIONS = 600_000;
const SALT_BYTES = 16;
const IV_BYTES = 12;

export function deriveKeyFromPIN(pin: string, salt: Uint8Array): Promise<Uint8Array> {
  const { pbkdf2Sha256 } = cryptoFor('PBKDF2');
  return pbkdf2Sha256({ password: utf8ToBytes(pin), salt, iterations: ITERATIONS, length: 32 });
}

export async function encryptWithPIN(plaintext: Uint8Array, pin: string): Promise<EncryptedData> {
  const { randomBytes, encryptAesGcm } = cryptoFor('AES-GCM encryption');
  const salt = randomBytes(SALT_BYTES);
  const iv = randomBytes(IV_BYTES);
  const key = await deriveKeyFromPIN(pin, salt);
  const ciphertext = await encryptAesGcm({ key, iv, data: plaintext });
  return { ciphertext: base64.encode(ciphertext), iv: base64.encode(iv), salt: base64.encode(salt) };
}

export async function decryptWithPIN(encrypted: EncryptedData, pin: string): Promise<Uint8Array> {
  const { decryptAesGcm } = cryptoFor('AES-GCM decryption');
  try {
    const key = await deriveKeyFromPIN(pin, base64.decode(encrypted.salt));
    return await decryptAesGcm({
      key,
      iv: base64.decode(encrypted.iv),
      data: base64.decode(encrypted.ciphertext),
    });
  } catch {
    throw new StorageError('Decryption failed - invalid PIN or corrupted data');
  }
}
