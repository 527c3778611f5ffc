import { coinLogo } from '@/core/chains/endpoints';
import { POLYGON_PUSD_ADDRESS } from '@/core/chains/polygonTokens';
import { ARBITRUM_CHAIN_KEY } from '@/core/chains/walletOnlyChains';
import type { PredictionPlatform } from './fundingTransferParams';

// Where the cash of each prediction platform must land, in the bridge's own terms.

export const POLYMARKET_PUSD_ADDRESS = POLYGON_PUSD_ADDRESS;
/** Not an address: the bridge's name for Hyperliquid's dollar. */
export const HYPERLIQUID_USDC_PERPS_ADDRESS = '0x00000000000000000000000000000000';

export const DEST_CHAIN_ID = 137;
export const DEST_CURRENCY = POLYMARKET_PUSD_ADDRESS;

/** What an asset must be worth, in dollars, to be worth turning into cash. */
export const CONVERT_MIN_USD = 1;

export interface PlatformDepositDestination {
  destChainId: number;
  destCurrency: string;
  destToken: string;
  destChainName: string;
  destChainColor: string;
  destLogoUri: string;
  platformLabel: string;
  /** The chains from which this cash can be funded by bridging. */
  bridgeableChains: readonly string[];
}

export const platformDepositConfig: Readonly<Record<PredictionPlatform, PlatformDepositDestination>> = {
  polymarket: {
    destChainId: DEST_CHAIN_ID,
    destCurrency: DEST_CURRENCY,
    destToken: 'pUSD',
    destChainName: 'Polygon',
    destChainColor: '#8247E5',
    destLogoUri: coinLogo('PUSD'),
    platformLabel: 'Polymarket',
    bridgeableChains: ['solana', 'hyperliquid', 'bsc', 'base', ARBITRUM_CHAIN_KEY],
  },
  hyperliquid: {
    destChainId: 1337,
    destCurrency: HYPERLIQUID_USDC_PERPS_ADDRESS,
    destToken: 'USDC',
    destChainName: 'Hyperliquid',
    destChainColor: '#9EFF3F',
    destLogoUri: coinLogo('USDC'),
    platformLabel: 'Hyperliquid HIP-4',
    bridgeableChains: ['polymarket'],
  },
};

/** By chain key; a key that is missing here cannot be bridged from. */
export const chainIdMap: Readonly<Record<string, number | undefined>> = {
  solana: 792703809,
  bsc: 56,
  base: 8453,
  robinhood: 4663,
  polygon: 137,
  polymarket: 137,
  hyperliquid: 1337,
  [ARBITRUM_CHAIN_KEY]: 42161,
};

/** The key of a chain that the bridge names. */
export const findChainKey = (chainId: number): string | undefined =>
  Object.keys(chainIdMap).find((key) => chainIdMap[key] === chainId);

export const chainNames: Readonly<Record<string, string | undefined>> = {
  solana: 'Solana',
  bsc: 'BNB Chain',
  base: 'Base',
  robinhood: 'Robinhood Chain',
  polygon: 'Polygon',
  polymarket: 'Polymarket',
  hyperliquid: 'Hyperliquid',
  [ARBITRUM_CHAIN_KEY]: 'Arbitrum',
};

export const chainColors: Readonly<Record<string, string | undefined>> = {
  solana: '#9945FF',
  bsc: '#F3BA2F',
  base: '#0052FF',
  robinhood: '#00C805',
  polygon: '#8247E5',
  polymarket: '#3B82F6',
  hyperliquid: '#00FF00',
  [ARBITRUM_CHAIN_KEY]: '#28A0F0',
};
