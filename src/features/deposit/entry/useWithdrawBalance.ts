import { useQuery } from '@tanstack/react-query';
import { useEffect, useEffectEvent } from 'react';
import { useAuth } from '@/core/auth/AuthProvider';
import { POLYGON_STABLECOIN_DECIMALS, POLYGON_USDC_ADDRESS } from '@/core/chains/polygonTokens';
import { useHyperliquidAssetRouter } from '@/core/hyperliquid/cash/useHyperliquidAssetRouter';
import { getVenueCashInOrders } from '@/core/predictions/accounts/positionsAndCash';
import { parseNumeric } from '@/core/records';
import { useIsAppActive } from '@/core/sdk/useIsAppActive';
import { usePredictionCashBalance } from '@/core/trading/cash/usePredictionCashBalance';
import { useUnifiedTradingSetup } from '@/core/trading/setup/useUnifiedTradingSetup';
import { sameEvmAddress } from '@/core/wallet/signing/sameEvmAddress';
import { POLYMARKET_PUSD_ADDRESS } from './depositDestinations';
import type { PredictionPlatform } from './fundingTransferParams';

export interface WithdrawBalance {
  /** Dollars; 0 as long as they are unknown. */
  trading: number;
  /**
   * The part that no open order holds: what people read, and "Max" enters. The backend tells of orders, and may be late: so
   * `trading` stays the limit.
   */
  free: number;
  isLoading: boolean;
  /** Nobody has read it yet, or the last reading failed: `trading` says nothing about the money. */
  isUnknown: boolean;
  /** It was read without success, and is tried again and again. */
  hasFailed: boolean;
}

interface WithdrawBalanceOptions {
  /** Adds the bridged dollars of earlier days. */
  includeLegacyUsdce?: boolean;
}

/** A failed reading is repeated after this long: without it nothing could be paid from here. */
const READ_AGAIN_MS = 5000;

/** The person's cash on one prediction platform, or that of another Polymarket wallet of theirs. */
export function useWithdrawBalance(
  platform: PredictionPlatform = 'polymarket',
  proxyAddress?: string,
  { includeLegacyUsdce = false }: WithdrawBalanceOptions = {},
): WithdrawBalance {
  const { user, walletInfo } = useAuth();
  const isPolymarket = platform === 'polymarket';
  const proxy = (isPolymarket && (proxyAddress || user?.polymarketProxyAddress)) || undefined;
  const { isEnabled } = useUnifiedTradingSetup('polymarket', { enabled: isPolymarket, withBalance: false });
  const polymarket = useQuery({
    // Deposits and transfers refresh this family.
    queryKey: ['polymarket-balance', proxy, { includeLegacyUsdce }],
    queryFn: () => readProxyCash(proxy ?? '', includeLegacyUsdce),
    enabled: proxy !== undefined,
    // Every screen reads it for itself.
    staleTime: 0,
    gcTime: 0,
  });

  const isOwn = proxy !== undefined && sameEvmAddress(proxy, user?.polymarketProxyAddress);
  const known = usePredictionCashBalance(isOwn);
  const inOrders = (isOwn && !known.isError && parseNumeric(getVenueCashInOrders(known.data))) || 0;

  const evmAddress = walletInfo?.bnbAddress;
  const hyperliquid = useHyperliquidAssetRouter(evmAddress, { enabled: !isPolymarket });

  const hasFailed = isPolymarket ? polymarket.isError : hyperliquid.isError;
  const isAppActive = useIsAppActive();
  const readAgain = useEffectEvent(() => {
    if (isPolymarket) void polymarket.refetch({ cancelRefetch: false });
    else void hyperliquid.invalidateHyperliquidCash();
  });
  useEffect(() => {
    if (!hasFailed || !isAppActive) return;
    const clock = setInterval(() => readAgain(), READ_AGAIN_MS);
    return () => clearInterval(clock);
  }, [hasFailed, isAppActive]);

  if (isPolymarket) {
    const isUnknown = proxy !== undefined && (polymarket.data === undefined || polymarket.isError);
    const trading = polymarket.data ?? 0;
    return {
      trading,
      free: Math.max(0, (toUnits(trading) - toUnits(inOrders)) / toUnits(1)),
      isLoading: polymarket.isLoading && (isEnabled || Boolean(proxyAddress)),
      isUnknown,
      hasFailed: isUnknown && polymarket.isFetched,
    };
  }
  const { cashState, isLoading, isError, isFetched } = hyperliquid;
  const isUnknown = Boolean(evmAddress) && (cashState === undefined || isError);
  const trading = cashState?.predictionCash ?? 0;
  return {
    trading,
    free: trading,
    isLoading,
    isUnknown,
    hasFailed: isUnknown && isFetched,
  };
}

const toUnits = (dollars: number): number => Math.round(dollars * 10 ** POLYGON_STABLECOIN_DECIMALS);

/** Each token is asked for by itself: read together, one that fails would count as 0. */
async function readProxyCash(proxy: string, includeLegacyUsdce: boolean): Promise<number> {
  const [{ polygonService }, { readTokenBalance }] = await Promise.all([
    import('@/core/chains/evm/PolygonService'),
    import('@/core/chains/evm/abi'),
  ]);
  const tokens = [POLYMARKET_PUSD_ADDRESS, ...(includeLegacyUsdce ? [POLYGON_USDC_ADDRESS] : [])];
  const balances = await Promise.all(
    tokens.map((token) => readTokenBalance(polygonService.getProvider(), proxy, token)),
  );
  const units = balances.reduce((sum, balance) => sum + balance, 0n);
  return Number(units) / 10 ** POLYGON_STABLECOIN_DECIMALS;
}
