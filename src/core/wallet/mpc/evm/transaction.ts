import type { Hex, TransactionSerializable } from 'viem';
import {
  bytesToBigInt,
  bytesToHex,
  keccak256 as hash,
  hexToBytes,
  serializeTransaction,
  toHex,
} from 'viem/utils';
import { toLowS } from './lowS';

/** A whole number, a decimal text or a "0x" hex text. Absent, null and empty mean zero. */
type NumericValue = number | bigint | string | null | undefined;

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

export const keccak256 = (data: Uint8Array): Uint8Array => hash(data, 'bytes');

/** The bytes whose hash the wallet signs. */
export const serializeUnsignedTransaction = (request: EvmTransactionRequest): Uint8Array =>
  hexToBytes(serializeTransaction(toViemTransaction(withLowerCaseRecipient(request))));

export function serializeSignedTransaction(
  request: EvmTransactionRequest,
  r: bigint,
  s: bigint,
  v: number,
): Uint8Array {
  const signature = { r: toHex(r), s: toHex(s), v: BigInt(27 + toRecoveryId(v)) };
  return hexToBytes(serializeTransaction(toViemTransaction(withLowerCaseRecipient(request)), signature));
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
  const r = bytesToBigInt(signature.subarray(0, 32));
  const { s, flipped } = toLowS(bytesToBigInt(signature.subarray(32, 64)));
  const recoveryId = toRecoveryId(signature[64] ?? 0);
  const serialized = serializeSignedTransaction(request, r, s, flipped ? recoveryId ^ 1 : recoveryId);
  return { rawTransaction: bytesToHex(serialized), hash: hash(serialized) };
}

export function toViemTransaction(request: EvmTransactionRequest): TransactionSerializable {
  const { chainId, nonce, to, value, data, gasLimit, gasPrice, maxFeePerGas, maxPriorityFeePerGas } = request;
  // Without a chain id, viem would make a transaction that is good on every chain.
  if (typeof chainId !== 'number') throw new Error(`Cannot RLP encode: ${typeof chainId}`);
  if (!(chainId > 0)) throw new Error(`Invalid chain id: ${chainId}`);
  // viem cuts off the first two characters without looking at them.
  if (data && !data.startsWith('0x')) throw new Error('Transaction data must begin with 0x');
  const shared = {
    chainId,
    nonce: Number(toInteger(nonce)),
    to: to ? (to as Hex) : undefined,
    value: toInteger(value),
    data: data ? (data as Hex) : undefined,
    gas: toInteger(gasLimit),
  };
  if (maxFeePerGas === undefined) return { ...shared, type: 'legacy', gasPrice: toInteger(gasPrice) };
  return {
    ...shared,
    type: 'eip1559',
    maxFeePerGas: toInteger(maxFeePerGas),
    maxPriorityFeePerGas: toInteger(maxPriorityFeePerGas),
  };
}

const toRecoveryId = (v: number) => (v >= 27 ? v - 27 : v);

/** viem refuses a mixed-case address whose checksum is wrong; the wallet takes any case. */
const withLowerCaseRecipient = (request: EvmTransactionRequest) => ({
  ...request,
  to: request.to?.toLowerCase(),
});

function toInteger(value: NumericValue): bigint {
  return value === undefined || value === null || value === '0x' ? 0n : BigInt(value);
}
