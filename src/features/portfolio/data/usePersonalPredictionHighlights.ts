import { useQuery } from '@tanstack/react-query';
import { useAuth } from '@/core/auth/AuthProvider';
import { getPredictionsClient } from '@/core/predictions/predictionsClient';
import { retryOnce } from '@/core/query/queryClient';
import { useTraderHighlights } from '@/features/traders/highlights/useTraderHighlights';
import { readWalletAddress } from '@/features/traders/insights/walletAddress';

/** The signed-in person's own best and worst calls. */
export function usePersonalPredictionHighlights({ limit = 1, enabled = true } = {}) {
  const { user } = useAuth();
  const userId = user?.id;
  const known = readWalletAddress(user?.polymarketProxyAddress);
  // A profile can be older than the account.
  const setup = useQuery({
    queryKey: ['prediction', 'setup-status', 'polymarket', userId],
    queryFn: () => getPredictionsClient().getSetupStatus('polymarket'),
    enabled: enabled && Boolean(userId) && !known,
    staleTime: 600_000,
    gcTime: 1_800_000,
    retry: retryOnce,
  });
  const address = known ?? readWalletAddress(setup.data?.proxyAddress);
  const highlights = useTraderHighlights(enabled ? address : undefined, limit);
  return {
    ...highlights,
    address,
    isAddressLoading: setup.isLoading,
    hasFailed: highlights.data === undefined && (setup.isError || highlights.isError),
    retry: () => (address ? highlights : setup).refetch(),
  };
}
