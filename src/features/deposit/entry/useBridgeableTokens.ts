import { type AuthContextValue, useAuth } from '@/core/auth/AuthProvider';
import { isEvmCompatibleChain } from '@/core/chains/walletOnlyChains';

type Person = Pick<AuthContextValue, 'user' | 'walletInfo'>;

/** The person's address on a chain, by its key; empty where they have none. */
export function getReceivingAddress(chain: string, { user, walletInfo }: Person): string {
  if (!walletInfo) return '';
  if (chain === 'solana') return walletInfo.solanaAddress;
  if (chain === 'polymarket') return user?.polymarketProxyAddress || walletInfo.bnbAddress;
  return chain === 'hyperliquid' || isEvmCompatibleChain(chain) ? walletInfo.bnbAddress : '';
}

/** What a bridge needs to know of the signed-in person. */
export function useBridgeableTokens() {
  const person = useAuth();
  return { getReceivingAddress: (chain: string) => getReceivingAddress(chain, person) };
}
