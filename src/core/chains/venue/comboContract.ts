import { trustedContracts } from '@/core/sdk/environment';

/** The sandbox's. */
const SANDBOX_CONTRACT = '0x61f274e274b72fdd4bc6fc265202cb0783a5ea44';

/**
 * The contracts that trade combos. An order for one of them can't be mistaken for an order on a market: a build for another
 * world has to name them. Until it does, no combo is signed for.
 */
export const COMBO_CONTRACTS = trustedContracts(process.env.EXPO_PUBLIC_COMBO_CONTRACT, SANDBOX_CONTRACT);
