import { hkdf } from '@noble/hashes/hkdf.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { base64 } from '@scure/base';
import { isRecord, parseJson, readText } from '@/core/records';
import { curveOfWallet } from '../curves';
import { StorageError } from '../errors';
import { BACKUP_KEY_LABEL } from './agreement';
import { type ApprovalKeypair, restoreKeypair } from './approvalKeys';
import { cryptoFor } from './cryptoProvider';
import { decryptWithPIN, encryptWithPIN } from './pinEncryption';

/** The person's secret gives every wallet a backup key of its own. */
export function deriveBackupEncryptionKey(backupSecret: string, walletId: string): Uint8Array {
  const label = utf8ToBytes(BACKUP_KEY_LABEL);
  return hkdf(sha256, base64.decode(backupSecret), utf8ToBytes(walletId), label, 32);
}

export async function encryptApprovalKeyForBackup(
  privateKey: Uint8Array,
  key: Uint8Array,
): Promise<{ ciphertext: Uint8Array; nonce: Uint8Array }> {
  const { randomBytes, encryptAesGcm } = cryptoFor('AES-GCM encryption');
  const nonce = randomBytes(12);
  return { ciphertext: await encryptAesGcm({ key, iv: nonce, data: privateKey }), nonce };
}

export async function decryptApprovalKeyFromBackup(
  ciphertext: Uint8Array,
  nonce: Uint8Array,
  key: Uint8Array,
): Promise<Uint8Array> {
  const { decryptAesGcm } = cryptoFor('AES-GCM decryption');
  try {
    return await decryptAesGcm({ key, iv: nonce, data: ciphertext });
  } catch {
    throw new StorageError('Failed to decrypt backup - corrupted data or wrong key');
  }
}

/** A backup that a person keeps in their mail: everything inside is closed with the password. */
export async function createEmailBackup(
  { privateKey }: ApprovalKeypair,
  walletId: string,
  chain: string,
  password: string,
): Promise<string> {
  const content = JSON.stringify({ walletId, chain, privateKey: bytesToHex(privateKey) });
  return JSON.stringify(await encryptWithPIN(utf8ToBytes(content), password));
}

export async function restoreFromEmailBackup(
  backup: string,
  password: string,
): Promise<{ walletId: string; chain: string; keypair: ApprovalKeypair }> {
  const sealed = parseJson(backup);
  const [ciphertext, iv, salt] = isRecord(sealed)
    ? [readText(sealed.ciphertext), readText(sealed.iv), readText(sealed.salt)]
    : [];
  if (!ciphertext || !iv || !salt) throw new StorageError('This is not a wallet backup');
  const opened = parseJson(
    new TextDecoder().decode(await decryptWithPIN({ ciphertext, iv, salt }, password)),
  );
  const content = isRecord(opened) ? opened : {};
  const walletId = readText(content.walletId);
  const chain = readText(content.chain);
  const privateKey = readText(content.privateKey);
  const curve = curveOfWallet({ chain });
  if (!walletId || !chain || !privateKey || !curve) throw new StorageError('This is not a wallet backup');
  return { walletId, chain, keypair: restoreKeypair(hexToBytes(privateKey), curve) };
}
