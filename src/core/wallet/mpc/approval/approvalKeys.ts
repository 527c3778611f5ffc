import { ed25519 } from '@noble/curves/ed25519.js';
import { secp256k1 } from '@noble/curves/secp256k1.js';
import type { Curve } from '../curves';
import { ApprovalError } from '../errors';
import { cryptoFor } from './cryptoProvider';

/** The device's key pair for one wallet. Its signature is the person's word that an action is theirs. */
export interface ApprovalKeypair {
  /** 32 bytes: the ed25519 seed or the secp256k1 scalar. */
  privateKey: Uint8Array;
  /** 32 bytes for ed25519; the compressed point, 33 bytes, for secp256k1. */
  publicKey: Uint8Array;
  curve: Curve;
}

const curves = { ed25519, secp256k1 };

/** The arithmetic of a curve; the name may come from a stored record or from the service. */
export function arithmeticOf(curve: string): typeof ed25519 | typeof secp256k1 {
  if (curve !== 'ed25519' && curve !== 'secp256k1') throw new ApprovalError(`Unsupported curve: ${curve}`);
  return curves[curve];
}

export function generateKeypair(curve: Curve): ApprovalKeypair {
  const { lengths, utils } = arithmeticOf(curve);
  const chance = cryptoFor('Secure randomness').randomBytes(lengths.seed ?? 32);
  return restoreKeypair(utils.randomSecretKey(chance), curve);
}

export function restoreKeypair(privateKey: Uint8Array, curve: Curve): ApprovalKeypair {
  const { getPublicKey } = arithmeticOf(curve);
  if (privateKey.length !== 32) {
    throw new ApprovalError(
      curve === 'ed25519' ? 'Ed25519 seed must be 32 bytes' : 'secp256k1 private key must be 32 bytes',
    );
  }
  return { privateKey, publicKey: getPublicKey(privateKey), curve };
}
