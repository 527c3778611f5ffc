import { captureHandledError, track } from '@/core/analytics';
import { messageOf } from '@/core/errorMessage';
import type { useHyperliquidAssetRouter } from '@/core/hyperliquid/cash/useHyperliquidAssetRouter';
import { HyperliquidOutcomeUnknownError } from '@/core/hyperliquid/secure/unknownOutcome';
import { OwnerChangedError } from '@/core/session/owner';
import { getPredictionExecutionErrorMessage } from '@/core/trading/notices/executionErrors';
import { showPredictionErrorToast, showPredictionInfoToast } from '@/core/trading/notices/predictionToasts';
import { OrderNotWantedError } from '@/core/trading/orders/orderErrors';
import type { PurchaseDisplay } from '@/core/trading/purchases/purchaseAttempt';
import type { usePredictionPurchase } from '@/core/trading/purchases/usePredictionPurchase';
import { refetchAfterOrder } from '@/features/trade/order/afterOrder';
import { type GivenUpOrder, watchForGivingUp } from '@/features/trade/order/givenUpOrder';
import type { OrderMode } from '@/features/trade/order/orderControls';
import { showOrderPendingToast } from '@/features/trade/order/sendOrder';
import type { TradeVisit } from '@/features/trade/order/useTradeSurface';
import { t } from '@/ui/language';
import { HIP4_MIN_NOTIONAL_USD, type Hip4OrderRequest } from './hip4Order';
import { tellHip4Order } from './tellOrder';
import { type Hip4Tradability, isHip4HaltError } from './tradability';
import type { useHip4Trading } from './useHip4Trading';

/** The screen as it stood when the slide ended. */
interface Hip4Trade extends TradeVisit {
  selection: Pick<
    Hip4OrderRequest,
    'outcomeId' | 'outcomeSide' | 'isBuy' | 'middlePrice' | 'sdkOutcomeSlug' | 'isAtMarket'
  >;
  mode: OrderMode;
  amount: number;
  /** Whole. */
  shares: number;
  submitPrice: number;
  /** In dollars. */
  orderNotional: number;
  isBelowMinSize: boolean;
  tradability: Hip4Tradability;
  /** Given when the trade is a one-click purchase. */
  purchase?: ReturnType<typeof usePredictionPurchase>;
  /** What the notice of a purchase names, and that of an order whose screen has long closed. */
  display: Pick<PurchaseDisplay, 'marketTitle' | 'outcomeLabel'>;
  quoteAsset: string;
  /** Dollars that a buy needs in spot, as decimal text. */
  requiredQuote: string;
  ensureSpotQuoteBalance: ReturnType<typeof useHyperliquidAssetRouter>['ensureSpotQuoteBalance'];
  placeOrder: ReturnType<typeof useHip4Trading>['placeOrder'];
  /** Only for reports. */
  context: object;
  /** Remembers that the market has stopped, and reads its data again. */
  halted(): void;
  close(): void;
}

/** Sends the trade, tells how it went, and closes the screen unless it can be tried again. Never throws. */
export async function submitHip4Trade(trade: Hip4Trade): Promise<void> {
  const { owner, purchase } = trade;
  if (!(trade.amount > 0 && trade.shares > 0)) return;
  const obstacle = findObstacle(trade);
  if (obstacle) return showPredictionErrorToast(obstacle);
  const givenUp = watchForGivingUp(trade, purchase?.isOutcomeOpen);
  try {
    await (purchase ? buyByPurchase(trade, purchase) : tradeByOrder(trade, givenUp));
  } catch (error) {
    if (error instanceof OwnerChangedError || !owner.isCurrent() || givenUp.isTold()) return;
    const isHalted = isHip4HaltError(error);
    if (isHalted) trade.halted();
    reportFailure(error, trade, isHalted);
    showPredictionErrorToast(getPredictionExecutionErrorMessage(error));
  } finally {
    givenUp.dismiss();
  }
}

function findObstacle({ isBelowMinSize, mode, tradability }: Hip4Trade): string | undefined {
  if (isBelowMinSize) {
    return t('hip4.trade.minimum', 'Minimum order value is {{minimum}}.', {
      minimum: `$${HIP4_MIN_NOTIONAL_USD}`,
    });
  }
  const { canOpen, canPlaceMarket, canPlaceLimit, message } = tradability;
  const canPlace = mode === 'market' ? canPlaceMarket : canPlaceLimit;
  return canOpen && canPlace ? undefined : message;
}

/** Once the backend has the purchase, its own notice tells the progress and the result. */
async function buyByPurchase(trade: Hip4Trade, purchase: NonNullable<Hip4Trade['purchase']>): Promise<void> {
  const { owner, display, close } = trade;
  if (!purchase.quote) {
    throw new Error(t('hip4.trade.noQuote', 'Prediction execution quote is not ready'));
  }
  try {
    await owner.settle(purchase.execute({ ...display, enabled: false, shareAfterFill: false }));
  } catch (error) {
    owner.assertCurrent();
    if (!purchase.isOutcomeOpen()) throw error;
    showOrderPendingToast();
    refetchAfterOrder(owner);
  }
  close();
}

async function tradeByOrder(trade: Hip4Trade, givenUp: GivenUpOrder): Promise<void> {
  const { owner, isOpen, selection, mode, close } = trade;
  if (selection.isBuy && !(await prepareBalance(trade))) {
    return showPredictionInfoToast(
      t(
        'hip4.trade.moveUnknown',
        'Your cash may have been moved, but no order was sent. Check your balance and slide again.',
      ),
    );
  }
  // Whoever has signed in meanwhile has ordered nothing.
  owner.assertCurrent();
  const result = await trade.placeOrder({
    ...selection,
    ...trade.display,
    price: trade.submitPrice.toFixed(4),
    size: String(trade.shares),
    tif: mode === 'market' ? 'Ioc' : 'Gtc',
    onLeaving() {
      if (!isOpen()) throw new OrderNotWantedError();
      givenUp.dismiss();
    },
  });
  owner.assertCurrent();
  if (result.isGivenUp) givenUp.tell();
  if (givenUp.isTold()) return;
  if (!result.success) {
    if (isHip4HaltError(result.error)) trade.halted();
    showPredictionErrorToast(
      messageOf(result.error) ?? t('hip4.trade.failed', 'Order failed'),
      result.detail,
    );
    return;
  }
  void track('flow_submitted', {
    flow: 'hip4_trade',
    outcome: 'submitted',
    trade_action: selection.isBuy ? 'buy' : 'sell',
    market_id: selection.outcomeId,
    outcome_side: selection.outcomeSide,
    order_type: mode,
    amount_usd: trade.orderNotional,
  });
  tellHip4Order({ isBuy: selection.isBuy, shares: trade.shares, display: trade.display }, result);
  refetchAfterOrder(owner);
  close();
}

/**
 * False when nobody can say whether the cash was moved. The balances have been read again by then: a further slide
 * moves only what is still missing.
 */
async function prepareBalance({ owner, quoteAsset, requiredQuote, ensureSpotQuoteBalance }: Hip4Trade) {
  try {
    await owner.settle(ensureSpotQuoteBalance({ quoteAsset, amount: requiredQuote }));
    return true;
  } catch (error) {
    if (error instanceof HyperliquidOutcomeUnknownError) return false;
    throw error;
  }
}

function reportFailure(error: unknown, trade: Hip4Trade, halted: boolean): void {
  const { selection, mode, amount, shares, submitPrice, requiredQuote, tradability, context } = trade;
  captureHandledError(error, {
    location: 'hip4.useHip4BuySheet.handleBuy',
    level: halted ? 'warning' : 'error',
    tags: {
      feature: 'hip4',
      action: 'submit_sheet_order',
      outcome_side: selection.outcomeSide,
      order_side: selection.isBuy ? 'buy' : 'sell',
      order_type: mode,
      halted,
    },
    context: {
      outcomeId: selection.outcomeId,
      sdkOutcomeSlug: selection.sdkOutcomeSlug,
      quoteAsset: trade.quoteAsset,
      amount,
      shares,
      submitPrice,
      requiredQuote,
      tradability,
      ...context,
    },
  });
}
