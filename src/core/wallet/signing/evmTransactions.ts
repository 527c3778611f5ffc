import {
  type Hex,
  keccak256,
  parseSignature,
  parseTransaction,
  recoverTransactionAddress,
  serializeTransaction,
  type TransactionSerializable,
  type TransactionSerialized,
} from 'viem';
import { type EvmTransactionRequest, toInteger } from '../mpc/evm/transaction';

/** A request, or a serialized transaction that nobody has signed yet. */
export function readUnsignedTransaction(
  transaction: EvmTransactionRequest | string,
): TransactionSerializable {
  if (typeof transaction === 'string') {
    const parsed = parseTransaction(transaction as TransactionSerialized);
    if (parsed.r) throw new Error('MPC cannot sign an already-signed EVM transaction');
    return parsed;
  }
  const { chainId, nonce, to, value, data, gasLimit, gasPrice, maxFeePerGas, maxPriorityFeePerGas } =
    transaction;
  if ('signature' in transaction && transaction.signature) {
    throw new Error('MPC cannot sign an already-signed EVM transaction');
  }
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

/** The hash that the sender signs. */
export const unsignedHash = (transaction: TransactionSerializable): Hex =>
  keccak256(serializeTransaction(transaction));

export const withSignature = (transaction: TransactionSerializable, signature: Hex): Hex =>
  serializeTransaction(transaction, parseSignature(signature));

export const recoverSender = (signed: Hex): Promise<string> =>
  recoverTransactionAddress({ serializedTransaction: signed as TransactionSerialized });

/** What a signed transaction says, without its signature. */
export function withoutSignature(signed: Hex): TransactionSerializable {
  const {
    r: _r,
    s: _s,
    v: _v,
    yParity: _yParity,
    ...unsigned
  } = parseTransaction(signed as TransactionSerialized);
  return unsigned;
}
