import { useAuthStore } from '@/core/auth/authStore';
import { delay } from '@/core/chains/delay';
import { readStoredWallets } from '@/core/trading/setup/storedWallets';

/** By then every node knows of shares that have just come. */
const HEARD_WITHIN_MS = 2000;

/** Whether none of the person's wallets has shares of an outcome. Fails where the chain can't be read. */
export async function hasNoShares(tokenId: string, wallet?: string): Promise<boolean> {
  const { proxy, legacySafe } = readStoredWallets(useAuthStore.getState().user);
  const wallets = new Set([wallet ?? proxy, legacySafe].flatMap((one) => one?.toLowerCase() ?? []));
  if (!tokenId || wallets.size === 0) return false;
  const { polygonService } = await import('@/core/chains/evm/PolygonService');
  const hold = async (address: string) => (await polygonService.getOutcomeShares(address, tokenId)) > 0n;
  return !(await Promise.all([...wallets].map(hold))).includes(true);
}

/**
 * Whether a position is no longer in any of the person's wallets: the venue collects winnings by itself, too, and its lists hear of
 * that minutes later. False where the chain can't be read.
 */
export async function areSharesGone(tokenId: string, wallet?: string): Promise<boolean> {
  try {
    if (!(await hasNoShares(tokenId, wallet))) return false;
    await delay(HEARD_WITHIN_MS);
    return await hasNoShares(tokenId, wallet);
  } catch {
    return false;
  }
}
