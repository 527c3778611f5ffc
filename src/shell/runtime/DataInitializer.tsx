import type { ReactNode } from 'react';
import { useInitializePrices } from '@/core/assets/prices/useInitializePrices';
import { useAuth } from '@/core/auth/AuthProvider';
import { late } from '@/ui/late';
import { Hosts, type HostTable } from '../hosts/Hosts';

/** They run for as long as the app does, whoever is there. */
const LIFELONG_HOSTS: HostTable = {
  referralAttribution: late(
    () => import('@/features/rewards/referrals/useReferralAttribution'),
    'ReferralAttribution',
  ),
};

/** Starts what follows a sign-in. People with MPC wallets confirm no seed: no screen may wait for the prices' mark. */
export function DataInitializer({ children }: { children: ReactNode }) {
  const { isAuthenticated, isSeedConfirmed } = useAuth();
  useInitializePrices(isAuthenticated && isSeedConfirmed);
  return (
    <>
      {children}
      <Hosts hosts={LIFELONG_HOSTS} />
    </>
  );
}
