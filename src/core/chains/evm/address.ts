import { keccak_256 } from '@noble/hashes/sha3.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';

/** Mixed letter case is a checksum and has to be right; all small or all capital letters carry none. */
export function isEvmAddress(text: unknown): text is `0x${string}` {
  if (typeof text !== 'string' || !/^0x[\da-f]{40}$/i.test(text)) return false;
  const digits = text.slice(2);
  const small = digits.toLowerCase();
  return digits === small || digits === digits.toUpperCase() || digits === withChecksum(small);
}

function withChecksum(small: string): string {
  const hash = bytesToHex(keccak_256(utf8ToBytes(small)));
  return [...small]
    .map((digit, index) => (Number.parseInt(hash.charAt(index), 16) >= 8 ? digit.toUpperCase() : digit))
    .join('');
}

/** Nobody has the zero address: what is sent there is gone. */
export const isZeroAddress = (address: string): boolean => /^0x0+$/i.test(address);
