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
import { type EvmTransactionRequest, toViemTransaction } from '../mpc/evm/transaction';

/** A request, or a serialized transaction that nobody has signed yet. */
export function readUnsignedTransaction(
  transaction: EvmTransactionRequest | string,
): TransactionSerializable {
  if (typeof transaction === 'string') {
    const parsed = parseTransaction(transaction as TransactionSerialized);
    if (parsed.r) throw new Error('MPC cannot sign an already-signed EVM transaction');
    return parsed;
  }
  if ('signature' in transaction && transaction.signature) {
    throw new Error('MPC cannot sign an already-signed EVM transaction');
  }
  return toViemTransaction(transaction);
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
