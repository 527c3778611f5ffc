import type { UserProfile } from '@/core/auth/authStore';
import { readStoredWallets } from '@/core/trading/setup/storedWallets';

/**
 * The account that holds the person's Cash; whatever pays into Cash must credit it. An old Safe does no longer: the
 * trading setup replaces it.
 */
export function getCashAccount(user: UserProfile | null): string | undefined {
  const { proxy, walletType } = readStoredWallets(user);
  return walletType === 'safe' ? undefined : proxy;
}
