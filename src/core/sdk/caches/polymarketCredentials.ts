import { secrets } from '@/platform/secrets';

const SHARED_KEY = 'polymarket_api_creds';

/** Where the API credentials of one wallet are kept; without an address, where they were kept before. */
export function getPolymarketCredsKey(evmAddress?: string | null): string {
  return evmAddress ? `${SHARED_KEY}_${evmAddress.toLowerCase()}` : SHARED_KEY;
}

/** Tries every removal, whatever happens to the one before. Fails in the end when something is left. */
export async function clearPolymarketApiCreds(evmAddress?: string | null): Promise<void> {
  const keys = new Set([SHARED_KEY, getPolymarketCredsKey(evmAddress)]);
  const removed = await Promise.allSettled([...keys].map((key) => secrets.remove(key)));
  if (removed.some(({ status }) => status === 'rejected')) throw new Error('Trading credentials are left');
}
