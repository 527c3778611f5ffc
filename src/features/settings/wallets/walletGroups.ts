import { CHAIN_NAMES } from '@/core/assets/formatters/addresses';
import { APP_CHAIN } from '@/core/sdk/chains';
import type { WalletEntry } from '../accountConnections';

/** An address with all the chains that it holds on. */
export interface WalletAddressGroup {
  address: string;
  chains: string[];
}

const EVM_CHAINS: ReadonlySet<string> = new Set([
  APP_CHAIN.BSC,
  APP_CHAIN.BASE,
  APP_CHAIN.POLYGON,
  APP_CHAIN.ROBINHOOD,
]);

/** Addresses on EVM chains are the same in any letter case; those on Solana are not. */
export const getWalletAddressKey = (address: string): string =>
  address.startsWith('0x') ? address.toLowerCase() : address;

export function groupWalletsByAddress(entries: readonly WalletEntry[]): WalletAddressGroup[] {
  const groups = new Map<string, WalletAddressGroup>();
  for (const { chain, address } of entries) {
    if (!address) continue;
    const key = getWalletAddressKey(address);
    const group = groups.get(key) ?? { address, chains: [] };
    if (!group.chains.includes(chain)) group.chains.push(chain);
    groups.set(key, group);
  }
  return [...groups.values()];
}

const isEvmGroup = (chains: readonly string[]) =>
  chains.length > 1 && chains.every((chain) => EVM_CHAINS.has(chain));

export const getWalletGroupLabel = (chains: readonly string[]): string | undefined =>
  isEvmGroup(chains) ? 'EVM' : CHAIN_NAMES.get(chains[0] ?? APP_CHAIN.SOLANA);

/** What a group is called where one chain's key would say too little. */
export const getWalletGroupChain = (chains: readonly string[]): string =>
  isEvmGroup(chains) ? 'evm' : (chains[0] ?? APP_CHAIN.SOLANA);
