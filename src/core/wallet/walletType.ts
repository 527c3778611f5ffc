import { useAuthStore } from '@/core/auth/authStore';
import { selectHasMPCWallet, useMPCStore } from './mpcStore';

/** How a person signs: with the wallet service, with a seed phrase of earlier versions, or not at all. */
export type WalletType = 'mpc' | 'eoa' | 'none';

interface WalletFacts {
  user: { isMPC?: boolean } | null;
  isSeedConfirmed: boolean;
  hasMPCWallet: boolean;
}

function walletTypeOf({ user, isSeedConfirmed, hasMPCWallet }: WalletFacts): WalletType {
  if (user?.isMPC || hasMPCWallet) return 'mpc';
  return user && isSeedConfirmed ? 'eoa' : 'none';
}

export function getCurrentWalletType(): WalletType {
  const { user, isSeedConfirmed } = useAuthStore.getState();
  return walletTypeOf({ user, isSeedConfirmed, hasMPCWallet: selectHasMPCWallet(useMPCStore.getState()) });
}

export const hasMPCWallet = (): boolean => getCurrentWalletType() === 'mpc';
export const hasEOAWallet = (): boolean => getCurrentWalletType() === 'eoa';
export const hasAnyWallet = (): boolean => getCurrentWalletType() !== 'none';

export function useWalletType(): WalletType {
  const user = useAuthStore((state) => state.user);
  const isSeedConfirmed = useAuthStore((state) => state.isSeedConfirmed);
  return walletTypeOf({ user, isSeedConfirmed, hasMPCWallet: useMPCStore(selectHasMPCWallet) });
}

export const useIsMPCWallet = (): boolean => useWalletType() === 'mpc';
export const useIsEOAWallet = (): boolean => useWalletType() === 'eoa';
export const useHasWallet = (): boolean => useWalletType() !== 'none';
