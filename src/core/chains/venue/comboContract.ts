import { partedByCommas } from '@/core/sdk/environment';
import { POLYMARKET_CONTRACTS } from './polymarket';

/** The contracts that trade combos: the venue's own, unless the build names others, parted by commas. */
export const COMBO_CONTRACTS = partedByCommas(
  process.env.EXPO_PUBLIC_COMBO_CONTRACT || POLYMARKET_CONTRACTS.EXCHANGE_V3,
);
