/*
 * Simulates a smart contract wallet that runs batches of calls signed by its owner. Signing and
 * checking share one way of building the typed data, so both sides arrive at the same hash. The
 * nonce lives in the ledger's storage, where the contract and the exported helpers read and raise
 * the same counter.
 */
import {
  decodeFunctionData,
  encodeFunctionData,
  type Hex,
  hashMessage,
  hashTypedData,
  numberToHex,
  parseAbi,
} from 'viem';
import type { Sandbox } from '../../sandbox.ts';
import { type Contract, deploy, Revert } from '../chains/evm/contracts.ts';
import { signerOf } from '../chains/evm/signatures.ts';
import { storageOf } from '../chains/ledger.ts';
import { depositWalletBatch } from '../money/signatures.ts';
import { hashOfSafe, type VenueCall } from './safeTransactions.ts';

export interface Batch {
  wallet: Hex;
  nonce: number;
  /** Seconds since the epoch. */
  deadline: number;
  calls: readonly VenueCall[];
}

/** A batch of calls in the form that the wallet's owner signs. */
export const batchToSign = ({ wallet, nonce, deadline, calls }: Batch) =>
  depositWalletBatch(wallet, String(nonce), String(deadline), calls);

const hashOfBatch = (batch: Batch): Hex =>
  hashTypedData(batchToSign(batch) as unknown as Parameters<typeof hashTypedData>[0]);

const ABI = parseAbi([
  'struct Call { address target; uint256 value; bytes data; }',
  'function execute(uint256 nonce, uint256 deadline, Call[] calls, bytes signature)',
]);

/**
 * The wallet itself is not encoded: the contract takes it from the address that was called.
 * Amounts turn from decimal strings into the bigints that the ABI needs.
 */
export const encodeExecution = ({ nonce, deadline, calls }: Batch, signature: Hex): Hex => {
  const typed = calls.map((call) => ({ ...call, value: BigInt(call.value) }));
  const args = [BigInt(nonce), BigInt(deadline), typed, signature] as const;
  return encodeFunctionData({ abi: ABI, functionName: 'execute', args });
};

/** The call `nonce()`. */
const NONCE = '0xaffed0e0';

/**
 * Lowercasing gives all spellings of an address one counter.
 */
const nonceSlot = (wallet: string) => `polygon/venue wallet/${wallet.toLowerCase()}`;

/**
 * A wallet without an entry starts at 0.
 */
export const walletNonce = (sandbox: Sandbox, wallet: string): number =>
  Number(storageOf(sandbox).get(nonceSlot(wallet)) ?? 0);

/** For what is paid without a transaction of this chain. */
export const useUpNonce = (sandbox: Sandbox, wallet: string): void =>
  void storageOf(sandbox).set(nonceSlot(wallet), String(walletNonce(sandbox, wallet) + 1));

/** A wallet that does what its owner has signed: each batch once, in order and in time. */
export function deployVenueWallet(sandbox: Sandbox, wallet: string, owner: string): void {
  const contract: Contract = ({ data, to, spendGas, call }) => {
    // Plain coins are welcome.
    if (data === '0x') return '0x';
    // A uint256 comes back as a full 32-byte word.
    if (data === NONCE) return numberToHex(walletNonce(sandbox, wallet), { size: 32 });
    const [nonce, deadline, calls, signature] = decodeFunctionData({ abi: ABI, data }).args;
    const batch = {
      wallet: to as Hex,
      nonce: Number(nonce),
      deadline: Number(deadline),
      calls: calls.map((one) => ({ ...one, value: String(one.value) })),
    };
    // The owner may instead have signed the Safe form of the same calls, as a personal message
    // over the raw hash bytes.
    const ofSafe = hashMessage({ raw: hashOfSafe(batch.wallet, batch.calls, batch.nonce) });
    // Recovering against the wrong form gives a different address or none, so one match with the
    // owner is enough.
    const signers = [hashOfBatch(batch), ofSafe].map((signed) => signerOf(signed, signature));
    if (!signers.some((signer) => signer?.toLowerCase() === owner.toLowerCase())) {
      throw new Revert('InvalidSignature');
    }
    if (batch.nonce !== walletNonce(sandbox, wallet)) throw new Revert('InvalidNonce');
    // Seconds become milliseconds here: a deadline of 1700 holds up to and including 1700000.
    if (batch.deadline * 1000 < sandbox.now()) throw new Revert('Expired');
    spendGas(12_000n);
    // The nonce goes up before the calls run, so a call that came back with this batch would fail
    // the nonce check.
    useUpNonce(sandbox, wallet);
    // These are the decoded calls with bigint values; the copies with string values serve only for
    // hashing.
    for (const { target, ...rest } of calls) call({ to: target, ...rest });
    return '0x';
  };
  deploy(sandbox, 'polygon', wallet, contract);
}
