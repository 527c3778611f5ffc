import { toBytes, toRlp } from 'viem/utils';

type NestedBytes = Uint8Array | NestedBytes[];

/** Ethereum's recursive length prefix. Texts that begin with "0x" stand for the bytes they spell. */
export const rlpEncode = (value: unknown): Uint8Array => toRlp(toNestedBytes(value), 'bytes');

export const rlpEncodeBytes = (bytes: Uint8Array): Uint8Array => rlpEncode(bytes);

export const rlpEncodeList = (values: readonly unknown[]): Uint8Array => rlpEncode(values);

/** Big-endian without leading zeros; zero has no bytes at all. */
export const numberToBytes = (value: number | bigint): Uint8Array =>
  BigInt(value) === 0n ? new Uint8Array() : toBytes(value);

function toNestedBytes(value: unknown): NestedBytes {
  if (value instanceof Uint8Array) return value;
  if (Array.isArray(value)) return value.map(toNestedBytes);
  if (typeof value === 'string') return toBytes(value);
  if (typeof value === 'number' || typeof value === 'bigint') return numberToBytes(value);
  throw new Error(`Cannot RLP encode: ${typeof value}`);
}
