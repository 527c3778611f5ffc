import { base64 } from '@scure/base';
import { isRecord, parseJson, readText } from '@/core/records';
import { StorageError } from '../errors';
import type { TextStorage } from '../walletRecords';
import type { ApprovalKeypair } from './approvalKeys';
import { decryptWithPIN, type EncryptedData, encryptWithPIN } from './pinEncryption';

/** A wallet's approval key pair on this device, its private half closed with the PIN. */
interface ApprovalKeyRecord {
  encryptedPrivateKey: EncryptedData;
  publicKey: string;
  curve: ApprovalKeypair['curve'];
}

const keyOf = (walletId: string) => `approval_key_${walletId}`;

export async function storeApprovalKey(
  storage: TextStorage,
  walletId: string,
  keypair: ApprovalKeypair,
  pin: string,
): Promise<void> {
  const record: ApprovalKeyRecord = {
    encryptedPrivateKey: await encryptWithPIN(keypair.privateKey, pin),
    publicKey: base64.encode(keypair.publicKey),
    curve: keypair.curve,
  };
  await storage.set(keyOf(walletId), JSON.stringify(record));
}

export async function loadApprovalKey(
  storage: TextStorage,
  walletId: string,
  pin: string,
): Promise<ApprovalKeypair> {
  const stored = await storage.get(keyOf(walletId));
  if (!stored) throw new StorageError(`No approval key found for wallet ${walletId}`);
  const record = readApprovalKeyRecord(stored);
  if (!record) throw new StorageError('Failed to parse stored approval key');
  return {
    privateKey: await decryptWithPIN(record.encryptedPrivateKey, pin),
    publicKey: base64.decode(record.publicKey),
    curve: record.curve,
  };
}

export async function hasApprovalKey(storage: TextStorage, walletId: string): Promise<boolean> {
  return Boolean(await storage.get(keyOf(walletId)));
}

export async function deleteApprovalKey(storage: TextStorage, walletId: string): Promise<void> {
  await storage.delete(keyOf(walletId));
  await storage.delete(keyOf(nextOf(walletId)));
}

/**
 * A new key waits beside the present one until the service has surely taken it: were it kept in memory only,
 * a lost answer would lock the person out.
 */
export const nextOf = (walletId: string) => `${walletId}.next`;

/** Makes the waiting key the wallet's key, if it is the one that the service knows. */
export async function adoptNextApprovalKey(
  storage: TextStorage,
  walletId: string,
  registeredPublicKey: string | undefined,
): Promise<boolean> {
  const waiting = await storage.get(keyOf(nextOf(walletId)));
  if (!waiting || readApprovalKeyRecord(waiting)?.publicKey !== registeredPublicKey) return false;
  await storage.set(keyOf(walletId), waiting);
  await storage.delete(keyOf(nextOf(walletId)));
  return true;
}

export async function changeApprovalKeyPIN(
  storage: TextStorage,
  walletId: string,
  oldPin: string,
  newPin: string,
): Promise<void> {
  await storeApprovalKey(storage, walletId, await loadApprovalKey(storage, walletId, oldPin), newPin);
}

function readApprovalKeyRecord(text: string): ApprovalKeyRecord | undefined {
  const record = parseJson(text);
  if (!isRecord(record) || !isRecord(record.encryptedPrivateKey)) return undefined;
  const { curve } = record;
  const publicKey = readText(record.publicKey);
  const ciphertext = readText(record.encryptedPrivateKey.ciphertext);
  const iv = readText(record.encryptedPrivateKey.iv);
  const salt = readText(record.encryptedPrivateKey.salt);
  if (!publicKey || !ciphertext || !iv || !salt) return undefined;
  if (curve !== 'ed25519' && curve !== 'secp256k1') return undefined;
  return { encryptedPrivateKey: { ciphertext, iv, salt }, publicKey, curve };
}
