import { bytesToHex, hexToBytes as hexDigitsToBytes } from '@noble/hashes/utils.js';
import { base64 } from '@scure/base';
import { toLowS } from '../mpc/evm/lowS';

export const hexToBytes = (hex: string): Uint8Array =>
  hexDigitsToBytes(hex.startsWith('0x') ? hex.slice(2) : hex);

export const hexToBase64 = (hex: string): string => base64.encode(hexToBytes(hex));

export const base64ToHex = (text: string): `0x${string}` => `0x${bytesToHex(base64.decode(text))}`;

/** The one form of an EVM signature that every verifier takes: low s, v of 27 or 28. */
export function normalizeEvmSignature(signature: string): `0x${string}` {
  if (signature.length !== 132) return signature as `0x${string}`;
  const r = signature.slice(2, 66);
  const { s, flipped } = toLowS(BigInt(`0x${signature.slice(66, 130)}`));
  const given = Number.parseInt(signature.slice(130), 16);
  const v = given === 0 || given === 1 ? given + 27 : given;
  const swapped = flipped && (v === 27 || v === 28) ? 55 - v : v;
  return `0x${r}${s.toString(16).padStart(64, '0')}${swapped.toString(16).padStart(2, '0')}`;
}
