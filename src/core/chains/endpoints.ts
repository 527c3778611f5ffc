import { BACKEND_URL, env } from '@/core/sdk/environment';

/**
 * Where the chains answer until the backend names their nodes, and where people look at them. A build without
 * settings asks beside its backend, which is where the sandbox plays the chains.
 */
const BESIDE_BACKEND = `${BACKEND_URL}/rpc`;

// Each setting is written out in full: the bundler puts its value here.
export const defaultNodes = {
  solana: process.env.EXPO_PUBLIC_SOLANA_RPC_URL || `${BESIDE_BACKEND}/solana`,
  bsc: process.env.EXPO_PUBLIC_BSC_RPC_URL || `${BESIDE_BACKEND}/bsc`,
  base: process.env.EXPO_PUBLIC_BASE_RPC_URL || `${BESIDE_BACKEND}/base`,
  polygon: process.env.EXPO_PUBLIC_POLYGON_RPC_URL || `${BESIDE_BACKEND}/polygon`,
  robinhood: process.env.EXPO_PUBLIC_ROBINHOOD_RPC_URL || `${BESIDE_BACKEND}/robinhood`,
  arbitrum: process.env.EXPO_PUBLIC_ARBITRUM_RPC_URL || `${BESIDE_BACKEND}/arbitrum`,
};

export const explorers = {
  solana: process.env.EXPO_PUBLIC_SOLANA_EXPLORER_URL || 'https://solscan.io',
  bsc: process.env.EXPO_PUBLIC_BSC_EXPLORER_URL || 'https://bscscan.com',
  base: process.env.EXPO_PUBLIC_BASE_EXPLORER_URL || 'https://basescan.org',
  polygon: process.env.EXPO_PUBLIC_POLYGON_EXPLORER_URL || 'https://polygonscan.com',
  arbitrum: process.env.EXPO_PUBLIC_ARBITRUM_EXPLORER_URL || 'https://arbiscan.io',
  robinhood: process.env.EXPO_PUBLIC_ROBINHOOD_EXPLORER_URL || 'https://robinhoodchain.blockscout.com',
};

/** A public collection of chain logos, for the built-in manifest. */
export const CHAIN_ICONS_URL =
  process.env.EXPO_PUBLIC_CHAIN_ICONS_URL || 'https://raw.githubusercontent.com/trustwallet/assets/master';

/** The picture of a coin or token, by its symbol. */
export const coinLogo = (symbol: string): string => `${env.CDN_URL}/art/coin/${symbol}.svg`;
