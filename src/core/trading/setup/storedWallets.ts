import type { UserProfile } from '@/core/auth/authStore';

/** Accounts set up now have a deposit wallet, earlier ones a Safe. */
export type PolymarketWalletType = 'safe' | 'deposit';

export const MANAGED_WALLET_TYPE = 'deposit';

export const asPolymarketWalletType = (value: unknown): PolymarketWalletType | undefined =>
  value === 'safe' || value === 'deposit' ? value : undefined;

export const isManagedPolymarketDepositWallet = (platform: string, walletType: unknown): boolean =>
  platform === 'polymarket' && (walletType === 'deposit' || walletType === 'deposit_wallet');

/** The person's wallets on Polymarket, as their profile has them. */
export function readStoredWallets(user: UserProfile | null) {
  const proxy = user?.polymarketProxyAddress || undefined;
  const walletType = asPolymarketWalletType(user?.polymarketWalletType);
  return {
    proxy,
    walletType,
    depositWallet: walletType === 'deposit' ? proxy : undefined,
    legacySafe: user?.polymarketLegacySafeAddress || (walletType === 'safe' ? proxy : undefined),
  };
}
