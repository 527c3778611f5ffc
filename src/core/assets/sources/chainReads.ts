import { useAuth } from '@/core/auth/AuthProvider';
import { formatRawAmount } from '@/core/chains/decimalAmounts';
import type { WalletOnlyToken } from '@/core/chains/walletOnlyChains';
import { holdFailure } from '@/core/query/readState';
import { useIsAppActive } from '@/core/sdk/useIsAppActive';
import type { PortfolioToken } from '../portfolio/portfolioToken';

/** What the balances that are read straight from an EVM chain have in common. */

const POLL_MS = 30_000;

/** The address to read, and the query options: polled while a screen shows it and the app is in the foreground. */
export function useChainReadOptions(enabled: boolean) {
  const { isAuthenticated, walletInfo } = useAuth();
  const isAppActive = useIsAppActive();
  const evmAddress = walletInfo?.bnbAddress || undefined;
  const options = {
    enabled: enabled && isAuthenticated && evmAddress !== undefined,
    staleTime: POLL_MS,
    gcTime: 300_000,
    refetchInterval: enabled && isAppActive && POLL_MS,
  };
  return { evmAddress, options };
}

/** How the read of that address stands. Without an address, there is nothing to hold anything. */
export const describeChainRead = (
  query: Parameters<typeof holdFailure>[0] & { isLoading: boolean },
  evmAddress: string | undefined,
) => ({
  // While a node stays away, every poll would count as loading again.
  isLoading: query.isLoading && !query.isFetched,
  read: { ...holdFailure(query), isEnabled: evmAddress !== undefined },
});

/** The row of a token that the app knows by heart, at its fixed price or none. */
export function rowOfKnownToken(chainID: string, token: WalletOnlyToken, raw: bigint): PortfolioToken {
  const { address, decimals, name, symbol, logoURI, priceUsd = 0 } = token;
  const uiAmount = Number(formatRawAmount(raw, decimals));
  return {
    address,
    decimals,
    balance: String(raw),
    uiAmount,
    chainID,
    name,
    symbol,
    logoURI,
    holders: 0,
    categories: [],
    priceUsd,
    valueUsd: uiAmount * priceUsd,
    is_native: false,
  };
}
