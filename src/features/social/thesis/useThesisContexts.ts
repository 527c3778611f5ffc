import { type QueryKey, type UseQueryResult, useQuery } from '@tanstack/react-query';
import { retryOnce } from '@/core/query/queryClient';
import { useCancelWhenOff } from '@/core/query/useCancelWhenOff';
import type { ExecutionThesisContext, MarketThesisContext } from '@/core/social/records/thesisRecords';
import { requireSocialToken, socialApi, useSocialToken } from '@/core/social/socialClient';
import { socialQueryKeys } from '@/core/social/socialQueryKeys';

interface ContextOptions {
  enabled?: boolean;
}

/** How soon an order is asked about again that has not been confirmed yet. */
const PENDING_MS = 3000;

/** What the backend knows of an order that somebody wants to write about. */
export function useExecutionThesisContext(
  order: { orderId?: string; orderHash?: string },
  { enabled = true }: ContextOptions = {},
): UseQueryResult<ExecutionThesisContext> {
  const { viewerKey, isAuthor } = useAuthor();
  const orderId = order.orderId?.trim() ?? '';
  const orderHash = order.orderHash?.trim() ?? '';
  return useContextQuery({
    queryKey: socialQueryKeys.thesisExecution(viewerKey, orderId, orderHash),
    ask: (token, signal) => socialApi.getExecutionThesisContext(token, { orderId, orderHash }, signal),
    enabled: enabled && isAuthor && Boolean(orderId || orderHash),
    staleTime: 0,
    refetchInterval: ({ state }) => state.data?.state === 'pending' && PENDING_MS,
  });
}

/** The same for a market. */
export function useMarketThesisContext(
  market: { conditionId?: string; slug?: string; accountId?: string },
  { enabled = true }: ContextOptions = {},
): UseQueryResult<MarketThesisContext> {
  const { viewerKey, isAuthor } = useAuthor();
  const conditionId = market.conditionId?.trim() ?? '';
  const slug = market.slug?.trim() ?? '';
  const accountId = market.accountId?.trim() ?? '';
  return useContextQuery({
    queryKey: socialQueryKeys.thesisMarket(viewerKey, conditionId, slug, accountId),
    ask: (token, signal) => socialApi.getMarketThesisContext(token, { conditionId, slug, accountId }, signal),
    enabled: enabled && isAuthor && Boolean(conditionId || slug),
    staleTime: 10_000,
  });
}

/** Only people with an account write. */
function useAuthor() {
  const { hasToken, sdkReady, viewerKey } = useSocialToken();
  return { viewerKey, isAuthor: viewerKey !== 'guest' && sdkReady && hasToken };
}

interface ContextQuery<Context> {
  queryKey: QueryKey;
  ask: (token: string, signal: AbortSignal) => Promise<Context>;
  enabled: boolean;
  staleTime: number;
  refetchInterval?: (query: { state: { data?: Context } }) => number | false;
}

function useContextQuery<Context>({ ask, ...query }: ContextQuery<Context>): UseQueryResult<Context> {
  useCancelWhenOff(query.queryKey, query.enabled);
  return useQuery({
    ...query,
    queryFn: async ({ signal }) => ask(await requireSocialToken(), signal),
    gcTime: 300_000,
    retry: retryOnce,
  });
}
