import { useAuthStore } from '@/core/auth/authStore';
import { getSessionState, useIsAuthenticated } from '@/core/session';
import { purchaseAccount } from './purchaseAttempt';

/** Whose purchase it is. */
export interface Buyer {
  /** From `purchaseAccount`. */
  account: string;
  /** Their EVM address in lower case. */
  owner: string;
}

/** Nobody until the signed-in person's profile has a wallet. */
export function useBuyer(): Buyer | undefined {
  const isAuthenticated = useIsAuthenticated();
  const userId = useAuthStore(({ user }) => user?.id);
  const owner = useAuthStore(({ user }) => user?.bnbWallet?.toLowerCase());
  if (!isAuthenticated || userId === undefined || !owner) return undefined;
  return { account: purchaseAccount(userId, owner), owner };
}

export function isSignedInAs(account: string): boolean {
  const { user } = useAuthStore.getState();
  return (
    getSessionState().status === 'signed_in' &&
    user !== null &&
    purchaseAccount(user.id, user.bnbWallet ?? '') === account
  );
}
