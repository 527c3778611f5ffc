import { concatBytes, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';

/** Ethereum's recursive length prefix. Texts that begin with "0x" stand for the bytes they spell. */
export function rlpEncode(value: unknown): Uint8Array {
  if (value instanceof Uint8Array) return rlpEncodeBytes(value);
  if (Array.isArray(value)) return rlpEncodeList(value);
  if (typeof value === 'string') {
    return rlpEncodeBytes(value.startsWith('0x') ? hexToBytes(value.slice(2)) : utf8ToBytes(value));
  }
  if (typeof value === 'number' || typeof value === 'bigint') return rlpEncodeBytes(numberToBytes(value));
  throw new Error(`Cannot RLP encode: ${typeof value}`);
}

export function rlpEncodeBytes(bytes: Uint8Array): Uint8Array {
  const [first] = bytes;
  if (bytes.length === 1 && first !== undefined && first < 0x80) return bytes;
  return concatBytes(lengthPrefix(0x80, bytes.length), bytes);
}

export function rlpEncodeList(values: readonly unknown[]): Uint8Array {
  const payload = concatBytes(...values.map(rlpEncode));
  return concatBytes(lengthPrefix(0xc0, payload.length), payload);
}

/** Big-endian without leading zeros; zero has no bytes at all. */
export function numberToBytes(value: number | bigint): Uint8Array {
  const number = BigInt(value);
  if (number < 0n) throw new RangeError('Cannot RLP encode a negative number');
  if (number === 0n) return new Uint8Array();
  const hex = number.toString(16);
  return hexToBytes(hex.length % 2 ? `0${hex}` : hex);
}

function lengthPrefix(base: number, length: number): Uint8Array {
  if (length <= 55) return Uint8Array.of(base + length);
  const size = numberToBytes(length);
  return concatBytes(Uint8Array.of(base + 55 + size.length), size);
}
