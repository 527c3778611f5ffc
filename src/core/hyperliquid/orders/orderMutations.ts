/** The write path for orders. The unlocked agent signs each action, and each is sent once. */
import type { ExchangeClient } from '@nktkas/hyperliquid';
import type {
  CancelParameters,
  ModifyParameters,
  OrderParameters,
  OrderSuccessResponse,
  UpdateLeverageParameters,
} from '@nktkas/hyperliquid/api/exchange';
import { type QueryClient, useMutation, useQueryClient } from '@tanstack/react-query';
import { isRecord } from '@/core/records';
import { maybeRequestReview } from '@/core/reviewPrompt';
import { type Translate, translate } from '@/core/translate';
import { getAgentExchangeClient } from '../agentSlot';
import { fetchBuilderConfig, getBuilderParam } from '../approvals/builderConfig';
import { noteSigner } from '../secure/signerGuard';
import { awaitVerdict } from '../secure/unknownOutcome';
import type { MaybeUser } from '../userState/keys';
import { type HyperliquidScope, refreshHyperliquidScopes } from '../userState/refreshScopes';

interface OrderMutationOptions {
  /** The owner for whom the agent is unlocked. */
  user: MaybeUser;
  refreshScopes?: readonly HyperliquidScope[];
  t?: Translate;
}

interface OrderRequest extends Pick<OrderParameters, 'orders' | 'grouping'> {
  /** In milliseconds. What reaches the exchange later is refused. */
  expiresAfter?: number;
  /** Called at the last moment before it leaves. When it throws, nothing is sent. */
  onLeaving?: () => void;
}

type OrderResponse = OrderSuccessResponse['response'];

export type HyperliquidOrderResult =
  { success: true; data: OrderResponse } | { success: false; data: OrderResponse; error: string };

/** The refusals among an answer's statuses, one to a line. */
export function getOrderResponseError(response: unknown): string | undefined {
  const statuses = isRecord(response) && isRecord(response.data) ? response.data.statuses : undefined;
  if (!Array.isArray(statuses)) return undefined;
  const errors = statuses.map((status) => (isRecord(status) ? String(status.error ?? '') : ''));
  return errors.filter(Boolean).join('\n') || undefined;
}

export const refreshHyperliquidMutationScopes = (
  queryClient: QueryClient,
  { user, scopes }: { user: MaybeUser; scopes: readonly HyperliquidScope[] },
): Promise<void> => refreshHyperliquidScopes({ queryClient, user, scopes });

/** Sends one action as the agent and gives the answer's `response`. */
type Send = <Response>(
  action: (agent: ExchangeClient) => Promise<{ response: Response }>,
) => Promise<Response>;

type Write<Request, Result> = (request: Request, send: Send) => Promise<Result>;

async function writeAsAgent<Result>(
  queryClient: QueryClient,
  { user, refreshScopes = [], t = translate }: OrderMutationOptions,
  write: (send: Send) => Promise<Result>,
): Promise<Result> {
  const agent = getAgentExchangeClient(user);
  if (!agent) {
    throw new Error(t('hyperliquid.orders.noAgent', 'Trading not enabled. Please set up your agent first.'));
  }
  const work = noteSigner();
  try {
    return await write(async (action) => {
      work.assertCurrent();
      return (await work.settle(awaitVerdict(action(agent)))).response;
    });
  } finally {
    // Also after an error: only the answer may have been lost, or one order of several refused.
    if (work.isCurrent()) void refreshHyperliquidMutationScopes(queryClient, { user, scopes: refreshScopes });
  }
}

function useAgentMutation<Request, Result>(
  write: Write<Request, Result>,
  defaultScopes: readonly HyperliquidScope[],
  { refreshScopes = defaultScopes, ...options }: OrderMutationOptions,
) {
  const queryClient = useQueryClient();
  return useMutation({
    mutationFn: (request: Request) =>
      writeAsAgent(queryClient, { ...options, refreshScopes }, (send) => write(request, send)),
  });
}

async function placeOrders(
  { orders, grouping = 'na', onLeaving, ...options }: OrderRequest,
  send: Send,
): Promise<HyperliquidOrderResult> {
  const builder = getBuilderParam(await fetchBuilderConfig());
  onLeaving?.();
  const data = await send((agent) => agent.order({ orders, grouping, builder }, options));
  const error = getOrderResponseError(data);
  if (error) return { success: false, data, error };
  void maybeRequestReview();
  return { success: true, data };
}

const cancel = (request: CancelParameters, send: Send) => send((agent) => agent.cancel(request));
const modify = (request: ModifyParameters, send: Send) => send((agent) => agent.modify(request));
const updateLeverage = (request: UpdateLeverageParameters, send: Send) =>
  send((agent) => agent.updateLeverage(request));

/**
 * Places orders as they are given: the caller rounds (`rounding.ts`). A `HyperliquidOutcomeUnknownError` from any of
 * these hooks is no failure: the action may have been done.
 */
export function useOrder(options: OrderMutationOptions) {
  return useAgentMutation(placeOrders, ['perps', 'spot', 'activity'], options);
}

export function useCancel(options: OrderMutationOptions) {
  return useAgentMutation(cancel, ['activity'], options);
}

export function useModify(options: OrderMutationOptions) {
  return useAgentMutation(modify, ['activity'], options);
}

export function useUpdateLeverage(options: OrderMutationOptions) {
  return useAgentMutation(updateLeverage, ['perps'], options);
}
