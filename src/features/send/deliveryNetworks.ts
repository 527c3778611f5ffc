import { POLYGON_PUSD_ADDRESS, POLYGON_USDC_ADDRESS } from '@/core/chains/polygonTokens';
import { ARBITRUM_CHAIN_KEY } from '@/core/chains/walletOnlyChains';
import { APP_CHAIN } from '@/core/sdk/chains';
import { t } from '@/ui/language';
import type { AddressFamily, DestinationAddresses } from './sendTypes';

/** A network on which sent cash can arrive, as USDC. */
export interface SendDeliveryNetwork {
  /** The `chain` of a cash send. */
  key: string;
  family: AddressFamily;
  /** The network's id at the Relay bridge. */
  relayChainId: number;
  label: string;
  tokenSymbol: string;
  /** What Relay is asked to deliver. */
  tokenAddress: string;
  tokenDecimals: number;
  readonly summary: string;
  recommended?: boolean;
  /** Where less than this is not worth the network's fee. */
  minimumUsd?: number;
}

/** People receive cash there, but have no wallet on it in the app. */
export const ETHEREUM_CHAIN = 'ethereum';

const USDC = { tokenSymbol: 'USDC', tokenDecimals: 6 } as const;
const theyGetUsdc = () => t('send.network.summary', 'They get USDC');

const BASE_NETWORK: SendDeliveryNetwork = {
  ...USDC,
  key: APP_CHAIN.BASE,
  family: 'eip155',
  relayChainId: 8453,
  label: 'Base',
  tokenAddress: '0x833589fCD6eDb6E08f4c7C32D4f71b54bdA02913',
  get summary() {
    return t('send.network.baseSummary', 'They get USDC · lowest fee');
  },
  recommended: true,
};

/** In the order in which they are offered. */
export const SEND_EVM_DELIVERY_NETWORKS: readonly SendDeliveryNetwork[] = [
  BASE_NETWORK,
  {
    ...USDC,
    key: ARBITRUM_CHAIN_KEY,
    family: 'eip155',
    relayChainId: 42161,
    label: 'Arbitrum',
    tokenAddress: '0xaf88d065e77c8cC2239327C5EDb3A432268e5831',
    get summary() {
      return theyGetUsdc();
    },
  },
  {
    ...USDC,
    key: APP_CHAIN.POLYGON,
    family: 'eip155',
    relayChainId: 137,
    label: 'Polygon',
    tokenAddress: '0x3c499c542cEF5E3811e1192ce70d8cC03d5c3359',
    get summary() {
      return theyGetUsdc();
    },
  },
  {
    ...USDC,
    key: APP_CHAIN.BSC,
    family: 'eip155',
    relayChainId: 56,
    label: 'BNB Chain',
    tokenAddress: '0x8AC76a51cc950d9822D68b83fE1Ad97B32Cd580d',
    // Unlike everywhere else.
    tokenDecimals: 18,
    get summary() {
      return theyGetUsdc();
    },
  },
  {
    ...USDC,
    key: ETHEREUM_CHAIN,
    family: 'eip155',
    relayChainId: 1,
    label: 'Ethereum',
    tokenAddress: '0xA0b86991c6218b36c1d19D4a2e9Eb0cE3606eB48',
    get summary() {
      return t('send.network.ethereumSummary', 'They get USDC · min $20 · higher network fee');
    },
    minimumUsd: 20,
  },
];

export const SOLANA_DELIVERY_NETWORK: SendDeliveryNetwork = {
  ...USDC,
  key: APP_CHAIN.SOLANA,
  family: 'solana',
  relayChainId: 792703809,
  label: 'Solana',
  tokenAddress: 'EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v',
  get summary() {
    return theyGetUsdc();
  },
};

export const SEND_DELIVERY_NETWORKS: readonly SendDeliveryNetwork[] = [
  ...SEND_EVM_DELIVERY_NETWORKS,
  SOLANA_DELIVERY_NETWORK,
];

export const DEFAULT_EVM_DELIVERY_NETWORK = BASE_NETWORK;

export const SEND_CASH_MIN_USD = 2;
export const SEND_CASH_MAX_USD = 50_000;

export const getCashMinimumUsd = (network?: SendDeliveryNetwork | null): number =>
  Math.max(SEND_CASH_MIN_USD, network?.minimumUsd ?? 0);

export const getDeliveryNetwork = (key: string | null | undefined): SendDeliveryNetwork | undefined =>
  SEND_DELIVERY_NETWORKS.find((network) => network.key === key);

export const getDeliveryNetworksForFamily = (family: string): readonly SendDeliveryNetwork[] =>
  family === 'solana' ? [SOLANA_DELIVERY_NETWORK] : SEND_EVM_DELIVERY_NETWORKS;

export const getDefaultDeliveryNetwork = (family: string): SendDeliveryNetwork =>
  family === 'solana' ? SOLANA_DELIVERY_NETWORK : DEFAULT_EVM_DELIVERY_NETWORK;

/** The networks on which somebody can receive at all: each needs an address of its own family. */
export const getReachableDeliveryNetworks = (addresses: DestinationAddresses): SendDeliveryNetwork[] =>
  SEND_DELIVERY_NETWORKS.filter(({ family }) => Boolean(addresses[family]));

/**
 * The same network for somebody's account on Polymarket, which shows only pUSD and USDC.e. They get the one that the sender doesn't
 * pay with: on its own chain, the bridge delivers what it has swapped.
 */
export function deliverToVenue(network: SendDeliveryNetwork, isPaidInUsdce: boolean): SendDeliveryNetwork {
  if (network.key !== APP_CHAIN.POLYGON) return network;
  const [tokenSymbol, tokenAddress] = isPaidInUsdce
    ? ['pUSD', POLYGON_PUSD_ADDRESS]
    : ['USDC.e', POLYGON_USDC_ADDRESS];
  const summary = t('send.network.tokenSummary', 'They get {{token}}', { token: tokenSymbol });
  return { ...network, tokenSymbol, tokenAddress, summary };
}

/** Says on which networks an address of a family can receive. */
export function getAddressHint(family: AddressFamily): string {
  if (family === 'solana') return t('send.solanaHint', 'Solana address · they get USDC on Solana');
  const networks = SEND_EVM_DELIVERY_NETWORKS.map(({ label }) => label).join(', ');
  return t('send.evmHint', 'EVM address · works on {{networks}}', { networks });
}
