import { keccak_256 } from '@noble/hashes/sha3.js';
import { bytesToHex, concatBytes } from '@noble/hashes/utils.js';
import { toLowS } from './lowS';
import { rlpEncodeList } from './rlp';

/** A whole number, a decimal text or a "0x" hex text. Absent, null and empty mean zero. */
export type NumericValue = number | bigint | string | null | undefined;

export interface EvmTransactionRequest {
  chainId: number;
  nonce?: NumericValue;
  /** Absent to create a contract. */
  to?: string | null;
  value?: NumericValue;
  data?: string | null;
  gasLimit?: NumericValue;
  gasPrice?: NumericValue;
  /** Present, even as null: a transaction with fee caps (type 2), whatever `gasPrice` says. */
  maxFeePerGas?: NumericValue;
  maxPriorityFeePerGas?: NumericValue;
}

export interface SignedEvmTransaction {
  rawTransaction: string;
  hash: string;
}

export const keccak256 = (data: Uint8Array): Uint8Array => keccak_256(data);

/** The bytes whose hash the wallet signs. */
export function serializeUnsignedTransaction(request: EvmTransactionRequest): Uint8Array {
  const fields = fieldsOf(request);
  if (hasFeeCaps(request)) return concatBytes(TYPE_2, rlpEncodeList(fields));
  return rlpEncodeList([...fields, request.chainId, 0, 0]);
}

export function serializeSignedTransaction(
  request: EvmTransactionRequest,
  r: bigint,
  s: bigint,
  v: number,
): Uint8Array {
  const recoveryId = v >= 27 ? v - 27 : v;
  const fields = fieldsOf(request);
  if (hasFeeCaps(request)) return concatBytes(TYPE_2, rlpEncodeList([...fields, recoveryId, r, s]));
  return rlpEncodeList([...fields, BigInt(request.chainId) * 2n + 35n + BigInt(recoveryId), r, s]);
}

export function getTransactionHash(request: EvmTransactionRequest): Uint8Array {
  return keccak256(serializeUnsignedTransaction(request));
}

/** Puts the service's signature (r, s, recovery byte) on the transaction it was made for. */
export function createSignedTransaction(
  request: EvmTransactionRequest,
  signature: Uint8Array,
): SignedEvmTransaction {
  if (signature.length !== 65) {
    throw new Error(`Invalid signature length: expected 65 bytes, got ${signature.length}`);
  }
  const r = BigInt(`0x${bytesToHex(signature.subarray(0, 32))}`);
  const { s, flipped } = toLowS(BigInt(`0x${bytesToHex(signature.subarray(32, 64))}`));
  const v = signature[64] ?? 0;
  const recoveryId = v >= 27 ? v - 27 : v;
  const serialized = serializeSignedTransaction(request, r, s, flipped ? recoveryId ^ 1 : recoveryId);
  return {
    rawTransaction: `0x${bytesToHex(serialized)}`,
    hash: `0x${bytesToHex(keccak256(serialized))}`,
  };
}

const TYPE_2 = Uint8Array.of(2);

const hasFeeCaps = (request: EvmTransactionRequest) => request.maxFeePerGas !== undefined;

/** The fields that both the unsigned and the signed form begin with. */
function fieldsOf(request: EvmTransactionRequest): unknown[] {
  // A chain id given as text would be signed as its letters, for a chain that does not exist.
  if (typeof request.chainId !== 'number') throw new Error(`Cannot RLP encode: ${typeof request.chainId}`);
  const to = request.to?.toLowerCase() ?? '';
  const data = request.data || '';
  const value = toInteger(request.value);
  const gasLimit = toInteger(request.gasLimit);
  const nonce = toInteger(request.nonce);
  if (!hasFeeCaps(request)) return [nonce, toInteger(request.gasPrice), gasLimit, to, value, data];
  const priorityFee = toInteger(request.maxPriorityFeePerGas);
  const noAccessList: unknown[] = [];
  return [
    request.chainId,
    nonce,
    priorityFee,
    toInteger(request.maxFeePerGas),
    gasLimit,
    to,
    value,
    data,
    noAccessList,
  ];
}

export function toInteger(value: NumericValue): bigint {
  return value === undefined || value === null || value === '0x' ? 0n : BigInt(value);
}
