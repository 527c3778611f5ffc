/*
 * Derives the address at which an owner's account for a token lies, and keeps in the sandbox's
 * storage which of these accounts are open. Each entry is stored under the account's address and
 * holds owner and mint, so a lookup splits it and finds the mint among the known ones. Amounts
 * stay in the ledger under the owner. Listing an owner's accounts first opens those that the
 * ledger's balances call for, so reading can write.
 */
import { ed25519 } from '@noble/curves/ed25519.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { concatBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { base58 } from '@scure/base';
import type { Sandbox } from '../../../sandbox.ts';
import { balanceOf, mint as create, storageOf } from '../ledger.ts';
import { CHAIN_TOKENS } from '../tokens.ts';

export const TOKEN_PROGRAM = 'TokenkegQfeZyiNwAJbNbGKPFXCWuBvf9Ss623VQ5DA';
export const TOKEN_2022_PROGRAM = 'TokenzQdBNbLqP5VEhdkAS6EPFLC1PHnBqCXEpPxuEb';
export const ASSOCIATED_TOKEN_PROGRAM = 'ATokenGPvbdGVxr1b2hvZbsiqW5xWH25efTNsLJA8knL';

/** Coins that an account with 165 bytes of data has to hold. */
export const TOKEN_ACCOUNT_RENT = 2_039_280n;

export interface Mint {
  address: string;
  decimals: number;
  program: string;
}

/** A token account: it lies at an address of its own and holds one token for its owner. */
export interface TokenAccount {
  address: string;
  owner: string;
  mint: Mint;
}

/** A dollar made with the newer token program. */
export const PYUSD = '2b1kV6DkPAnxd5ixfnxCpjxmKwqjjaYmCZfHsFu24GXo';

/**
 * The program is one of the seeds of the account address, so a mint entered with the other program
 * would get different addresses.
 */
const MINTS: readonly Mint[] = [
  ...CHAIN_TOKENS.filter(({ chain, asset }) => chain === 'solana' && asset !== 'native').map(
    ({ asset, decimals }) => ({ address: asset, decimals, program: TOKEN_PROGRAM }),
  ),
  { address: PYUSD, decimals: 6, program: TOKEN_2022_PROGRAM },
];

export const mintAt = (address: string): Mint | undefined => MINTS.find((mint) => mint.address === address);

/**
 * Shared by all sandboxes, since an address follows from owner and mint alone.
 */
const associated = new Map<string, string>();

/** The one address at which an owner's account for a token lies. It has no key: only programs can use it. */
export function associatedAddress(owner: string, mint: Mint): string {
  const name = `${owner}/${mint.address}`;
  const known = associated.get(name) ?? deriveAssociatedAddress(owner, mint);
  associated.set(name, known);
  return known;
}

function deriveAssociatedAddress(owner: string, mint: Mint): string {
  // The order of the seeds is part of the hash: another order gives another address.
  const seeds = [owner, mint.program, mint.address].map((text) => base58.decode(text));
  const program = base58.decode(ASSOCIATED_TOKEN_PROGRAM);
  // Counts down and takes the first hash that is no curve point: if 255 gives a point and 254 does
  // not, the address is that of 254.
  for (let bump = 255; bump >= 0; bump -= 1) {
    const hash = sha256(
      concatBytes(...seeds, Uint8Array.of(bump), program, utf8ToBytes('ProgramDerivedAddress')),
    );
    if (!isOnCurve(hash)) return base58.encode(hash);
  }
  throw new Error('No address found');
}

function isOnCurve(bytes: Uint8Array): boolean {
  try {
    // Throws when the bytes are no point, and that is the answer sought here.
    ed25519.Point.fromBytes(bytes);
    return true;
  } catch {
    return false;
  }
}

const slot = (address: string) => `solana/token account/${address}`;

export function openTokenAccount(sandbox: Sandbox, { address, owner, mint }: TokenAccount): void {
  // Base58 has no slash, so the entry splits cleanly into two parts again.
  storageOf(sandbox).set(slot(address), `${owner}/${mint.address}`);
}

export function closeTokenAccount(sandbox: Sandbox, { address }: TokenAccount): void {
  storageOf(sandbox).delete(slot(address));
}

export function tokenAccountAt(sandbox: Sandbox, address: string): TokenAccount | undefined {
  // Without an entry both parts are undefined, and so is the result.
  const [owner, mintAddress] = storageOf(sandbox).get(slot(address))?.split('/') ?? [];
  const mint = mintAddress && mintAt(mintAddress);
  return owner && mint ? { address, owner, mint } : undefined;
}

export function tokenAccountsOf(sandbox: Sandbox, owner: string): TokenAccount[] {
  // Has to come before the keys are read, or tokens got outside a transaction would be missing
  // from the list.
  openHoldings(sandbox, [owner]);
  const prefix = slot('');
  return [...storageOf(sandbox).keys()]
    .filter((key) => key.startsWith(prefix))
    .map((key) => tokenAccountAt(sandbox, key.slice(prefix.length)))
    .filter((account) => account !== undefined)
    .filter((account) => account.owner === owner);
}

/** Tokens that people got outside a transaction lie in accounts, too: whoever looks finds them. */
export function openHoldings(sandbox: Sandbox, owners: Iterable<string>): void {
  for (const owner of owners) {
    for (const mint of MINTS) {
      if (balanceOf(sandbox, 'solana', owner, mint.address) === 0n) continue;
      const address = associatedAddress(owner, mint);
      // Without this check, every look would create the rent anew.
      if (tokenAccountAt(sandbox, address)) continue;
      openTokenAccount(sandbox, { address, owner, mint });
      // The rent is native coin held at the token account's address, not at the owner's.
      create(sandbox, 'solana', address, 'native', TOKEN_ACCOUNT_RENT);
    }
  }
}
