import { coinLogo } from '@/core/chains/endpoints';
import { POLYGON_PUSD_ADDRESS } from '@/core/chains/polygonTokens';
import { type ChainLogo, chainLogos } from '@/core/sdk/chainLogos';
import { DEST_CHAIN_ID, HYPERLIQUID_USDC_PERPS_ADDRESS } from '@/features/deposit/entry/depositDestinations';

// Where cash that leaves a prediction platform starts and can arrive, in the bridge's own terms.

/** Of Polymarket's cash. */
export const SOURCE_CHAIN_ID = DEST_CHAIN_ID;
export const SOURCE_CURRENCY = POLYGON_PUSD_ADDRESS;

export const HYPERLIQUID_USDC_ADDRESS = HYPERLIQUID_USDC_PERPS_ADDRESS;

export interface WithdrawDestinationToken {
  /** A contract, a mint, or the bridge's own name. */
  address: string;
  symbol: string;
  name: string;
  /** The address of its logo. */
  icon: string;
}

export interface WithdrawDestinationOption {
  chainId: number;
  chainName: string;
  /** The app's key for the chain. */
  appChain: string;
  tokens: readonly WithdrawDestinationToken[];
  color: string;
  icon?: ChainLogo;
}

const usdc = (address: string): WithdrawDestinationToken => ({
  address,
  symbol: 'USDC',
  name: 'USD Coin',
  icon: coinLogo('USDC'),
});

export const DESTINATION_OPTIONS: readonly WithdrawDestinationOption[] = [
  {
    chainId: 1337,
    chainName: 'Hyperliquid',
    appChain: 'hyperliquid',
    tokens: [usdc(HYPERLIQUID_USDC_ADDRESS)],
    color: '#00FF00',
    icon: chainLogos.hyperliquid,
  },
  {
    chainId: 792703809,
    chainName: 'Solana',
    appChain: 'solana',
    tokens: [usdc('EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v')],
    color: '#9945FF',
    icon: chainLogos.solana,
  },
  {
    chainId: 56,
    chainName: 'BNB Chain',
    appChain: 'bsc',
    tokens: [
      usdc('0x8AC76a51cc950d9822D68b83fE1Ad97B32Cd580d'),
      {
        address: '0x55d398326f99059fF775485246999027B3197955',
        symbol: 'USDT',
        name: 'Tether USD',
        icon: coinLogo('USDT'),
      },
    ],
    color: '#F3BA2F',
    icon: chainLogos.bsc,
  },
  {
    chainId: 8453,
    chainName: 'Base',
    appChain: 'base',
    tokens: [usdc('0x833589fCD6eDb6E08f4c7C32D4f71b54bdA02913')],
    color: '#0052FF',
    icon: chainLogos.base,
  },
];
