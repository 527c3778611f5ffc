import { trustedContracts } from '@/core/sdk/environment';

/** The sandbox's. */
const SANDBOX_CONTRACT = '0x56a6326cc1c90a274310df537af367a97bdf7f60';

/**
 * The contracts by which Relay takes payments. What their calls say only Relay understands, so a build for another world
 * has to name them. Until it does, any contract may be called that has no power over what the person owns, as far as the
 * chain tells.
 */
export const RELAY_CONTRACTS = trustedContracts(process.env.EXPO_PUBLIC_RELAY_CONTRACTS, SANDBOX_CONTRACT);
