import { useQuery } from '@tanstack/react-query';
import { useAuthStore } from '@/core/auth/authStore';
import { KeptPredictionCash } from '@/core/predictions/accounts/positionsAndCash';
import { getPredictionsClient } from '@/core/predictions/predictionsClient';
import { cutAmounts } from '@/core/predictions/transport/textForms';
import { useIsAppActive } from '@/core/sdk/useIsAppActive';
import { useIsAuthenticated } from '@/core/session';
import { createPersistedReadCache } from '@/core/stores/persistedReadCache';

const lastGoodCash = createPersistedReadCache({
  storageKey: 'prediction.cash.v1',
  maxAge: 24 * 60 * 60 * 1000,
  maxEntries: 4,
});

/**
 * What the person can spend from both pockets together. The last good answer shows at once after a restart.
 * Invalidate `['prediction-cash']` when money has moved.
 */
export function usePredictionCashBalance(enabled: boolean, poll = enabled) {
  const userId = useAuthStore(({ user }) => user?.id);
  const wallet = useAuthStore(({ user }) => user?.bnbWallet?.toLowerCase());
  const isAuthenticated = useIsAuthenticated();
  const isAppActive = useIsAppActive();
  const queryKey = ['prediction-cash', userId, wallet] as const;
  return useQuery({
    queryKey,
    queryFn: ({ signal }) =>
      lastGoodCash.fetch(queryKey, async () =>
        cutAmounts(await getPredictionsClient().getPredictionCash({ signal })),
      ),
    ...lastGoodCash.initialData(queryKey, KeptPredictionCash),
    enabled: enabled && isAuthenticated && isAppActive && userId !== undefined && Boolean(wallet),
    // What is from before the start is read again at once.
    staleTime: ({ state }) => (state.dataUpdateCount > 0 ? 5000 : 0),
    refetchInterval: enabled && poll ? 20_000 : false,
    gcTime: 60_000,
    retry: false,
  });
}
