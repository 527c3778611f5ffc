import { ed25519 } from '@noble/curves/ed25519.js';
import { concatBytes } from '@noble/hashes/utils.js';
import { base58 } from '@scure/base';
import { hexToBytes } from 'viem';
import { digest, Refusal } from '../../../api.ts';
import type { Sandbox } from '../../../sandbox.ts';
import type { ListedToken } from '../../tokens/catalogue.ts';
import { balanceOf, mint } from '../ledger.ts';
import type { ChainToken } from '../tokens.ts';
import { latestBlockhash, NodeRefusal, submit } from './chain.ts';
import { SWAP_PROGRAM, SYSTEM_PROGRAM } from './programs.ts';
import { type InstructionToWrite, memo, numberBytes, writeTransaction } from './solanaMessage.ts';
import { ASSOCIATED_TOKEN_PROGRAM, associatedAddress, mintAt } from './tokenAccounts.ts';
import { MalformedTransaction, readTransaction } from './wire.ts';

/** An account of a backend service on Solana, with a real key. */
interface ServiceAccount {
  address: string;
  secret: Uint8Array;
}

export function serviceAccount(name: string): ServiceAccount {
  const secret = hexToBytes(`0x${digest('solana service', name)}`);
  return { address: base58.encode(ed25519.getPublicKey(secret)), secret };
}

/** Pays the fee of everything that the platform prepares, and trades with people. */
export const platformAccount = serviceAccount('chain platform');

export interface SolanaMove {
  token: Pick<ListedToken, 'is_native' | 'address'>;
  amount: bigint;
  from: string;
  to: string;
  /** It is swapped on its way, or would be, had the price not moved. */
  swap?: 'done' | 'too-late';
  /** It takes all that there is, so the account that held it is closed for its rent. */
  isLast?: boolean;
}

/**
 * A transaction that makes all the moves or none. It waits for the signatures of those who give something. The memo
 * makes it another one than the same moves a moment before.
 */
export function prepareMoves(sandbox: Sandbox, moves: readonly SolanaMove[], note: string): string {
  for (const { token, amount, from } of moves) {
    // The platform never runs out of what it gives.
    if (from !== platformAccount.address) continue;
    mint(sandbox, 'solana', from, token.is_native ? 'native' : token.address, amount);
  }
  // Who tries it out before it is signed finds that the fee can be paid.
  fillUp(sandbox, platformAccount);
  const { blockhash } = latestBlockhash(sandbox);
  const instructions = [
    ...moves.flatMap((move) => instructionsFor(move)),
    memo(note, moves[0]?.from ?? platformAccount.address),
  ];
  const transaction = writeTransaction(platformAccount.address, blockhash, instructions);
  return Buffer.from(transaction).toString('base64');
}

/** Services can always pay fees. */
function fillUp(sandbox: Sandbox, { address }: ServiceAccount): void {
  const coins = 10n ** 12n;
  if (balanceOf(sandbox, 'solana', address) < coins) mint(sandbox, 'solana', address, 'native', coins);
}

function instructionsFor(
  { token, amount, from, to, swap, isLast }: SolanaMove,
  payerAddress = platformAccount.address,
): InstructionToWrite[] {
  const giver = { address: from, isSigner: true, isWritable: token.is_native };
  if (token.is_native) {
    const data = concatBytes(numberBytes(2, 4), numberBytes(amount, 8));
    const payment = { program: SYSTEM_PROGRAM, accounts: [giver, { address: to, isWritable: true }], data };
    return [swap ? swapped(payment, swap) : payment];
  }
  const known = mintAt(token.address);
  if (!known) throw new Refusal(422, 'ASSET_NOT_SUPPORTED', 'This asset is not supported.');
  const source = { address: associatedAddress(from, known), isWritable: true };
  const target = { address: associatedAddress(to, known), isWritable: true };
  const [mintAccount, program] = [{ address: known.address }, { address: known.program }];
  const payer = { address: payerAddress, isSigner: true, isWritable: true };
  const payment = {
    program: known.program,
    accounts: [source, mintAccount, target, giver],
    data: Uint8Array.of(12, ...numberBytes(amount, 8), known.decimals),
  };
  const owner = { ...giver, isWritable: true };
  const closing = { program: known.program, accounts: [source, owner, owner], data: Uint8Array.of(9) };
  return [
    // Opens the recipient's account for the token, unless there is one.
    {
      program: ASSOCIATED_TOKEN_PROGRAM,
      accounts: [payer, target, { address: to }, mintAccount, { address: SYSTEM_PROGRAM }, program],
      data: Uint8Array.of(1),
    },
    swap ? swapped(payment, swap) : payment,
    ...(isLast ? [closing] : []),
  ];
}

const swapped = (
  { program, accounts, data }: InstructionToWrite,
  swap: 'done' | 'too-late',
): InstructionToWrite => ({
  program: SWAP_PROGRAM,
  accounts: [{ address: program }, ...accounts],
  data: Uint8Array.of(swap === 'done' ? 0 : 1, ...data),
});

/** The instructions of a transfer that the wallet itself builds into a transaction and pays for. */
export function transferInstructions(token: ChainToken, amount: bigint, from: string, to: string) {
  const move = { token: { is_native: token.asset === 'native', address: token.asset }, amount, from, to };
  return instructionsFor(move, from).map(({ program, accounts, data }) => ({
    programId: program,
    keys: accounts.map(({ address, isSigner = false, isWritable = false }) => ({
      pubkey: address,
      isSigner,
      isWritable,
    })),
    data: Buffer.from(data).toString('hex'),
  }));
}

/** Adds the service's own signatures and sends the transaction; gives its id. */
export function completeAndSend(
  sandbox: Sandbox,
  signedBase64: string,
  accounts: readonly ServiceAccount[],
  preparedBase64?: string,
): string {
  const bytes = new Uint8Array(Buffer.from(signedBase64, 'base64'));
  try {
    const { message, signers, signatures } = readTransaction(bytes);
    if (preparedBase64 !== undefined) needSameMessage(message, preparedBase64);
    const start = bytes.length - message.length - signatures.length * 64;
    for (const account of accounts) {
      const { address, secret } = account;
      fillUp(sandbox, account);
      const place = [...signers].indexOf(address);
      if (place >= 0) bytes.set(ed25519.sign(message, secret), start + place * 64);
    }
    return submit(sandbox, bytes, false);
  } catch (error) {
    if (error instanceof NodeRefusal || error instanceof MalformedTransaction) {
      throw new Refusal(400, 'TRANSACTION_INVALID', error.message);
    }
    throw error;
  }
}

function needSameMessage(message: Uint8Array, preparedBase64: string): void {
  const prepared = readTransaction(new Uint8Array(Buffer.from(preparedBase64, 'base64'))).message;
  if (Buffer.compare(message, prepared) === 0) return;
  throw new Refusal(400, 'TRANSACTION_MISMATCH', 'The signed transaction is not the prepared one.');
}
