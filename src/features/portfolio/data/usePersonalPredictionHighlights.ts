import { useQuery } from '@tanstack/react-query';
import { useAuth } from '@/core/auth/AuthProvider';
import { getPredictionsClient } from '@/core/predictions/predictionsClient';
import { useTraderHighlights } from '@/features/traders/highlights/useTraderHighlights';

/** In lower case, or undefined for what is no address. */
function readAddress(text: string | null | undefined): string | undefined {
  const address = text?.trim().toLowerCase() ?? '';
  return /^0x[\da-f]{40}$/.test(address) ? address : undefined;
}

/** The signed-in person's own best and worst calls. */
export function usePersonalPredictionHighlights({ limit = 1, enabled = true } = {}) {
  const { user } = useAuth();
  const userId = user?.id;
  const known = readAddress(user?.polymarketProxyAddress);
  // A profile can be older than the account.
  const setup = useQuery({
    queryKey: ['prediction', 'setup-status', 'polymarket', userId],
    queryFn: () => getPredictionsClient().getSetupStatus('polymarket'),
    enabled: enabled && Boolean(userId) && !known,
    staleTime: 600_000,
    gcTime: 1_800_000,
    retry: 1,
  });
  const address = known ?? readAddress(setup.data?.proxyAddress);
  const highlights = useTraderHighlights(enabled ? address : undefined, limit);
  return { ...highlights, address, isAddressLoading: setup.isLoading };
}
