import { getAddress } from 'viem/utils';
import { isEvmAddress } from '@/core/chains/evm/address';

/** A transaction that the backend has prepared for the person to sign. Nothing in it is trusted. */
export interface PreparedEvmTransaction {
  chainId: number;
  from: string;
  to: string;
  data: string;
  value: string;
  nonce: string;
  gasLimit: string;
  /** "legacy", or anything else for a transaction with fee caps. */
  type?: string | null;
  gasPrice?: string | null;
  maxFeePerGas?: string | null;
  maxPriorityFeePerGas?: string | null;
}

interface PreparedRequestBase {
  chainId: number;
  to: string;
  data: string;
  value: bigint;
  nonce: number;
  gasLimit: bigint;
}

type PreparedEvmRequest = PreparedRequestBase &
  ({ type: 0; gasPrice: bigint } | { type: 2; maxFeePerGas: bigint; maxPriorityFeePerGas: bigint });

/** Checks every field and rebuilds the exact request; anything doubtful is refused. */
export function buildPreparedEvmRequest(transaction: PreparedEvmTransaction): PreparedEvmRequest {
  const { chainId, from, to, data } = transaction;
  if (
    !Number.isSafeInteger(chainId) ||
    chainId <= 0 ||
    !isEvmAddress(from) ||
    !isEvmAddress(to) ||
    !/^0x([0-9a-f]{2})*$/i.test(data)
  ) {
    throw new Error('Prepared EVM transaction contains invalid identity or calldata');
  }
  const value = exactInteger(transaction.value, 'value');
  const nonce = exactInteger(transaction.nonce, 'nonce');
  if (nonce > BigInt(Number.MAX_SAFE_INTEGER)) {
    throw new Error('Prepared EVM nonce is outside the supported signing range');
  }
  const gasLimit = exactInteger(transaction.gasLimit, 'gas limit');
  const request = { chainId, to: getAddress(to), data, value, nonce: Number(nonce), gasLimit };
  // A fee field counts as given as soon as the record holds it, even as null.
  const has = (field: keyof PreparedEvmTransaction) => transaction[field] !== undefined;
  if (transaction.type === 'legacy') {
    if (!has('gasPrice') || has('maxFeePerGas') || has('maxPriorityFeePerGas')) {
      throw new Error('Prepared legacy EVM transaction has inconsistent fee fields');
    }
    return { ...request, type: 0, gasPrice: exactInteger(transaction.gasPrice, 'gas price') };
  }
  if (has('gasPrice') || !has('maxFeePerGas') || !has('maxPriorityFeePerGas')) {
    throw new Error('Prepared EIP-1559 transaction has inconsistent fee fields');
  }
  return {
    ...request,
    type: 2,
    maxFeePerGas: exactInteger(transaction.maxFeePerGas, 'maximum fee'),
    maxPriorityFeePerGas: exactInteger(transaction.maxPriorityFeePerGas, 'priority fee'),
  };
}

function exactInteger(value: unknown, name: string): bigint {
  const text = String(value);
  if (!/^(0|[1-9]\d*)$/.test(text)) throw new Error(`Prepared EVM ${name} is not an exact unsigned integer`);
  return BigInt(text);
}
