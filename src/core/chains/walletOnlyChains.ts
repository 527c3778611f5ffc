import { APP_CHAIN } from '@/core/sdk/chains';
import { coinLogo, defaultNodes, explorers } from './endpoints';
import { EVM_NATIVE_TOKEN_ADDRESS, type TokenIdentity } from './nativeTokens';

export interface WalletOnlyToken {
  symbol: string;
  name: string;
  address: string;
  decimals: number;
  logoURI: string;
  /** A fixed price for the list of balances; tokens without one count nothing there. */
  priceUsd?: number;
}

/** An EVM chain whose coins the wallet holds, shows and sends, but on which nothing is traded. */
export interface WalletOnlyEvmChainConfig {
  key: string;
  chainId: number;
  name: string;
  shortName: string;
  rpcUrls: readonly string[];
  explorerUrl: string;
  /** The bridge's address for the native coin. */
  relayNativeAddress: string;
  /** Whole native coins that stay behind for gas, and the least that a fee estimate says. */
  minGasReserve: number;
  nativeToken: WalletOnlyToken;
  /** Whose balances are read, in the order in which they are shown. */
  tokens: readonly WalletOnlyToken[];
  /** Wei. */
  gas: { minGasPrice: bigint; minPriorityFee: bigint; maxAdditionalGas: bigint };
}

export const ARBITRUM_CHAIN_KEY = 'arbitrum';
export const ARBITRUM_CHAIN = ARBITRUM_CHAIN_KEY;
export const ARBITRUM_NATIVE_ETH_ADDRESS = '0xeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeeee01';

export const WALLET_ONLY_EVM_CHAINS: readonly WalletOnlyEvmChainConfig[] = [
  {
    key: ARBITRUM_CHAIN_KEY,
    chainId: 42161,
    name: 'Arbitrum',
    shortName: 'Arbitrum',
    rpcUrls: [defaultNodes.arbitrum],
    explorerUrl: explorers.arbitrum,
    relayNativeAddress: EVM_NATIVE_TOKEN_ADDRESS,
    minGasReserve: 0.0002,
    nativeToken: {
      symbol: 'ETH',
      name: 'Ethereum',
      address: ARBITRUM_NATIVE_ETH_ADDRESS,
      decimals: 18,
      logoURI: coinLogo('ETH'),
    },
    tokens: [
      {
        symbol: 'USDC',
        name: 'USD Coin',
        address: '0xaf88d065e77c8cC2239327C5EDb3A432268e5831',
        decimals: 6,
        logoURI: coinLogo('USDC'),
        priceUsd: 1,
      },
      {
        symbol: 'USDC.e',
        name: 'USD Coin (Bridged)',
        address: '0xFF970A61A04b1cA14834A43f5dE4533eBDDB5CC8',
        decimals: 6,
        logoURI: coinLogo('USDC'),
        priceUsd: 1,
      },
      {
        symbol: 'USDT',
        name: 'Tether USD',
        address: '0xFd086bC7CD5C481DCC9C85ebE478A1C0b69FCbb9',
        decimals: 6,
        logoURI: coinLogo('USDT'),
        priceUsd: 1,
      },
      {
        symbol: 'WETH',
        name: 'Wrapped Ether',
        address: '0x82aF49447D8a07e3bd95BD0d56f35241523fBab1',
        decimals: 18,
        logoURI: coinLogo('ETH'),
      },
    ],
    gas: { minGasPrice: 10_000_000n, minPriorityFee: 10_000_000n, maxAdditionalGas: 200_000_000n },
  },
];

type Chain = string | null | undefined;

const walletOnlyKeys = new Set(WALLET_ONLY_EVM_CHAINS.map(({ key }) => key));
const tradingEvmChains = new Set<string>([
  APP_CHAIN.BSC,
  APP_CHAIN.BASE,
  APP_CHAIN.ROBINHOOD,
  APP_CHAIN.POLYGON,
]);

export const isWalletOnlyEvmChain = (chain: Chain): boolean =>
  chain !== null && chain !== undefined && walletOnlyKeys.has(String(chain));

export const getWalletOnlyEvmChainConfig = (chain: Chain): WalletOnlyEvmChainConfig | undefined =>
  WALLET_ONLY_EVM_CHAINS.find(({ key }) => key === chain);

export const isEvmCompatibleChain = (chain: Chain): boolean =>
  Boolean(chain) && (tradingEvmChains.has(String(chain)) || isWalletOnlyEvmChain(chain));

/** The address under which the bridge knows an EVM token. */
export function getWalletOnlyRelayTokenAddress(chain: string, tokenAddress: string): string {
  const address = tokenAddress.toLowerCase();
  if (isEvmCompatibleChain(chain) && address === `${chain.toLowerCase()}:native`) {
    return EVM_NATIVE_TOKEN_ADDRESS;
  }
  const config = getWalletOnlyEvmChainConfig(chain);
  return config && address === config.nativeToken.address.toLowerCase()
    ? config.relayNativeAddress
    : tokenAddress;
}

/** Whether a token is the native coin of its wallet-only chain. */
export function isWalletOnlyNativeToken({ chainID, address }: TokenIdentity): boolean {
  const native = getWalletOnlyEvmChainConfig(chainID)?.nativeToken.address;
  return Boolean(native && address) && address?.toLowerCase() === native?.toLowerCase();
}
