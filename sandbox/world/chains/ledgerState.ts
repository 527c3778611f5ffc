import { defineState } from '../../sandbox.ts';
import type { AssetName, ChainName } from './tokens.ts';

/**
 * What all chains remember: who has how much of what, and whatever else programs and contracts keep. It is plain
 * data in two maps, so that a transaction that fails half-way leaves nothing behind. Only the ledger
 * and the faucet touch it; everybody else goes through `ledger.ts`.
 */
export const ledgerState = defineState(() => ({
  balances: new Map<string, bigint>(),
  storage: new Map<string, string>(),
}));

/** Addresses that differ only in letter case are one, on every chain but Solana. */
const spell = (chain: ChainName, name: string) => (chain === 'solana' ? name : name.toLowerCase());

export const balanceSlot = (chain: ChainName, owner: string, asset: AssetName) =>
  `${chain}/${spell(chain, owner)}/${spell(chain, asset)}`;
