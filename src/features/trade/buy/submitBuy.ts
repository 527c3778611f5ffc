import { captureHandledError, track, trackFlowStep } from '@/core/analytics';
import { useAuthStore } from '@/core/auth/authStore';
import type { PolymarketRewardPreview } from '@/core/markets/rewards/rewardPreview';
import { runLater } from '@/core/session/owner';
import {
  getPredictionExecutionErrorCode,
  getPredictionExecutionFailureToast,
} from '@/core/trading/notices/executionErrors';
import { showPredictionErrorToast, showPredictionInfoToast } from '@/core/trading/notices/predictionToasts';
import type { UnifiedOrderResult } from '@/core/trading/orders/unifiedOrder';
import type { usePredictionPurchase } from '@/core/trading/purchases/usePredictionPurchase';
import { isPredictionSelfExcluded, tellPredictionSelfExclusion } from '@/core/trading/selfExclusion';
import { openExecutionThesisComposer } from '@/frame/routes/thesisSessions';
import { t } from '@/ui/language';
import { tellAcceptedOrder } from '../notices/tellAcceptedOrder';
import { refetchAfterOrder, tellOrderRewards } from '../order/afterOrder';
import { watchForGivingUp } from '../order/givenUpOrder';
import type { OrderMode } from '../order/orderControls';
import { resolveOutcomeIndex } from '../order/outcomeIndex';
import {
  type OrderFailure,
  type OrderSender,
  readOrderError,
  sendOrder,
  showOrderPendingToast,
} from '../order/sendOrder';
import type { PredictionBuyInputActionPayload } from '../predictionBuy';
import type { BuySideOption } from './buySides';
import type { BuyOrder } from './pricing/buyOrder';
import { openDepositAfterClose } from './topUp';

export const BUY_FLOW = 'prediction_buy';
export const VENUE_NAME = 'Polymarket';

/** What the modal adds to a slide, for the notice of a purchase and for the thesis. */
export interface BuySubmissionContext {
  /** The switch for sharing a thesis. */
  enabled: boolean;
  marketTitle: string;
  marketImageUrl?: string;
  outcomeLabel: string;
}

/** The screen as it stood when the slide ended. */
export interface Buy extends OrderSender {
  platform: string;
  conditionId?: string;
  socialAttribution?: PredictionBuyInputActionPayload['socialAttribution'];
  bought: BuySideOption;
  mode: OrderMode;
  order: BuyOrder;
  isPriceSuggested: boolean;
  /** From `describeFeeRoom`. */
  feeRoom?: string | undefined;
  minOrderSize: number;
  canOpenPositions: boolean;
  /** Given when the buy is a one-click purchase. */
  purchase?: ReturnType<typeof usePredictionPurchase>;
  rewardPreview: PolymarketRewardPreview;
  userRewardLabel?: string;
  context?: BuySubmissionContext;
  /** Opens this entry anew, once the modal is gone. */
  openAgain(): void;
  close(): void;
}

const THESIS_DELAY_MS = 250;

/** Sends the buy, tells how it went, and closes the modal unless it can be tried again. Never throws. */
export async function submitBuy(buy: Buy): Promise<void> {
  const isPolymarket = buy.platform === 'polymarket';
  // Some callers show the modal without asking its open rules.
  if (!buy.canOpenPositions || (isPolymarket && isPredictionSelfExcluded(useAuthStore.getState().user))) {
    return showPredictionInfoToast(tellPredictionSelfExclusion(t));
  }
  if (!buy.bought.tokenId || !(buy.order.amount > 0)) return;
  void trackFlowStep(BUY_FLOW, 'submitted', describe(buy));
  if (isPolymarket && !buy.conditionId) {
    void track('flow_failed', { flow: BUY_FLOW, step: 'metadata', reason: 'missing_market_metadata' });
    return showPredictionErrorToast(
      t('trade.buy.missingMetadata', 'Missing market metadata. Please reopen the market and try again.'),
    );
  }
  return buy.purchase ? buyByPurchase(buy, buy.purchase) : buyByOrder(buy);
}

const describe = ({ platform, bought, mode, conditionId, order }: Buy) => ({
  platform,
  side: bought.side,
  mode,
  market_id: conditionId ?? bought.tokenId,
  amount_usd: order.amount,
});

/** Once the backend has the purchase, its own notice tells the progress and the result. */
async function buyByPurchase(buy: Buy, purchase: NonNullable<Buy['purchase']>): Promise<void> {
  const { context, owner, isOpen } = buy;
  const givenUp = watchForGivingUp(buy, purchase.isOutcomeOpen);
  try {
    if (!purchase.quote) {
      throw new Error(
        t('trade.buy.noCombinedCash', 'Combined Cash is unavailable. Refresh the quote and try again.'),
      );
    }
    await purchase.execute(
      context && { ...context, shareAfterFill: context.enabled, openAgain: buy.openAgain },
    );
    if (owner.isCurrent()) buy.close();
  } catch (error) {
    if (!owner.isCurrent()) return;
    const end = purchase.isOutcomeOpen() ? { kind: 'pending' as const } : readOrderError(error);
    if (end.kind === 'failed' && !isOpen()) return givenUp.tell();
    if (end.kind === 'failed') return tellFailure(buy, end);
    if (end.kind === 'pending') {
      showOrderPendingToast();
      refetchAfterOrder(owner);
    }
    if (end.kind !== 'dropped') buy.close();
  } finally {
    givenUp.dismiss();
  }
}

async function buyByOrder(buy: Buy): Promise<void> {
  const { platform, conditionId, bought, order, minOrderSize, socialAttribution } = buy;
  const isLimit = buy.mode === 'limit';
  const isPolymarket = platform === 'polymarket';
  if (!(order.price > 0 && order.size > 0)) return showCouldNotFill();
  if (isLimit && order.size < minOrderSize) {
    return showPredictionErrorToast(
      t('sheets.predictionBuy.errors.belowMinSize', 'Minimum order size is {{min}} shares', {
        min: String(minOrderSize),
      }),
    );
  }
  let outcomeIndex: number | undefined;
  const end = await sendOrder(
    {
      marketId: (isPolymarket && conditionId) || bought.tokenId,
      conditionId,
      outcomeTokenId: bought.tokenId,
      side: 0,
      async findOutcomeIndex() {
        outcomeIndex = await resolveOutcomeIndex({ ...bought, conditionId });
        return outcomeIndex;
      },
      size: order.size,
      price: order.price,
      strategy: isLimit ? 'LIMIT' : 'MARKET',
      isPriceSuggested: buy.isPriceSuggested,
      socialAttribution,
    },
    buy,
  );
  if (end.kind === 'failed') return tellFailure(buy, end);
  if (end.kind !== 'dropped') buy.close();
  if (end.kind !== 'accepted') return;

  const { orderId, orderHash } = end.result;
  tellAcceptedOrder(
    {
      isBuy: true,
      outcomeLabel: bought.outcomeName,
      marketTitle: buy.context?.marketTitle,
      mode: buy.mode,
      isLinked: buy.isLinked,
      submitted: t('sheets.predictionBuy.tradeSubmitted', 'Buy order submitted'),
    },
    end,
  );
  void track('flow_submitted', { flow: BUY_FLOW, outcome: 'submitted', ...describe(buy) });
  if (!isPolymarket) return;
  if (isLimit) tellOrderRewards(buy.owner, orderId || orderHash, buy.rewardPreview, buy.userRewardLabel);
  if (end.outcome !== 'resting') offerThesis(buy, end.result, outcomeIndex);
}

function offerThesis(buy: Buy, result: UnifiedOrderResult, outcomeIndex: number | undefined): void {
  const { orderId, orderHash, fillReceipt } = result;
  const { context, conditionId, order } = buy;
  if (!context?.enabled || !conditionId || !(orderId || orderHash) || outcomeIndex === undefined) return;
  const isYes = outcomeIndex === 0;
  runLater(buy.owner, THESIS_DELAY_MS, () =>
    openExecutionThesisComposer({
      orderId,
      orderHash,
      optimistic: {
        market: { conditionId, title: context.marketTitle, imageUrl: context.marketImageUrl },
        thesis: {
          type: isYes ? 'leaning_yes' : 'leaning_no',
          label: isYes ? 'Leaning Yes' : 'Leaning No',
          outcomeLabel: context.outcomeLabel,
          entryPrice: fillReceipt?.averagePrice ?? order.expectedPrice,
        },
      },
    }),
  );
}

const couldNotFill = () => t('sheets.predictionBuy.errors.couldNotFill', 'Your order could not be filled');

function showCouldNotFill(): void {
  showPredictionErrorToast(
    couldNotFill(),
    t(
      'sheets.predictionBuy.errors.notEnoughLiquidity',
      'Not enough shares are on offer at this price. Try a smaller amount or a limit order.',
    ),
  );
}

function tellFailure(buy: Buy, failure: OrderFailure): void {
  const { platform, mode, purchase } = buy;
  const { error, detail, cause } = failure;
  const message = failure.message ?? t('sheets.predictionBuy.errors.orderFailed', 'Order failed');
  const report = { flow: BUY_FLOW, step: 'submit', platform, amount_usd: buy.order.amount };
  if (cause === 'balance') {
    void track('flow_failed', { ...report, reason: 'insufficient_balance' });
    // What opens next only says where cash comes from.
    showPredictionErrorToast(t('trade.buy.shortOfCash', 'Not enough cash. Nothing was bought.'), buy.feeRoom);
    if (buy.feeRoom) return;
    buy.close();
    openDepositAfterClose(buy.owner, platform);
  } else if (purchase) {
    captureHandledError(error, {
      location: 'prediction.buy.execute',
      level: 'warning',
      deduplicate: true,
      tags: {
        feature: 'prediction',
        flow: BUY_FLOW,
        platform,
        error_code: getPredictionExecutionErrorCode(error),
      },
      context: {
        amountUsd: buy.order.amount,
        buyMode: mode,
        conditionId: buy.conditionId,
        hasPreparedQuote: purchase.quote !== undefined,
      },
    });
    purchase.refreshQuote();
    const advice = getPredictionExecutionFailureToast(error, VENUE_NAME, t);
    showPredictionErrorToast(advice.title, advice.detail);
  } else {
    const isUnfilled = cause === 'liquidity' && mode === 'market';
    void track('flow_failed', { ...report, mode, reason: isUnfilled ? couldNotFill() : message });
    if (isUnfilled) showCouldNotFill();
    else showPredictionErrorToast(message, detail);
  }
}
