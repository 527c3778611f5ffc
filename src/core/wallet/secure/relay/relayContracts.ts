import { trustedContracts } from '@/core/sdk/environment';

/** By which Relay takes payments at present: into its Depository, by approvals of tokens, and by its router. */
const PUBLISHED = [
  '0x4cd00e387622c35bddb9b4c962c136462338bc31',
  '0x5567954cd026cebfe486062cb75848e0f1c12e58',
  '0x0729e2a4716d9f7dd17858d5d504426d228697f7',
];

/**
 * What their calls say only Relay understands. It has several versions in use, and new ones come without notice: beside those
 * that it has published, any contract may be called that has no power over what the person owns, as far as the chain tells.
 * A build that names some lets no others be called.
 */
export const RELAY_CONTRACTS = trustedContracts(process.env.EXPO_PUBLIC_RELAY_CONTRACTS, '');

export const isRelayContract = (contract: string): boolean =>
  PUBLISHED.includes(contract) || RELAY_CONTRACTS.includes(contract);
