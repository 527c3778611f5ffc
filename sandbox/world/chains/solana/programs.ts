import type { Sandbox } from '../../../sandbox.ts';
import { balanceOf, transfer } from '../ledger.ts';
import {
  ASSOCIATED_TOKEN_PROGRAM,
  associatedAddress,
  closeTokenAccount,
  mintAt,
  openTokenAccount,
  TOKEN_2022_PROGRAM,
  TOKEN_ACCOUNT_RENT,
  TOKEN_PROGRAM,
  type TokenAccount,
  tokenAccountAt,
} from './tokenAccounts.ts';
import type { Instruction, SolanaMessage } from './wire.ts';

export const SYSTEM_PROGRAM = '11111111111111111111111111111111';
export const COMPUTE_BUDGET_PROGRAM = 'ComputeBudget111111111111111111111111111111';
/** The newest of three. */
export const MEMO_PROGRAM = 'Memo4c2pN8afCj432Lb7RMVKi9PbQnnW7ewFFaV3oAH';
/** Swaps at the best price that it finds, and not at all where that is worse than was asked for. */
export const SWAP_PROGRAM = 'JUP6LkbZbjS1jKKwapdHNy74zcZ3tLUZoi5QNyVTaV4';
export const SLIPPAGE_EXCEEDED = 6001;

/** Why an instruction failed, in the chain's own words. */
export class InstructionFailure extends Error {
  readonly detail: string | { Custom: number };

  constructor(detail: string | { Custom: number }) {
    super(typeof detail === 'string' ? detail : `custom program error: 0x${detail.Custom.toString(16)}`);
    this.detail = detail;
  }
}

interface Call extends Instruction {
  sandbox: Sandbox;
  message: SolanaMessage;
}

/** Does what an instruction says, and gives the compute units that it took. */
type Program = (call: Call) => number;

const programs: Record<string, Program> = {
  [SYSTEM_PROGRAM](call) {
    const { sandbox, data } = call;
    if (readNumber(data, 0, 4) !== 2n) throw new InstructionFailure('InvalidInstructionData');
    const [from, to] = [writable(call, 0), writable(call, 1)];
    needSignature(call, from);
    const amount = readNumber(data, 4, 8);
    if (!transfer(sandbox, { chain: 'solana', asset: 'native', from, to, amount })) {
      throw new InstructionFailure({ Custom: 1 });
    }
    return 150;
  },
  [COMPUTE_BUDGET_PROGRAM]: () => 150,
  [MEMO_PROGRAM]: () => 5000,
  /** Has another program take the payment, which its data and accounts name, unless the price has moved. */
  [SWAP_PROGRAM](call) {
    const [program = '', ...accounts] = call.accounts;
    if (call.data[0] !== 0) throw new InstructionFailure({ Custom: SLIPPAGE_EXCEEDED });
    return 30_000 + runInstruction({ ...call, program, accounts, data: call.data.slice(1) });
  },
  [TOKEN_PROGRAM]: (call) => runToken(call),
  [TOKEN_2022_PROGRAM]: (call) => runToken(call),
  [ASSOCIATED_TOKEN_PROGRAM](call) {
    const { sandbox, data, accounts } = call;
    const [payer, address, owner = '', mintAddress = '', , program] = accounts;
    const mint = mintAt(mintAddress);
    if (!payer || !address || !mint) throw new InstructionFailure('NotEnoughAccountKeys');
    if (mint.program !== program) throw new InstructionFailure('IncorrectProgramId');
    if (address !== associatedAddress(owner, mint)) throw new InstructionFailure('InvalidSeeds');
    const isIdempotent = data[0] === 1;
    if (tokenAccountAt(sandbox, address)) {
      if (!isIdempotent) throw new InstructionFailure('IllegalOwner');
      return 6000;
    }
    needSignature(call, payer);
    const rent = { from: payer, to: writable(call, 1), amount: TOKEN_ACCOUNT_RENT };
    if (!transfer(sandbox, { chain: 'solana', asset: 'native', ...rent })) {
      throw new InstructionFailure({ Custom: 1 });
    }
    openTokenAccount(sandbox, { address, owner, mint });
    return 24_000;
  },
};

export const programExists = (address: string): boolean => Object.hasOwn(programs, address);

export function runInstruction(call: Call): number {
  const run = programs[call.program];
  if (!run) throw new InstructionFailure('UnsupportedProgramId');
  return run(call);
}

const TRANSFER = 3;
const CLOSE = 9;
const TRANSFER_CHECKED = 12;

function runToken(call: Call): number {
  const { sandbox, data, accounts } = call;
  const [kind] = data;
  const source = tokenAccount(call, 0);
  if (kind === CLOSE) {
    const owner = accounts[2] ?? '';
    if (owner !== source.owner) throw new InstructionFailure({ Custom: 4 });
    needSignature(call, owner);
    if (heldBy(sandbox, source) > 0n) throw new InstructionFailure({ Custom: 11 });
    const amount = balanceOf(sandbox, 'solana', source.address);
    const to = writable(call, 1);
    transfer(sandbox, { chain: 'solana', asset: 'native', from: source.address, to, amount });
    closeTokenAccount(sandbox, source);
    return 3000;
  }
  if (kind !== TRANSFER && kind !== TRANSFER_CHECKED) throw new InstructionFailure('InvalidInstructionData');
  const isChecked = kind === TRANSFER_CHECKED;
  const target = tokenAccount(call, isChecked ? 2 : 1);
  const owner = accounts[isChecked ? 3 : 2] ?? '';
  const mint = source.mint;
  const isRightMint = target.mint.address === mint.address && (!isChecked || accounts[1] === mint.address);
  if (!isRightMint) throw new InstructionFailure({ Custom: 3 });
  if (isChecked && data[9] !== mint.decimals) throw new InstructionFailure({ Custom: 18 });
  if (owner !== source.owner) throw new InstructionFailure({ Custom: 4 });
  needSignature(call, owner);
  const amount = readNumber(data, 1, 8);
  const move = {
    chain: 'solana',
    asset: mint.address,
    from: source.owner,
    to: target.owner,
    amount,
  } as const;
  if (!transfer(sandbox, move)) throw new InstructionFailure({ Custom: 1 });
  return mint.program === TOKEN_2022_PROGRAM ? 8000 : 6200;
}

/** The ledger knows a token by the wallet that owns it: there is one account for each owner and token. */
export const heldBy = (sandbox: Sandbox, { owner, mint }: TokenAccount): bigint =>
  balanceOf(sandbox, 'solana', owner, mint.address);

function tokenAccount(call: Call, index: number): TokenAccount {
  const account = tokenAccountAt(call.sandbox, writable(call, index));
  if (!account) throw new InstructionFailure('InvalidAccountData');
  if (account.mint.program !== call.program) throw new InstructionFailure('IncorrectProgramId');
  return account;
}

function writable({ accounts, message }: Call, index: number): string {
  const account = accounts[index];
  if (account === undefined) throw new InstructionFailure('NotEnoughAccountKeys');
  if (!message.writable.has(account)) throw new InstructionFailure('ReadonlyDataModified');
  return account;
}

function needSignature({ message }: Call, account: string): void {
  if (!message.signers.has(account)) throw new InstructionFailure('MissingRequiredSignature');
}

/** A little-endian whole number. */
export function readNumber(data: Uint8Array, at: number, length: number): bigint {
  if (data.length < at + length) throw new InstructionFailure('InvalidInstructionData');
  return data.slice(at, at + length).reduceRight((value, byte) => value * 256n + BigInt(byte), 0n);
}
