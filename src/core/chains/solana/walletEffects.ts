import { ComputeBudgetProgram, SystemProgram } from '@solana/web3.js';
import type { SolanaInstruction } from './readMessage';
import { ASSOCIATED_TOKEN_PROGRAM, TOKEN_2022_PROGRAM, TOKEN_PROGRAM } from './transfers';

/** What an instruction does with the money of a wallet that signs it. */
export type WalletEffect =
  | { does: 'send coins'; to: string | undefined; amount: bigint }
  | {
      does: 'send tokens';
      /** Both are token accounts, not wallets. */
      from: string | undefined;
      to: string | undefined;
      /** Not every transfer names it. */
      mint: string | undefined;
      program: string;
      amount: bigint;
      /** Of the token, where they are named. */
      decimals?: number;
    }
  /** Opens a token account for somebody, and pays its rent. */
  | { does: 'open account'; owner: string | undefined; mint: string | undefined }
  /** Closes a token account of the wallet, whose coins go there. */
  | { does: 'close account'; to: string | undefined }
  /** Something else of what the chain's own programs can do, such as letting somebody else take what the wallet has. */
  | { does: 'call'; program: string; what: string }
  /** What only the program itself knows, in the wallet's name. */
  | { does: 'run'; program: string | undefined };

const SYSTEM = SystemProgram.programId.toBase58();
const COMPUTE_BUDGET = ComputeBudgetProgram.programId.toBase58();
const TOKEN_ACCOUNTS = ASSOCIATED_TOKEN_PROGRAM.toBase58();
const TOKENS: readonly (string | undefined)[] = [TOKEN_PROGRAM.toBase58(), TOKEN_2022_PROGRAM.toBase58()];
const MEMOS: readonly (string | undefined)[] = [
  'MemoSq4gqABAXKb96qnH8TysNcWxMyWCqXgDLGmfcHr',
  'Memo1UhkJRfHyvLMcVucJwxXeuD728EqVDDwQDxFMNo',
  'Memo4c2pN8afCj432Lb7RMVKi9PbQnnW7ewFFaV3oAH',
];

/** Without the wallet among its accounts, an instruction can't touch what the wallet has: it then does nothing here. */
export function listWalletEffects(
  instructions: readonly SolanaInstruction[],
  wallet: string,
): WalletEffect[] {
  return instructions.flatMap((instruction) => {
    const { program, accounts } = instruction;
    if (!accounts.includes(wallet) || MEMOS.includes(program)) return [];
    if (program === SYSTEM) return readSystemCall(instruction, wallet);
    if (program === TOKEN_ACCOUNTS) return readOpening(instruction, wallet);
    if (program && TOKENS.includes(program)) return readTokenCall(instruction, program, wallet);
    return [{ does: 'run', program }];
  });
}

/** A payment may need an account of its own for a moment. How much money goes there, and stays, a trial tells. */
const CREATE_ACCOUNT = 0;
const SEND_COINS = 2;
const CREATE_ACCOUNT_WITH_SEED = 3;
const ADVANCE_NONCE = 4;

const systemCallOf = ({ program, data }: SolanaInstruction): number | undefined =>
  program === SYSTEM ? Number(readLittleEndian(data, 0, 4)) : undefined;

function readSystemCall(instruction: SolanaInstruction, wallet: string): WalletEffect[] {
  const { accounts, data } = instruction;
  const [from, to] = accounts;
  const kind = systemCallOf(instruction);
  if (kind === CREATE_ACCOUNT || kind === CREATE_ACCOUNT_WITH_SEED) return [{ does: 'run', program: SYSTEM }];
  if (kind !== SEND_COINS) return [{ does: 'call', program: SYSTEM, what: String(kind) }];
  // Whoever sends coins to the wallet is welcome.
  return from === wallet ? [{ does: 'send coins', to, amount: readLittleEndian(data, 4, 8) }] : [];
}

function readOpening({ accounts, data }: SolanaInstruction, wallet: string): WalletEffect[] {
  const [payer, , owner, mint] = accounts;
  if ((data[0] ?? 0) > 1) return [{ does: 'call', program: TOKEN_ACCOUNTS, what: String(data[0]) }];
  return payer === wallet ? [{ does: 'open account', owner, mint }] : [];
}

const INITIALIZE = 1;
const TRANSFER = 3;
const REVOKE = 5;
const CLOSE = 9;
const TRANSFER_CHECKED = 12;
const SYNC = 17;
/** Of tokens that keep a fee. The amount counts before it. */
const TRANSFER_WITH_FEE = 26;
/** Where in its accounts a call names whose tokens it takes, or who else has to agree. */
const OWNER_AT: Readonly<Record<number, number | undefined>> = {
  [TRANSFER]: 2,
  [CLOSE]: 2,
  [TRANSFER_CHECKED]: 3,
  [TRANSFER_WITH_FEE]: 3,
};

function readTokenCall(
  { accounts, data }: SolanaInstruction,
  program: string,
  wallet: string,
): WalletEffect[] {
  const [kind = -1] = data;
  const ownerAt = OWNER_AT[kind];
  const isTheirs = ownerAt !== undefined && !accounts.slice(ownerAt).includes(wallet);
  if (kind === REVOKE || kind === SYNC || isTheirs) return [];
  const [from, second, third] = accounts;
  if (ownerAt !== undefined && accounts[ownerAt] === wallet) {
    if (kind === CLOSE) return [{ does: 'close account', to: second }];
    if (kind === TRANSFER) {
      return [
        {
          does: 'send tokens',
          from,
          to: second,
          mint: undefined,
          program,
          amount: readLittleEndian(data, 1, 8),
        },
      ];
    }
    if (kind === TRANSFER_CHECKED || data[1] === 1) {
      const at = kind === TRANSFER_CHECKED ? 1 : 2;
      const [amount, decimals] = [readLittleEndian(data, at, 8), data[at + 8]];
      return [{ does: 'send tokens', from, to: third, mint: second, program, amount, decimals }];
    }
  }
  if (kind === INITIALIZE) return [{ does: 'run', program }];
  return [{ does: 'call', program, what: String(kind) }];
}

/**
 * Whether a transaction never runs out. Others do after a minute or two: whoever kept one could send it long after its
 * signer was told to try again.
 */
export const isEverlasting = (instructions: readonly SolanaInstruction[]): boolean =>
  instructions.some((instruction) => systemCallOf(instruction) === ADVANCE_NONCE);

/** More than the network has ever needed to be fast, in lamports. */
const MOST_PRIORITY_FEE = 20_000_000n;
/** What the network allows a transaction that names no limit. */
const MOST_UNITS = 1_400_000n;

/** Whether the transaction would pay the network far more than it should. */
export function isFeeTooHigh(instructions: readonly SolanaInstruction[]): boolean {
  let units = MOST_UNITS;
  let price = 0n;
  for (const { program, data } of instructions) {
    if (program !== COMPUTE_BUDGET) continue;
    if (data[0] === 2) units = readLittleEndian(data, 1, 4);
    if (data[0] === 3) price = readLittleEndian(data, 1, 8);
  }
  return (units * price) / 1_000_000n > MOST_PRIORITY_FEE;
}

/** A little-endian whole number. */
export function readLittleEndian(data: Uint8Array, at: number, length: number): bigint {
  if (data.length < at + length) throw new Error('An instruction is cut off');
  return data.slice(at, at + length).reduceRight((value, byte) => value * 256n + BigInt(byte), 0n);
}
