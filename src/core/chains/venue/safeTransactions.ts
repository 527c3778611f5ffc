import type { Hex, SignableMessage } from 'viem';
import { isRecord, readRecord, readText, type UnknownRecord } from '@/core/records';
import { Review } from '@/core/wallet/signing/review';
import { delay } from '../delay';
import { isEvmAddress } from '../evm/address';
import { answerOf } from '../solana/askNode';
import { POLYMARKET_CHAIN_ID } from './polymarket';
import type { VenueWalletCall } from './walletCalls';
import type { ReviewedCalls } from './walletReviews';

// The owner of a Safe signs the hash of a transaction. Such a hash is signed only once the transaction itself has been
// read: the backend tells it, or it follows from the calls that were asked for.

const ZERO = `0x${'0'.repeat(40)}`;

/** The contracts by which a Safe makes several calls in one transaction. It lends them all its rights. */
const MULTI_SENDS = [
  '0xA238CBeb142c10Ef7Ad8442C6D1f9E89e07e7761',
  '0x40A2aCCbd92BCA938b02010E17A5b8929b49130D',
] as const;
const MULTI_SEND_ABI = [
  {
    type: 'function',
    name: 'multiSend',
    inputs: [{ name: 'transactions', type: 'bytes' }],
    outputs: [],
    stateMutability: 'payable',
  },
] as const;
const CALL = 0;
const DELEGATE_CALL = 1;

const SAFE_TX = [
  { name: 'to', type: 'address' },
  { name: 'value', type: 'uint256' },
  { name: 'data', type: 'bytes' },
  { name: 'operation', type: 'uint8' },
  { name: 'safeTxGas', type: 'uint256' },
  { name: 'baseGas', type: 'uint256' },
  { name: 'gasPrice', type: 'uint256' },
  { name: 'gasToken', type: 'address' },
  { name: 'refundReceiver', type: 'address' },
  { name: 'nonce', type: 'uint256' },
] as const;

type SafeTransaction = VenueWalletCall & UnknownRecord;

/**
 * For the hash that a Safe's owner signs. `told` is what the backend says of the transaction: all of it, or no more than
 * its nonce. What costs nothing when it is done twice `mayWait` behind others, however long those take.
 */
export const reviewSafeHash = <Message extends SignableMessage | Uint8Array>(
  { subject, wallet: safe, compare, compareHash, known = [], findKnown }: ReviewedCalls,
  told: unknown,
  { mayWait = false } = {},
) =>
  new Review<Message>(subject, async (message) => {
    if (!isEvmAddress(safe)) return [`unknown Safe ${safe}`];
    const asked = await readHash(message);
    const isTold = isEvmAddress(readRecord(told)?.to);
    const find = async (transactions: Promise<SafeTransaction[]>) => {
      for (const one of await transactions) if ((await hashOf(safe, one)) === asked) return one;
      return undefined;
    };
    const transaction =
      (await find(listPossible(told, known))) ??
      (isTold || !findKnown ? undefined : await find(listPossible(told, await answerOf(findKnown()))));
    if (!transaction) {
      const isDecidable = asked !== undefined && !isTold && compareHash !== undefined;
      return isDecidable
        ? compareHash(asked)
        : [`the hash of ${isTold ? 'another' : 'an unknown'} transaction`];
    }
    const calls = await readCalls(transaction);
    if (!calls) return [`a delegated call to ${transaction.to}`];
    // Whoever sends the transaction would be paid out of the Safe.
    const hasRefund = BigInt((transaction.gasPrice as string | undefined) ?? 0) !== 0n;
    const nonce = String(transaction.nonce);
    const differences = [
      hasRefund && 'a refund of gas',
      !mayWait && (await isNonceAhead(() => readSafeNonce(safe), nonce)) && `nonce ${nonce}`,
    ].filter((difference) => typeof difference === 'string');
    return differences.length > 0 ? differences : compare(calls);
  });

async function readHash(message: SignableMessage | Uint8Array): Promise<string | undefined> {
  if (typeof message === 'string') return undefined;
  const { toHex } = await import('viem/utils');
  const raw = 'raw' in message ? message.raw : message;
  return (typeof raw === 'string' ? raw : toHex(raw)).toLowerCase();
}

async function listPossible(
  told: unknown,
  known: NonNullable<ReviewedCalls['known']>,
): Promise<SafeTransaction[]> {
  const { nonce, ...fields } = isRecord(told) ? told : {};
  const whole = isEvmAddress(fields.to) ? [{ ...fields, ...textsOf(fields) }] : [];
  const packed = await Promise.all(known.filter((calls) => calls.length > 0).map(packCalls));
  return [...whole, ...packed.flat()].map((transaction) => ({ ...transaction, nonce: String(nonce) }));
}

const textsOf = ({ to, value, data }: UnknownRecord): VenueWalletCall => ({
  to: String(to),
  value: String(value || 0),
  data: readText(data) ?? '0x',
});

/** The one before may still wait for its block, half a minute on a busy day, and some nodes learn of it later than others. */
const PAUSES_MS = [2000, 4000, 4000, 4000, 4000, 4000, 4000, 4000];

/**
 * Whether a wallet can't make a transaction yet. Only its nonce makes it run out: one with a later nonce could still
 * be sent when its owner has long tried again. `readNext` asks the app's own node for the next one.
 */
export async function isNonceAhead(
  readNext: () => Promise<string | undefined>,
  nonce: string,
): Promise<boolean> {
  const isDue = async () => BigInt(nonce) <= BigInt((await answerOf(readNext())) ?? 0);
  for (const pauseMs of PAUSES_MS) {
    if (await isDue()) return false;
    await delay(pauseMs);
  }
  return !(await isDue());
}

/** The `nonce()` of a Safe's next transaction; undefined for a wallet that is no Safe. */
export async function readSafeNonce(wallet: string): Promise<string | undefined> {
  const [{ polygonService }, { EvmNodeError }] = await Promise.all([
    import('../evm/PolygonService'),
    import('../evm/EvmProvider'),
  ]);
  try {
    const answer = await polygonService.getOwnNode().call({ to: wallet, data: '0xaffed0e0' });
    return answer === '0x' ? undefined : String(BigInt(answer));
  } catch (error) {
    // A contract that doesn't know the question; any other failure says nothing of it.
    if (error instanceof EvmNodeError && /revert|opcode/i.test(error.message)) return undefined;
    throw error;
  }
}

async function hashOf(safe: Hex, transaction: SafeTransaction): Promise<string> {
  const { hashTypedData } = await import('viem/utils');
  const message = Object.fromEntries(
    SAFE_TX.map(({ name, type }) => {
      const value = transaction[name];
      return [name, type === 'address' ? (readText(value) ?? ZERO).toLowerCase() : (value ?? 0)];
    }),
  );
  return hashTypedData({
    domain: { chainId: POLYMARKET_CHAIN_ID, verifyingContract: safe.toLowerCase() as Hex },
    types: { SafeTx: SAFE_TX },
    primaryType: 'SafeTx',
    message: message as never,
  });
}

/** The ways in which a Safe can make these calls. */
async function packCalls(calls: readonly VenueWalletCall[]): Promise<SafeTransaction[]> {
  const [first] = calls;
  const { concatHex, encodeFunctionData, encodePacked, size } = await import('viem/utils');
  const packed = calls.map(({ to, value, data }) =>
    encodePacked(
      ['uint8', 'address', 'uint256', 'uint256', 'bytes'],
      [CALL, to.toLowerCase() as Hex, BigInt(value), BigInt(size(data as Hex)), data as Hex],
    ),
  );
  const data = encodeFunctionData({ abi: MULTI_SEND_ABI, args: [concatHex(packed)] });
  const byContract = MULTI_SENDS.map((to) => ({ to, value: '0', data, operation: DELEGATE_CALL }));
  return first && calls.length === 1 ? [{ ...first, operation: CALL }, ...byContract] : byContract;
}

/** Undefined when the Safe would hand its rights to somebody. */
async function readCalls({
  to,
  value,
  data,
  operation,
}: SafeTransaction): Promise<VenueWalletCall[] | undefined> {
  if (Number(operation ?? CALL) === CALL) return [{ to, value, data: data.toLowerCase() }];
  if (!MULTI_SENDS.some((contract) => contract.toLowerCase() === to.toLowerCase())) return undefined;
  const { decodeFunctionData } = await import('viem/utils');
  const [packed] = decodeFunctionData({ abi: MULTI_SEND_ABI, data: data as Hex }).args;
  const calls: VenueWalletCall[] = [];
  let at = 2;
  const take = (bytes: number) => {
    const text = packed.slice(at, at + 2 * bytes);
    if (text.length < 2 * bytes) throw new Error('cut off');
    at += 2 * bytes;
    return `0x${text}`;
  };
  while (at < packed.length) {
    if (Number(take(1)) !== CALL) return undefined;
    const [target, amount] = [take(20), String(BigInt(take(32)))];
    calls.push({ to: target, value: amount, data: take(Number(take(32))) });
  }
  return calls;
}
