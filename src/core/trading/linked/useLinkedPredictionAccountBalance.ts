import { useQuery } from '@tanstack/react-query';
import { formatRawAmount } from '@/core/chains/decimalAmounts';
import { POLYGON_STABLECOIN_DECIMALS } from '@/core/chains/polygonTokens';
import type { LinkedPredictionAccount } from './linkedAccountRecords';
import { useLinkedPredictionPortfolioAccount, useLinkedPredictionTradingAccount } from './linkedAccountStore';

interface LinkedAccountBalance {
  /** Decimal text. */
  pusd: string;
  usdce: string;
  /** Base units. */
  pusdRaw: string;
  usdceRaw: string;
}

async function readBalance(funderAddress: string | undefined): Promise<LinkedAccountBalance> {
  if (!funderAddress) throw new Error('Linked account missing');
  const { polygonService } = await import('@/core/chains/evm/PolygonService');
  const { pusd, usdce } = await polygonService.getCashBalances(funderAddress);
  return {
    pusd: formatRawAmount(pusd, POLYGON_STABLECOIN_DECIMALS),
    usdce: formatRawAmount(usdce, POLYGON_STABLECOIN_DECIMALS),
    pusdRaw: String(pusd),
    usdceRaw: String(usdce),
  };
}

/** The cash of this account, read from the chain. */
export function useBalanceOfLinkedAccount(account: LinkedPredictionAccount | null, enabled = true) {
  const { data, isLoading, isFetched, error, refetch } = useQuery({
    queryKey: ['linked-prediction-account-balance', account?.accountId, account?.funderAddress],
    queryFn: () => readBalance(account?.funderAddress),
    enabled: enabled && Boolean(account?.funderAddress),
    staleTime: 15_000,
    refetchInterval: 20_000,
    refetchIntervalInBackground: false,
  });
  return {
    account,
    balance: data?.pusd,
    legacyBalance: data?.usdce,
    isBalanceLoaded: data !== undefined,
    isLoading,
    isFetched,
    error,
    refetch,
  };
}

/** The cash of the linked account that trades, or of the one that the portfolio shows. */
export function useLinkedPredictionAccountBalance({
  scope = 'portfolio',
  enabled = true,
}: {
  scope?: 'trading' | 'portfolio';
  enabled?: boolean;
} = {}) {
  const trading = useLinkedPredictionTradingAccount();
  const shown = useLinkedPredictionPortfolioAccount();
  return useBalanceOfLinkedAccount(scope === 'trading' ? trading : shown, enabled);
}
