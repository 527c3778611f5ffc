import { defineState, type Sandbox } from '../../sandbox.ts';
import type { ApprovalKey } from './approvals.ts';
import { makeKeys, type WalletKey } from './keys.ts';

export interface Wallet extends WalletKey {
  personId: string;
  /** The device's key that has to vouch for signatures, once one is registered. */
  approval?: ApprovalKey;
  backup?: { encrypted_key: string; nonce: string };
}

/** Everybody's wallets by id, in the order they were made. */
export const wallets = defineState(() => new Map<string, Wallet>());

export function walletsOf(sandbox: Sandbox, personId: string): Wallet[] {
  return [...wallets(sandbox).values()].filter((wallet) => wallet.personId === personId);
}

/** Gives the person their wallets, unless they have them. */
export function ensureWallets(
  sandbox: Sandbox,
  personId: string,
): { wallets: Wallet[]; alreadyExists: boolean } {
  const present = walletsOf(sandbox, personId);
  if (present.length > 0) return { wallets: present, alreadyExists: true };
  for (const key of makeKeys(sandbox, personId)) wallets(sandbox).set(key.id, { ...key, personId });
  return { wallets: walletsOf(sandbox, personId), alreadyExists: false };
}

/** The addresses at which the chains know a person; nothing before the first sign-in has made the wallets. */
export function addressesOf(sandbox: Sandbox, personId: string): { evm: string; solana: string } | undefined {
  const of = (chain: WalletKey['chain']) =>
    walletsOf(sandbox, personId).find((wallet) => wallet.chain === chain)?.address;
  const evm = of('ethereum');
  const solana = of('solana');
  return evm && solana ? { evm, solana } : undefined;
}

/** Whose wallet has this address, if anybody's. */
export function personIdByAddress(sandbox: Sandbox, address: string): string | undefined {
  const wanted = address.toLowerCase();
  for (const wallet of wallets(sandbox).values()) {
    if (wallet.address.toLowerCase() === wanted) return wallet.personId;
  }
  return undefined;
}
