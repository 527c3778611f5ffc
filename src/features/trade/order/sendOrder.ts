import { messageOf } from '@/core/errorMessage';
import { isRecord, readText } from '@/core/records';
import { collectErrorText } from '@/core/refusals';
import { showPredictionInfoToast } from '@/core/trading/notices/predictionToasts';
import { saysTooLittleHeld } from '@/core/trading/orders/errorReading';
import {
  BuyBalanceError,
  OrderInProgressError,
  OrderNotWantedError,
  OrderSubmissionUnknownError,
  PolymarketSafeMigrationRequiredError,
  TradingSetupRequiredError,
} from '@/core/trading/orders/orderErrors';
import { describeNothingTraded } from '@/core/trading/orders/placed/tellOrderEnd';
import {
  getOrderOutcome,
  type UnifiedOrderRequest,
  type UnifiedOrderResult,
} from '@/core/trading/orders/unifiedOrder';
import { isMPCAuthExpiredError } from '@/core/wallet/mpcErrors';
import { t } from '@/ui/language';
import { refetchAfterOrder } from './afterOrder';
import { watchForGivingUp } from './givenUpOrder';
import type { TradeVisit } from './useTradeSurface';

/** Nothing was traded: say so, and stay open. */
export interface OrderFailure {
  kind: 'failed';
  error: unknown;
  /** The failure's own words, where it has any. */
  message?: string;
  detail?: string;
  cause: 'liquidity' | 'balance' | 'other';
}

/**
 * - `accepted`: it traded, or rests in the book. Say so and close.
 * - `pending`: it may exist. The person has been told, and will hear how it ends, wherever they are. Close.
 * - `handed_over`: nothing was sent, and another flow has taken over. Close.
 * - `dropped`: the session has ended, or the person has closed the modal before the order left. Do nothing more.
 */
export type OrderEnd =
  | { kind: 'accepted'; outcome: 'filled' | 'partially_filled' | 'resting'; result: UnifiedOrderResult }
  | { kind: 'pending' | 'handed_over' | 'dropped' }
  | OrderFailure;

export interface OrderSender extends TradeVisit {
  placeOrder(request: UnifiedOrderRequest): Promise<UnifiedOrderResult>;
  /** Orders of a linked account tell of a lost answer themselves. */
  isLinked: boolean;
}

/** Places an order and says how it ended; never throws. After one that may have traded, the account is read again. */
export async function sendOrder(request: UnifiedOrderRequest, sender: OrderSender): Promise<OrderEnd> {
  const { placeOrder, owner, isOpen, isLinked } = sender;
  if (!owner.isCurrent()) return { kind: 'dropped' };
  let end: OrderEnd;
  let isTold = false;
  const givenUp = watchForGivingUp(sender);
  try {
    const sent = { ...request, isWanted: isOpen, onSubmissionStarted: givenUp.dismiss };
    end = readOrderAnswer(await placeOrder(sent), request);
  } catch (error) {
    end = readOrderError(error);
    isTold = isLinked;
    if (error instanceof OrderNotWantedError) givenUp.tell();
  } finally {
    givenUp.dismiss();
  }
  if (!owner.isCurrent() || givenUp.isTold()) return { kind: 'dropped' };
  if (end.kind === 'pending' && !isTold) showOrderPendingToast();
  if (end.kind === 'pending' || end.kind === 'accepted') refetchAfterOrder(owner);
  return end;
}

export function showOrderPendingToast(): void {
  const pending = t('trade.order.pending', 'Your order is pending. We are checking its status.');
  showPredictionInfoToast(pending, true);
}

function readOrderAnswer(result: UnifiedOrderResult, { strategy }: UnifiedOrderRequest): OrderEnd {
  const outcome = getOrderOutcome(result, strategy);
  if (outcome === 'pending') return { kind: 'pending' };
  if (outcome !== 'rejected' && outcome !== 'unfilled') return { kind: 'accepted', outcome, result };
  const isRejected = outcome === 'rejected';
  const message = isRejected
    ? t('trade.order.rejected', 'Order rejected')
    : t('trade.order.unfilled', 'Order not filled');
  return {
    kind: 'failed',
    error: new Error(message),
    message,
    detail: describeNothingTraded(),
    cause: isRejected ? 'other' : 'liquidity',
  };
}

const NO_LIQUIDITY = /no match|not matched|insufficient liquidity|cannot fill/i;

/** What a thrown error means for the modal. */
export function readOrderError(error: unknown): OrderEnd {
  if (error instanceof OrderSubmissionUnknownError) return { kind: 'pending' };
  if (error instanceof TradingSetupRequiredError || error instanceof PolymarketSafeMigrationRequiredError) {
    return { kind: 'handed_over' };
  }
  if (isMPCAuthExpiredError(error) || error instanceof OrderNotWantedError) return { kind: 'dropped' };
  const message = error instanceof Error ? messageOf(error) : undefined;
  const ownDetail = error instanceof OrderInProgressError ? error.detail : undefined;
  const detail = error instanceof Error ? ownDetail : readDetail(error);
  const text = `${message ?? ''} ${detail ?? ''}`;
  const isShort =
    error instanceof BuyBalanceError ? error.isShort : saysTooLittleHeld(collectErrorText(error));
  const cause = isShort ? 'balance' : NO_LIQUIDITY.test(text) ? 'liquidity' : 'other';
  return { kind: 'failed', error, message, detail, cause };
}

function readDetail(error: unknown): string | undefined {
  if (!isRecord(error)) return undefined;
  const { data } = error;
  return readText(isRecord(data) && data.error) ?? readText(error.error) ?? readText(error.message);
}
