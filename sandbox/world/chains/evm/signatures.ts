import { secp256k1 } from '@noble/curves/secp256k1.js';
import { bytesToHex, type Hex, hexToBytes } from 'viem';
import { publicKeyToAddress } from 'viem/accounts';

const HALF_ORDER = secp256k1.Point.Fn.ORDER / 2n;

/** Of the two forms of every signature, chains accept the one with the low s. */
export const hasLowS = (s: Hex): boolean => BigInt(s) > 0n && BigInt(s) <= HALF_ORDER;

/** Who signed the hash; nobody when the signature is damaged or has a high s. */
export function recoverSigner(hash: Hex, signature: { r: Hex; s: Hex; yParity: number }): Hex | undefined {
  const { r, s, yParity } = signature;
  if (!hasLowS(s) || (yParity !== 0 && yParity !== 1)) return undefined;
  const word = (value: Hex) => hexToBytes(value, { size: 32 });
  try {
    const compact = Uint8Array.of(yParity, ...word(r), ...word(s));
    const key = secp256k1.recoverPublicKey(compact, hexToBytes(hash), { prehash: false });
    return publicKeyToAddress(bytesToHex(secp256k1.Point.fromBytes(key).toBytes(false)));
  } catch {
    return undefined;
  }
}

/** The parts of a 65-byte signature; v may be 0, 1, 27 or 28. */
function splitSignature(signature: Hex): { r: Hex; s: Hex; yParity: number } | undefined {
  if (!/^0x[0-9a-f]{130}$/i.test(signature)) return undefined;
  const v = Number.parseInt(signature.slice(130), 16);
  return {
    r: `0x${signature.slice(2, 66)}`,
    s: `0x${signature.slice(66, 130)}`,
    yParity: v >= 27 ? v - 27 : v,
  };
}

export function signerOf(hash: Hex, signature: Hex): Hex | undefined {
  const parts = splitSignature(signature);
  return parts && recoverSigner(hash, parts);
}
