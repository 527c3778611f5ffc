import type { OrderBody, PreparedOrder } from '@/core/predictions/trading/orders';
import { serverNow } from '@/core/serverClock';
import type { UnifiedOrderRequest } from './unifiedOrder';

/** What a preview and a preparation are asked with. */
export function toOrderBody(request: UnifiedOrderRequest): OrderBody {
  const { marketId, side, size, price, strategy, usdcAmount, outcomeIndex, orderType } = request;
  return {
    marketId,
    side,
    size,
    price,
    strategy,
    ...(usdcAmount !== undefined && { usdcAmount }),
    ...(outcomeIndex !== undefined && { outcomeIndex }),
    ...(orderType && { orderType }),
  };
}

/** A preparation that came with a preview, kept for the order that follows it. */
interface HeldPreparedPreview {
  key: string;
  quoteId: string;
  quotedAtMs: number;
  expiresAtMs: number;
  preparedOrder: PreparedOrder;
}

export function createPreparedOrderPreviewKey(request: UnifiedOrderRequest): string {
  const { marketId, side, outcomeIndex, size, price, usdcAmount, strategy, slippageBps, orderType } = request;
  // What is absent is written as null.
  return JSON.stringify([
    marketId,
    side,
    outcomeIndex,
    size,
    price,
    usdcAmount,
    strategy,
    slippageBps,
    orderType,
  ]);
}

/** The held preparation, if it is for this very order and quote and has not expired. */
export function getUsablePreparedOrderPreview(
  held: HeldPreparedPreview | null | undefined,
  request: UnifiedOrderRequest,
  quoteId: string | undefined,
  now = serverNow(),
): PreparedOrder | null {
  if (!held || !quoteId || held.quoteId !== quoteId || held.expiresAtMs <= now) return null;
  return held.key === createPreparedOrderPreviewKey(request) ? held.preparedOrder : null;
}
