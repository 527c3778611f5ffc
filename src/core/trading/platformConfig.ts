import type { UserProfile } from '@/core/auth/authStore';
import { translate } from '@/core/translate';

interface PlatformConfig {
  /** "nuvra-rn-sdk" for a platform that the app's SDK serves too. */
  sdkType: 'nuvra-rn-sdk' | 'predictions-client';
  /** The chain of the platform's wallet. */
  appChain: string;
  /** Whether trading waits for a wallet on the platform. */
  setupRequired: boolean;
  /** The address under which the platform's balance is read and cached. */
  getBalanceKey(user: UserProfile | null | undefined): string | null;
  readonly gasErrorMessage: string;
}

const tellNoGas = (coin: string) =>
  translate(
    'tradingSetup.error.noGas',
    'Not enough {{coin}} to pay the network fee. Add some and try again.',
    {
      coin,
    },
  );

const POLYMARKET: PlatformConfig = {
  sdkType: 'nuvra-rn-sdk',
  appChain: 'polygon',
  setupRequired: true,
  getBalanceKey: (user) => user?.polymarketProxyAddress || null,
  get gasErrorMessage() {
    return tellNoGas('POL');
  },
};

/** Every other platform trades from the person's own wallet on BNB Smart Chain. */
const ON_BNB_CHAIN: PlatformConfig = {
  sdkType: 'predictions-client',
  appChain: 'bsc',
  setupRequired: false,
  getBalanceKey: (user) => user?.bnbWallet || null,
  get gasErrorMessage() {
    return tellNoGas('BNB');
  },
};

const HYPERLIQUID: PlatformConfig = {
  ...ON_BNB_CHAIN,
  appChain: 'hyperliquid',
  get gasErrorMessage() {
    return tellNoGas('USDC');
  },
};

export function getPlatformConfig(platform: string): PlatformConfig {
  if (platform === 'polymarket') return POLYMARKET;
  return platform === 'hyperliquid' ? HYPERLIQUID : ON_BNB_CHAIN;
}

/** The predictions API knows the platforms by the app's own keys. */
export const toPredictionApiPlatform = (platform: string): string => platform;

export const BNB_CHAIN_ID = 56;
export const BNB_TESTNET_CHAIN_ID = 97;
export const BNB_USDT = '0x55d398326f99059fF775485246999027B3197955';
export const BNB_USDT_DECIMALS = 18;
export const NATIVE_BNB_ADDRESS = '0x0000000000000000000000000000000000000000';
export const WBNB_ADDRESS = '0xbb4CdB9CBd36B01bD1cBaEBF2De08d9173bc095c';
export const GAS_RESERVE_BNB = 0.002;
export const SWAP_SLIPPAGE_BPS = 100;
