import {
  type Hex,
  keccak256,
  parseTransaction,
  type SignedAuthorization,
  serializeTransaction,
  type TransactionSerialized,
} from 'viem';
import { hashAuthorization } from 'viem/utils';
import { type Network, networkById } from './networks.ts';
import { hasLowS, recoverSigner } from './signatures.ts';

/** What a node says when it does not take a transaction. */
export class NodeRefusal extends Error {
  readonly code: number;
  readonly data?: Hex;
  constructor(message: string, code = -32000, data?: Hex) {
    super(message);
    this.code = code;
    this.data = data;
  }
}

export interface Transaction {
  hash: Hex;
  from: string;
  to: string;
  value: bigint;
  data: Hex;
  nonce: number;
  gasLimit: bigint;
  type: 'legacy' | 'eip2930' | 'eip1559' | 'eip7702';
  maxFee: bigint;
  maxPriorityFee: bigint;
  /** Accounts that let a contract's code run as their own from here on. */
  authorizations: { account: string; contract: string; nonce: number }[];
}

/** Reads a signed transaction as strictly as a node does. */
export function decodeTransaction(network: Network, raw: Hex): Transaction {
  const parsed = parse(raw);
  const { r, s, v, yParity, type, chainId } = parsed;
  if (!r || !s) throw new NodeRefusal('invalid transaction v, r, s values');
  if (chainId === undefined) {
    throw new NodeRefusal('only replay-protected (EIP-155) transactions allowed over RPC');
  }
  if (chainId !== network.chainId) {
    const signed = networkById(chainId)?.name ?? chainId;
    throw new NodeRefusal(
      `invalid chain id for signer: have ${chainId} want ${network.chainId} (signed for ${signed})`,
    );
  }
  if (!hasLowS(s)) throw new NodeRefusal('invalid transaction v, r, s values');
  const parity = yParity ?? (v === undefined ? -1 : Number((v - 35n) % 2n));
  const from = recoverSigner(keccak256(withoutSignature(parsed)), { r, s, yParity: parity });
  if (!from) throw new NodeRefusal('invalid sender');
  if (!parsed.to) throw new NodeRefusal('contract creation is not offered here');
  const legacyPrice = parsed.gasPrice ?? 0n;
  return {
    hash: keccak256(raw),
    from,
    to: parsed.to,
    value: parsed.value ?? 0n,
    data: parsed.data ?? '0x',
    nonce: parsed.nonce ?? 0,
    gasLimit: parsed.gas ?? 0n,
    type: type as Transaction['type'],
    maxFee: parsed.maxFeePerGas ?? legacyPrice,
    maxPriorityFee: parsed.maxPriorityFeePerGas ?? (parsed.maxFeePerGas === undefined ? legacyPrice : 0n),
    authorizations: authorizationsOf(parsed).flatMap((one) => readAuthorization(network, one)),
  };
}

function parse(raw: Hex) {
  try {
    return parseTransaction(raw as TransactionSerialized);
  } catch {
    throw new NodeRefusal('rlp: transaction could not be decoded');
  }
}

function withoutSignature(parsed: ReturnType<typeof parse>): Hex {
  const { r: _r, s: _s, v: _v, yParity: _yParity, ...unsigned } = parsed;
  return serializeTransaction(unsigned as Parameters<typeof serializeTransaction>[0]);
}

const authorizationsOf = (parsed: object): readonly SignedAuthorization[] =>
  'authorizationList' in parsed ? (parsed.authorizationList as SignedAuthorization[]) : [];

/** An authorization that is not in order is skipped; the transaction itself still runs. */
function readAuthorization(network: Network, signed: SignedAuthorization): Transaction['authorizations'] {
  const { chainId, nonce, r, s, yParity = -1 } = signed;
  const contract = signed.address;
  if (chainId !== 0 && chainId !== network.chainId) return [];
  const hash = hashAuthorization({ chainId, nonce, contractAddress: contract });
  const account = recoverSigner(hash, { r, s, yParity });
  return account ? [{ account, contract, nonce }] : [];
}
