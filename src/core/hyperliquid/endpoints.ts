import { BACKEND_URL } from '@/core/sdk/environment';

const address = (setting: string | undefined, path: string) =>
  (setting || `${BACKEND_URL}${path}`).replace(/\/+$/, '');

// Each setting is written out in full: the bundler puts its value here.
export const hyperliquidHosts = {
  mainnet: address(process.env.EXPO_PUBLIC_HYPERLIQUID_URL, '/hyperliquid'),
  testnet: address(process.env.EXPO_PUBLIC_HYPERLIQUID_TESTNET_URL, '/hyperliquid-testnet'),
};

export const COIN_IMAGES_URL = address(
  process.env.EXPO_PUBLIC_HYPERLIQUID_COINS_URL,
  '/hyperliquid-app/coins',
);

/** Pictures of questions, outcomes and the best-known coins. */
export const OUTCOME_IMAGES_URL = address(
  process.env.EXPO_PUBLIC_HYPERLIQUID_OUTCOME_IMAGES_URL,
  '/hyperliquid-app/outcomes',
);

export const RELAY_API_URL = address(process.env.EXPO_PUBLIC_RELAY_URL, '/relay');

/** Nobody pays a builder more, whatever the backend says. */
export const HIGHEST_BUILDER_FEE = process.env.EXPO_PUBLIC_HYPERLIQUID_HIGHEST_BUILDER_FEE || '0.05%';

/** Who earns the builder fee until the backend has said so. */
export const DEFAULT_BUILDER_ADDRESS =
  process.env.EXPO_PUBLIC_HYPERLIQUID_BUILDER_ADDRESS || '0x00000000000000000000000000000000000b1d01';
