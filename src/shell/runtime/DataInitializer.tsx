import type { ReactNode } from 'react';
import { useInitializePrices } from '@/core/assets/prices/useInitializePrices';
import { useAuth } from '@/core/auth/AuthProvider';

/** Starts what follows a sign-in. People with MPC wallets confirm no seed: no screen may wait for the prices' mark. */
export function DataInitializer({ children }: { children: ReactNode }) {
  const { isAuthenticated, isSeedConfirmed } = useAuth();
  useInitializePrices(isAuthenticated && isSeedConfirmed);
  return children;
}
