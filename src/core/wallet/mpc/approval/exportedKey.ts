import { ed25519, x25519 } from '@noble/curves/ed25519.js';
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { hkdf } from '@noble/hashes/hkdf.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { utf8ToBytes } from '@noble/hashes/utils.js';
import { base64 } from '@scure/base';
import type { ExportedKeyRecord } from '../HTTPClient';
import { EXPORT_KEY_LABEL } from './agreement';
import type { ApprovalKeypair } from './approvalKeys';
import { cryptoFor } from './cryptoProvider';

/** Opens a wallet's private key, which the service has sealed to the approval key. */
export function decryptExportedKey(
  { encryptedPrivateKey, ephemeralPublicKey, nonce }: ExportedKeyRecord,
  { privateKey, curve }: ApprovalKeypair,
): Promise<Uint8Array> {
  const theirs = base64.decode(ephemeralPublicKey);
  // The shared point's x coordinate; ed25519 keys agree in their Montgomery form.
  const shared =
    curve === 'secp256k1'
      ? secp256k1.getSharedSecret(privateKey, theirs).subarray(1)
      : x25519.getSharedSecret(ed25519.utils.toMontgomerySecret(privateKey), theirs);
  const key = hkdfDeriveExportKey(shared);
  return aesGcmDecryptRaw(base64.decode(encryptedPrivateKey), key, base64.decode(nonce));
}

export function hkdfDeriveExportKey(sharedSecret: Uint8Array): Uint8Array {
  return hkdf(sha256, sharedSecret, new Uint8Array(), utf8ToBytes(EXPORT_KEY_LABEL), 32);
}

export function aesGcmDecryptRaw(data: Uint8Array, key: Uint8Array, iv: Uint8Array): Promise<Uint8Array> {
  const { decryptAesGcm } = cryptoFor('AES-GCM decrypt', " — set a CryptoProvider with the platform's own");
  return decryptAesGcm({ key, iv, data });
}
