import { APP_CHAIN } from '@/core/sdk/chains';
import { getCurrentWalletType, useWalletType, type WalletType } from '@/core/wallet/walletType';
import { SPONSOR_CONTRACTS } from './sponsorContract';

/** For whom and where the backend pays the network's fee, and what it asks for that. */

export type GaslessTxType = 'token_send' | 'swap' | 'approval' | 'bridge';

const EVM_CHAIN_IDS: Readonly<Record<string, number | undefined>> = {
  [APP_CHAIN.BASE]: 8453,
  [APP_CHAIN.BSC]: 56,
  [APP_CHAIN.ROBINHOOD]: 4663,
};

export function getEvmChainId(chain: string): number {
  const id = Object.hasOwn(EVM_CHAIN_IDS, chain) ? EVM_CHAIN_IDS[chain] : undefined;
  if (id === undefined) throw new Error(`Unsupported EVM gasless chain: ${chain}`);
  return id;
}

/** While the build names no sponsor, people pay for themselves, and are told so beforehand. */
const isGasless = (wallet: WalletType, chain: string) =>
  wallet === 'mpc' && Object.hasOwn(EVM_CHAIN_IDS, chain) && SPONSOR_CONTRACTS.length > 0;

export const isGaslessEnabled = (chain: string): boolean => isGasless(getCurrentWalletType(), chain);
export const useIsGasless = (chain: string): boolean => isGasless(useWalletType(), chain);

export const isProviderGaslessSolanaEnabled = (): boolean => getCurrentWalletType() === 'mpc';
export const useIsProviderGaslessSolanaEnabled = (): boolean => useWalletType() === 'mpc';

export function useIsSponsoredSwap(chain: string): boolean {
  const wallet = useWalletType();
  return isGasless(wallet, chain) || (wallet === 'mpc' && chain === APP_CHAIN.SOLANA);
}

const FEE_BPS: Readonly<Record<GaslessTxType, number>> = { token_send: 50, swap: 0, approval: 0, bridge: 0 };

/** The app's fee in hundredths of a percent. */
export const getFeeConfig = (kind: GaslessTxType): { feeBps: number } => ({ feeBps: FEE_BPS[kind] });
