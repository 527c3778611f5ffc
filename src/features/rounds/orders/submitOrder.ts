import { isRecord, readText } from '@/core/records';
import { serverNow } from '@/core/serverClock';
import { noteOwner } from '@/core/session/owner';
import { toasts } from '@/core/toasts';
import { isAmbiguousSubmitTransportError } from '@/core/trading/orders/errorReading';
import { OrderSubmissionUnknownError } from '@/core/trading/orders/orderErrors';
import { isOnScreen, tellOnlyEnd } from '@/core/trading/orders/ordersOnScreen';
import { leaveOrderOpen } from '@/core/trading/orders/placed/followOrders';
import { describeNothingTraded } from '@/core/trading/orders/placed/tellOrderEnd';
import type {
  FillReceipt,
  OrderSubmission,
  UnifiedOrderRequest,
  UnifiedOrderResult,
} from '@/core/trading/orders/unifiedOrder';
import { PredictionSelfExcludedError } from '@/core/trading/selfExclusion';
import { readOrderError } from '@/features/trade/order/sendOrder';
import { t } from '@/ui/language';
import { readFill } from './fills';
import { readOrderStanding } from './orderStanding';
import { type PendingUpOrDownOrder, savePendingUpOrDownOrder, startPendingPeriod } from './pendingOrder';
import { dropPendingOrder, keepPendingOrder, settleOrder, useRoundTradeStore } from './roundTradeStore';

/** What is known of an order at the tap. */
type OrderDraft = Omit<
  PendingUpOrDownOrder,
  'personId' | 'idempotencyKey' | 'orderId' | 'submittedAt' | 'deadlineAt'
>;

type Send = (
  tracking: Required<Pick<UnifiedOrderRequest, 'idempotencyKey' | 'onSubmissionStarted'>>,
) => Promise<UnifiedOrderResult>;

/**
 * Sends one order and follows it until its outcome is known or left open; never throws. Once the order may have left,
 * only the venue's own refusal makes it a failure. `feeRoom` says how much could be bet, if cash is what it lacks.
 */
export async function submitRoundOrder(draft: OrderDraft, send: Send, feeRoom?: string): Promise<void> {
  const owner = noteOwner();
  const { getState, setState } = useRoundTradeStore;
  if (getState().submitting) return;
  setState({ submitting: draft.action, result: null });
  const idempotencyKey = createOrderKey(draft.action);
  const toPending = (submission: OrderSubmission): PendingUpOrDownOrder => ({
    ...draft,
    ...submission,
    ...startPendingPeriod(),
    personId: owner.subject ?? '',
  });
  let saved: PendingUpOrDownOrder | undefined;
  async function onSubmissionStarted(submission: OrderSubmission): Promise<void> {
    const pending = toPending(submission);
    await savePendingUpOrDownOrder(pending);
    owner.assertCurrent();
    tellOnlyEnd(submission.orderId);
    saved = pending;
    setState({ pending });
  }
  /** Unless the person has lifted the block while the answer was on its way. */
  function keepOpen(pending: PendingUpOrDownOrder): void {
    if (saved && !getState().pending) return;
    keepPendingOrder(pending);
    followOnceLeft(pending);
  }

  try {
    const answer = await send({ idempotencyKey, onSubmissionStarted });
    if (!owner.isCurrent()) return;
    const orderId = answer.orderHash || answer.orderId;
    const pending = { ...(saved ?? toPending({ orderId, idempotencyKey })), orderId };
    const standing = readOrderStanding(answer);
    if (standing.stage === 'failed') return fail(draft);
    if (standing.fillReceipt) settleOrder(pending, standing.fillReceipt);
    else keepOpen(pending);
    tellReceipt(draft, standing.fillReceipt);
  } catch (error) {
    if (!owner.isCurrent()) return;
    if (mayExist(error, saved !== undefined)) {
      const orderId = (isRecord(error) && readText(error.orderId)) || '';
      keepOpen(saved ?? toPending({ orderId, idempotencyKey }));
    } else {
      fail(draft, error, feeRoom);
    }
  } finally {
    if (owner.isCurrent()) setState({ submitting: null });
  }
}

/** Whoever leaves the round hears all the same how it ended, also when only the amount of a fill is missing. */
function followOnceLeft(pending: PendingUpOrDownOrder): void {
  const { orderId, accountId, action, conditionId: marketId, tokenId, requestedShares: size } = pending;
  if (!orderId) return;
  const side = action === 'SELL' ? 1 : 0;
  const price = size > 0 ? pending.amount / size : 0;
  const order = { orderId, accountId, marketId, tokenId, side, size, price, strategy: 'MARKET' } as const;
  leaveOrderOpen({ ...order, platform: 'polymarket', sentAt: serverNow() });
}

/** One for each tap. */
function createOrderKey(action: OrderDraft['action']): string {
  const chance = Math.random().toString(36).slice(2, 11);
  return `${action === 'SELL' ? 'updown-sell' : 'updown'}-${Date.now().toString(36)}-${chance}`;
}

function mayExist(error: unknown, hasLeft: boolean): boolean {
  if (error instanceof OrderSubmissionUnknownError) return true;
  const isRefusal = error instanceof PredictionSelfExcludedError || readOrderError(error).kind !== 'failed';
  return hasLeft && !isRefusal && isAmbiguousSubmitTransportError(error);
}

function fail({ slug, action, side, baselinePosition }: OrderDraft, error?: unknown, feeRoom?: string): void {
  dropPendingOrder();
  const end = readOrderError(error);
  // Otherwise another flow has taken over, and tells what is missing.
  if (end.kind !== 'failed') return;
  // Without words of its own, a failure on the way is no refusal by the venue.
  const reason =
    (end.cause === 'balance' && feeRoom) ||
    (end.message ?? end.detail ?? (error === undefined ? undefined : describeNothingTraded()));
  const position = baselinePosition ?? null;
  useRoundTradeStore.setState({ result: { slug, action, side, position, failed: true, reason } });
  if (isOnScreen(slug)) return;
  // Whoever has left the round takes their order for placed.
  const title =
    action === 'SELL'
      ? t('upOrDown.receipt.notSold', 'Nothing was sold')
      : t('upOrDown.receipt.notBought', 'No bet was placed');
  toasts.error(title, { description: reason });
}

/** What an order has come to, in passing. Without a receipt it is still open. */
function tellReceipt({ action }: Pick<OrderDraft, 'action'>, receipt: FillReceipt | undefined): void {
  const isSale = action === 'SELL';
  if (readFill(receipt)) {
    toasts.success(
      isSale
        ? t('sheets.predictionSell.tradeSubmitted', 'Sell order submitted')
        : t('prediction.upOrDown.toastBetPlaced', 'Bet placed'),
    );
  } else if (receipt) {
    toasts.info(
      isSale
        ? t('upOrDown.receipt.noBuyers', 'There was no buyer. You keep your shares.')
        : t('upOrDown.trade.unfilled', 'No fill within your slippage. Nothing was spent.'),
    );
  } else if (!isSale) {
    const reconciling = t('upOrDown.trade.reconciling', 'Order submitted. Reconciling the actual fill…');
    toasts.info(reconciling, { isInterim: true });
  }
}
