import { useAuth } from '@/core/auth/AuthProvider';
import { useSpotBalance } from '@/core/hyperliquid/cash/spotBalance';
import { useHyperliquidAssetRouter } from '@/core/hyperliquid/cash/useHyperliquidAssetRouter';
import { getAvailableHip4OutcomeBalance, type Hip4Side } from '@/core/hyperliquid/outcomes/codec';

/** The exchange account that trades, with its cash and its shares of an outcome. */
export function useTradeAccount(outcomeId: number) {
  const { isAuthenticated, walletInfo } = useAuth();
  const ownerAddress = (isAuthenticated && walletInfo?.bnbAddress) || undefined;
  const { cashState, isLoading, ensureSpotQuoteBalance } = useHyperliquidAssetRouter(ownerAddress);
  const { balances } = useSpotBalance(ownerAddress).data ?? {};
  return {
    ownerAddress,
    /** Dollars that an order can spend. Unknown until they have been read, which is not the same as none. */
    cash: cashState?.predictionCash,
    isLoading,
    /** The shares that no order holds. */
    sharesOf: (side: Hip4Side) => Math.max(getAvailableHip4OutcomeBalance(balances, outcomeId, side), 0),
    /** With those that resting orders hold. */
    heldOf: (side: Hip4Side) =>
      getAvailableHip4OutcomeBalance(
        balances?.map((balance) => ({ ...balance, hold: '0' })),
        outcomeId,
        side,
      ),
    ensureSpotQuoteBalance,
  };
}
