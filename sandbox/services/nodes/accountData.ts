/*
 * Answers what lies at a Solana address in the shape of a node's account record. An address is
 * tried as a mint, then as a program, then as a token account, and last as a plain wallet with a
 * balance. Mints and token accounts get their bytes built field by field, so that clients can
 * decode them as they would real ones.
 */
import { concatBytes } from '@noble/hashes/utils.js';
import { base58, base64 } from '@scure/base';
import type { UnknownRecord } from '../../../src/core/records.ts';
import type { Sandbox } from '../../sandbox.ts';
import { balanceOf } from '../../world/chains/ledger.ts';
import { heldBy, programExists, SYSTEM_PROGRAM } from '../../world/chains/solana/programs.ts';
import {
  type Mint,
  mintAt,
  openHoldings,
  TOKEN_2022_PROGRAM,
  type TokenAccount,
  tokenAccountAt,
} from '../../world/chains/solana/tokenAccounts.ts';

/** An account as the node shows it, or null when nothing lies at the address. */
export function describeAccount(
  sandbox: Sandbox,
  address: string,
  encoding: unknown = 'base58',
): UnknownRecord | null {
  const mint = mintAt(address);
  if (mint) return accountRecord(1_461_600n, mint.program, mintBytes(mint), encoding);
  if (programExists(address)) {
    const loader = 'NativeLoader1111111111111111111111111111111';
    return { ...accountRecord(1n, loader, new Uint8Array(0), encoding), executable: true };
  }
  const account = tokenAccountAt(sandbox, address);
  if (account) return describeTokenAccount(sandbox, account, encoding);
  openHoldings(sandbox, [address]);
  const lamports = balanceOf(sandbox, 'solana', address);
  // A wallet exists only through its lamports: with a balance of zero the answer is null, not an
  // empty record.
  return lamports > 0n ? accountRecord(lamports, SYSTEM_PROGRAM, new Uint8Array(0), encoding) : null;
}

export function describeTokenAccount(
  sandbox: Sandbox,
  account: TokenAccount,
  encoding: unknown,
): UnknownRecord {
  const lamports = balanceOf(sandbox, 'solana', account.address);
  const { mint, owner } = account;
  const record = accountRecord(lamports, mint.program, tokenBytes(sandbox, account), encoding);
  // Only token accounts have a parsed form. Here the bytes give way to named fields, and the space
  // is stated as the length those bytes would have.
  if (encoding !== 'jsonParsed') return record;
  const info = {
    isNative: false,
    mint: mint.address,
    owner,
    state: 'initialized',
    tokenAmount: describeAmount(heldBy(sandbox, account), mint),
  };
  const program = mint.program === TOKEN_2022_PROGRAM ? 'spl-token-2022' : 'spl-token';
  return { ...record, data: { program, parsed: { type: 'account', info }, space: 165 } };
}

export function describeAmount(amount: bigint, { decimals }: Mint): UnknownRecord {
  // With 6 decimals, 1500000 becomes 1.5. Number can round very large amounts, so the exact figure
  // is the string in "amount".
  const uiAmount = Number(amount) / 10 ** decimals;
  return { amount: String(amount), decimals, uiAmount, uiAmountString: String(uiAmount) };
}

function accountRecord(lamports: bigint, owner: string, data: Uint8Array, encoding: unknown) {
  // Whatever isn't base58 is answered in base64, "jsonParsed" included, and the label beside the
  // text says which it is.
  const text = encoding === 'base58' ? base58.encode(data) : base64.encode(data);
  return {
    lamports: Number(lamports),
    owner,
    data: [text, encoding === 'base58' ? 'base58' : 'base64'],
    executable: false,
    rentEpoch: 0,
    space: data.length,
  };
}

const zeros = (length: number) => new Uint8Array(length);

/**
 * Lowest byte first: 258 in two bytes gives 2, 1. Bits beyond the length are dropped.
 */
function littleEndian(value: bigint, length: number): Uint8Array {
  return Uint8Array.from({ length }, (_, index) => Number((value >> BigInt(8 * index)) & 255n));
}

/**
 * The lengths add up to 82 bytes: 36, 8 for the supply, 1 for the decimals, 1 and 36. The supply
 * is the same for every mint.
 */
function mintBytes({ decimals }: Mint): Uint8Array {
  const supply = littleEndian(10n ** 16n, 8);
  return concatBytes(zeros(36), supply, Uint8Array.of(decimals, 1), zeros(36));
}

/**
 * Mint and owner take 32 bytes each, so the amount starts at byte 64. With 8, 36, 1 and 56 more,
 * the whole comes to 165.
 */
function tokenBytes(sandbox: Sandbox, account: TokenAccount): Uint8Array {
  const names = [account.mint.address, account.owner].map((text) => base58.decode(text));
  const amount = littleEndian(heldBy(sandbox, account), 8);
  return concatBytes(...names, amount, zeros(36), Uint8Array.of(1), zeros(56));
}
