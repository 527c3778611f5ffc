import { isEvmAddress } from '@/core/chains/evm/address';
import { APP_CHAIN, type AppChain } from '@/core/sdk/chains';

const SHOWN_AT_EACH_END = { strong: 4, medium: 7, low: 10 };

/** The head and tail of an address; the stronger, the shorter. */
export function formatAddress(
  address?: string | null,
  strength: keyof typeof SHOWN_AT_EACH_END = 'medium',
): string {
  const shown = SHOWN_AT_EACH_END[strength] ?? SHOWN_AT_EACH_END.medium;
  return address ? `${address.slice(0, shown)}...${address.slice(-shown)}` : '';
}

export function truncateAddress(address?: string | null, fallback = ''): string {
  return address ? `${address.slice(0, 4)}…${address.slice(-4)}` : fallback;
}

/** As short as they can be. */
export const CHAIN_NAMES: ReadonlyMap<string, string> = new Map([
  [APP_CHAIN.SOLANA, 'Sol'],
  [APP_CHAIN.BSC, 'BNB'],
  [APP_CHAIN.BASE, 'Base'],
  [APP_CHAIN.POLYGON, 'Polygon'],
  [APP_CHAIN.ROBINHOOD, 'Robinhood'],
]);

export function formatChain(chain: string, { uppercase = false }: { uppercase?: boolean } = {}): string {
  const name = CHAIN_NAMES.get(chain) ?? chain;
  return uppercase ? name.toUpperCase() : name;
}

interface AddressCheck {
  valid: boolean;
  chain: AppChain | null;
}

const SHORTEST_ADDRESS = 20;

/** Whether a pasted text is an address, and where. Every EVM address is reported on BNB Smart Chain. Never fails. */
export async function isAddressValid(text: string | null | undefined): Promise<AddressCheck> {
  const address = text?.trim() ?? '';
  if (address.length < SHORTEST_ADDRESS) return { valid: false, chain: null };
  if (/^0x[\da-fA-F]{40}$/.test(address)) {
    return isEvmAddress(address) ? { valid: true, chain: APP_CHAIN.BSC } : { valid: false, chain: null };
  }
  try {
    const { solanaService } = await import('@/core/chains/solana/SolanaService');
    return { valid: solanaService.validateAddress(address), chain: APP_CHAIN.SOLANA };
  } catch {
    return { valid: false, chain: null };
  }
}
