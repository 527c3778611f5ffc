/*
 * Describes one wallet-only EVM chain as plain data: its node, explorer, native coin, two tokens
 * and gas limits. Nothing is computed beyond looking up shared endpoints and logos.
 */
import { APP_CHAIN } from '@/core/sdk/chains';
import { coinLogo, defaultNodes, explorers } from '../endpoints';
import { ROBINHOOD_NATIVE_ETH_ADDRESS, ROBINHOOD_RELAY_NATIVE_ADDRESS } from '../nativeTokens';
import type { WalletOnlyEvmChainConfig } from '../walletOnlyChains';

export const ROBINHOOD_CHAIN_ID = 4663;
export const ROBINHOOD_EXPLORER_URL = explorers.robinhood;

/**
 * The units differ. minGasReserve is in whole ETH, while the gas values are in wei: 10_000_000n is
 * 0.01 gwei and 200_000_000n is 0.2 gwei. Token decimals differ too: one USDG is 1,000,000 base
 * units, one WETH is 10 to the 18th.
 */
export const ROBINHOOD_CHAIN: WalletOnlyEvmChainConfig = {
  key: APP_CHAIN.ROBINHOOD,
  chainId: ROBINHOOD_CHAIN_ID,
  name: 'Robinhood Chain',
  shortName: 'Robinhood',
  rpcUrls: [defaultNodes.robinhood],
  explorerUrl: ROBINHOOD_EXPLORER_URL,
  relayNativeAddress: ROBINHOOD_RELAY_NATIVE_ADDRESS,
  minGasReserve: 0.0002,
  nativeToken: {
    symbol: 'ETH',
    name: 'Ether',
    address: ROBINHOOD_NATIVE_ETH_ADDRESS,
    decimals: 18,
    logoURI: coinLogo('ETH'),
  },
  tokens: [
    {
      symbol: 'WETH',
      name: 'Wrapped Ether',
      address: '0x0bd7d308f8e1639fab988df18a8011f41eacad73',
      decimals: 18,
      logoURI: coinLogo('ETH'),
    },
    {
      symbol: 'USDG',
      name: 'Global Dollar',
      address: '0x5fc5360d0400a0fd4f2af552add042d716f1d168',
      decimals: 6,
      logoURI: coinLogo('USDG'),
      priceUsd: 1,
    },
  ],
  gas: { minGasPrice: 10_000_000n, minPriorityFee: 10_000_000n, maxAdditionalGas: 200_000_000n },
};
