import { keccak_256 } from '@noble/hashes/sha3.js';
import { bytesToHex, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { base64 } from '@scure/base';
import { decryptAesGcm, encryptAesGcm, randomBytes, sha256 } from '@/platform/crypto';

// The `iv` text tells the kinds of record apart. Each marker has a hyphen, which base64 never has.
export const MPC_IV_PREFIX = 'mpc-v1:';
export const KEYSTORE_IV_MARKER = 'keystore-json-web3';
export const XOR_IV_MARKER = 'xor-v1';

export interface EncryptedAgentKey {
  encryptedKey: string;
  iv: string;
}

export const isMPCEncryptedIV = (iv: string): boolean => iv.startsWith(MPC_IV_PREFIX);

/** The key can never be read again on this device, and a new agent must be set up. */
export const isDecryptFailure = (error: unknown): boolean =>
  error instanceof Error && /Failed to decrypt|Invalid MPC agent key format/.test(error.message);

// Stored records rely on the difference: one secret is decoded, the other hashed as text.
const mpcKey = (secret: string) => hexToBytes(secret.slice(2));
const seedKey = (secret: string) => sha256(utf8ToBytes(secret));

export async function encryptAgentPrivateKeyForMPC(
  privateKey: string,
  secret: string,
): Promise<EncryptedAgentKey> {
  const { encryptedKey, iv } = await encrypt(privateKey, mpcKey(secret));
  return { encryptedKey, iv: MPC_IV_PREFIX + iv };
}

export async function decryptAgentPrivateKeyForMPC(
  encryptedKey: string,
  iv: string,
  secret: string,
): Promise<string> {
  if (!isMPCEncryptedIV(iv)) throw new Error('Invalid MPC agent key format');
  return decrypt(encryptedKey, iv.slice(MPC_IV_PREFIX.length), mpcKey(secret)).catch((cause) => {
    throw new Error('Failed to decrypt MPC agent key. Please re-setup the agent wallet.', { cause });
  });
}

export async function encryptAgentPrivateKey(privateKey: string, secret: string): Promise<EncryptedAgentKey> {
  return encrypt(privateKey, seedKey(secret));
}

/** Reads a seed wallet's record, also in the two forms that earlier versions wrote. */
export async function decryptAgentPrivateKey(
  encryptedKey: string,
  iv: string,
  secret: string,
): Promise<string> {
  if (iv === KEYSTORE_IV_MARKER) return (await import('./keystore')).decryptKeystore(encryptedKey, secret);
  if (iv === XOR_IV_MARKER) return removePad(encryptedKey, secret);
  return decrypt(encryptedKey, iv, seedKey(secret)).catch((cause) => {
    throw new Error('Failed to decrypt agent key. Please re-setup the agent wallet.', { cause });
  });
}

async function encrypt(text: string, key: Uint8Array): Promise<EncryptedAgentKey> {
  const iv = randomBytes(12);
  const sealed = await encryptAesGcm({ key, iv, data: utf8ToBytes(text) });
  return { encryptedKey: base64.encode(sealed), iv: base64.encode(iv) };
}

async function decrypt(encryptedKey: string, iv: string, key: Uint8Array): Promise<string> {
  const bytes = await decryptAesGcm({ key, iv: base64.decode(iv), data: base64.decode(encryptedKey) });
  return new TextDecoder().decode(bytes);
}

function removePad(digits: string, secret: string): string {
  const pad = bytesToHex(keccak_256(utf8ToBytes(secret)));
  const valueAt = (text: string, index: number) => Number.parseInt(text.charAt(index), 16) || 0;
  const plain = digits.split('').map((_, index) => valueAt(digits, index) ^ valueAt(pad, index % pad.length));
  return `0x${plain.map((digit) => digit.toString(16)).join('')}`;
}
