/*
 * Checks signed approvals of wallet actions and encrypts private keys for the holder of an
 * approval key. `isApproved` runs its cheap checks before the signature and remembers, per
 * sandbox, each id it accepted. `sealFor` keeps no state and works from the same base64 public key
 * and curve.
 */
import { gcm } from '@noble/ciphers/aes.js';
import { ed25519, x25519 } from '@noble/curves/ed25519.js';
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { hkdf } from '@noble/hashes/hkdf.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { randomBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { base64 } from '@scure/base';
import { isRecord } from '../../../src/core/records.ts';
import {
  type ApprovalMessage,
  EXPORT_KEY_LABEL,
  serializeApprovalMessage,
} from '../../../src/core/wallet/mpc/approval/agreement.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';

export interface ApprovalKey {
  publicKey: string;
  curve: 'secp256k1' | 'ed25519';
}

const used = defineState(() => new Set<string>());

/** Whether the wallet's approval key has vouched for exactly this action, now and for the first time. */
export function isApproved(
  sandbox: Sandbox,
  approval: unknown,
  key: ApprovalKey,
  expected: Partial<Record<string, string>>,
): boolean {
  if (!isRecord(approval) || !isRecord(approval.message) || typeof approval.signature !== 'string')
    return false;
  const { message } = approval;
  const { id, createdAt } = message;
  // Strict comparison: a missing field or one of another type fails, while fields that `expected`
  // does not name go unchecked.
  if (Object.entries(expected).some(([field, value]) => message[field] !== value)) return false;
  if (typeof id !== 'string' || typeof createdAt !== 'number' || used(sandbox).has(id)) return false;
  // Five minutes in either direction, so a device clock that runs ahead is tolerated too.
  if (Math.abs(sandbox.now() - createdAt) > 300_000) return false;
  const bytes = serializeApprovalMessage(message as unknown as ApprovalMessage);
  const signature = base64.decode(approval.signature);
  const publicKey = base64.decode(key.publicKey);
  const curve = key.curve === 'ed25519' ? ed25519 : secp256k1;
  if (!curve.verify(signature, bytes, publicKey)) return false;
  // Spent only once the signature holds; otherwise a badly signed message could use up the id of a
  // genuine one.
  used(sandbox).add(id);
  return true;
}

/** Seals a wallet's private key so that only the holder of the approval key can open it. */
export function sealFor({ publicKey, curve }: ApprovalKey, privateKey: Uint8Array) {
  const theirs = base64.decode(publicKey);
  const agreement = curve === 'ed25519' ? x25519 : secp256k1;
  const ephemeral = agreement.keygen();
  // Ed25519 keys only sign, so theirs is converted to its X25519 form first. The secp256k1 result
  // is a compressed point of 33 bytes; dropping the prefix leaves the 32 bytes of x.
  const shared =
    curve === 'ed25519'
      ? x25519.getSharedSecret(ephemeral.secretKey, ed25519.utils.toMontgomery(theirs))
      : secp256k1.getSharedSecret(ephemeral.secretKey, theirs).subarray(1);
  const key = hkdf(sha256, shared, new Uint8Array(), utf8ToBytes(EXPORT_KEY_LABEL), 32);
  const nonce = randomBytes(12);
  return {
    encryptedPrivateKey: base64.encode(gcm(key, nonce).encrypt(privateKey)),
    ephemeralPublicKey: base64.encode(ephemeral.publicKey),
    nonce: base64.encode(nonce),
  };
}
