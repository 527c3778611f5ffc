import { useQuery } from '@tanstack/react-query';
import { useAuth } from '@/core/auth/AuthProvider';
import { holdFailure } from '@/core/query/readState';
import { useLinkedAccounts, useLinkedPredictionAccountStore } from '@/core/trading/linked/linkedAccountStore';

/**
 * Whether the person's linked accounts are known. The app lists them once it has set up the managed account, which can
 * take a while: somebody who looks at their money before that has them listed at once. Who had none the last time is
 * not kept waiting.
 */
export function useAccountListing({ enabled = true }: { enabled?: boolean } = {}) {
  const { user } = useAuth();
  const userId = user ? String(user.id) : undefined;
  const isListed = useLinkedAccounts().userId !== undefined;
  const hadNone = useLinkedPredictionAccountStore((state) => state.hadNone);
  const query = useQuery({
    queryKey: ['linked-prediction-accounts', userId],
    async queryFn() {
      if (userId === undefined) throw new Error('Nobody is signed in');
      const { loadLinkedAccounts } = await import('@/core/trading/linked/loadLinkedAccounts');
      await loadLinkedAccounts(userId);
      return true;
    },
    enabled: enabled && userId !== undefined && !isListed,
    staleTime: 0,
    refetchInterval: 20_000,
  });
  return { isKnown: isListed || hadNone, hasFailed: holdFailure(query).isError, refetch: query.refetch };
}
