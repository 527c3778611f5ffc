/*
 * Turns the state of a HIP-4 trade sheet into the one control at its foot: a bar that informs or
 * is pressed, or a slider that sends the order. The checks run from what is already under way,
 * through the market and the account, to the entry and its quote, and the first match returns.
 * Their order is therefore the behaviour: a case moved up hides those below it. No state is kept
 * here, and pressing or sliding calls back into the sheet or its host.
 */
import { reviewMoney, reviewUnits } from '@/core/trading/cash/reviewMoney';
import type { InputActionSwipeAction } from '@/features/trade/modal/modalConfig';
import { getQuoteRecovery } from '@/features/trade/order/feeRoom';
import { countShares } from '@/features/trade/sell/saleTexts';
import type { SwipeActionConfig } from '@/ui/keyboard/SwipeActionSlider';
import { t } from '@/ui/language';
import type { Hip4BuySheetState } from './useHip4BuySheet';

interface Hip4TradeActions {
  edit(): void;
  /** Leaves the screen for the one that adds cash. */
  fund(): void;
}

const VENUE_NAME = 'Hyperliquid';

/** The one thing that the person can do now: slide, press, or read why neither. The first case that applies wins. */
export function getHip4TradeAction(
  buy: Hip4BuySheetState,
  { edit, fund }: Hip4TradeActions,
  colors: { primary: string; down: string },
): InputActionSwipeAction {
  const { tradability, readiness, oneClickExecution: purchase } = buy;
  const isBuy = buy.tradeAction === 'buy';
  const accent = isBuy ? colors.primary : colors.down;
  /** A bar to press. Without an action it only tells. */
  const bar = (title: string, subtitle?: string, onPress?: () => void): InputActionSwipeAction => ({
    title,
    subtitle,
    onPress,
    showsKeypad: onPress === edit,
    disabled: !onPress,
    presentation: 'action',
    accent,
  });
  // Whether it can be slid depends on `buy.isDisabled` alone, also when it is shown while the
  // market loads.
  const slider = (subtitle?: string): SwipeActionConfig => ({
    title: getSlideTitle(isBuy, buy.buyMode === 'limit'),
    subtitle,
    disabled: buy.isDisabled,
    onConfirm: buy.handleBuy,
    presentation: 'swipe',
    accent,
  });

  // Comes before every other case and passes no action, so that a second order cannot be started
  // from here while the fate of the first is open.
  if (buy.isOutcomeUnknown) {
    return bar(
      t('hip4.trade.checkingOrder', 'Checking your order…'),
      t('hip4.trade.answerLost', 'Its answer was lost. Nothing is sent until we know.'),
    );
  }
  if (buy.isPlacingOrder) {
    return bar(
      buy.placedAction === 'buy' ? t('trade.buy.buying', 'Buying…') : t('hip4.trade.selling', 'Selling…'),
    );
  }
  if (purchase.enabled && purchase.isProcessing) {
    return bar(
      purchase.intent?.state === 'manual_review'
        ? t('trade.buy.needsSupport', 'Purchase needs support')
        : t('trade.buy.buying', 'Buying…'),
    );
  }
  // Asked before `canOpen`, so that no verdict on the market is shown while it is still being
  // read.
  if (buy.isTradabilityLoading) return slider(t('hip4.trade.loadingMarket', 'Loading the market…'));
  if (!tradability.canOpen) {
    // Trading may go on, and a list that could not be read may come now.
    return tradability.reason === 'halted_by_exchange' || tradability.reason === 'missing_event'
      ? bar(tradability.message, t('hip4.trade.checkAgain', 'Tap to check again'), buy.checkMarket)
      : bar(tradability.message);
  }
  // Shared by two cases: an empty balance, which has to be caught before the readiness check, and
  // an amount above the balance, which is caught last.
  const addCash = () =>
    bar(
      t('hip4.trade.notEnoughCash', 'Not enough cash on Hyperliquid'),
      t('hip4.trade.topUp', 'Tap to add funds, or buy at the market price'),
      fund,
    );
  // The exchange sets up no trading for an account without money.
  if (isBuy && !purchase.enabled && reviewUnits(buy.userBalance) === 0n) return addCash();
  // While the step is pending its action is withheld, which disables the bar and keeps a second
  // press from starting it again.
  if (!readiness.isReady) {
    const { label, subtitle } = readiness.cta;
    return bar(label, subtitle, readiness.isActionPending ? undefined : readiness.onAction);
  }
  if (buy.isBelowMinSize) {
    const amount = reviewMoney(reviewUnits(buy.minAmountForOrder) ?? 0n);
    return bar(
      t('hip4.trade.smallest', 'Minimum {{amount}} at this price', { amount }),
      t('hip4.trade.raiseAmount', 'Worth $1 now, in whole shares'),
      edit,
    );
  }
  // Written as a negation so that NaN lands here too; `buy.amount <= 0` would let it through.
  if (!(buy.amount > 0)) {
    return bar(
      isBuy
        ? t('hip4.trade.enterAmount', 'Enter an amount')
        : t('hip4.trade.enterShares', 'Enter shares to sell'),
    );
  }
  if (buy.buyMode === 'limit' && buy.submitPrice <= 0) {
    return bar(t('trade.buy.enterPrice', 'Enter a limit price'));
  }
  // Reached when there is no quote and none is on its way. The recovery names one of four actions,
  // and `edit` is passed on unwrapped so that the keypad still shows.
  if (purchase.enabled && !purchase.quote && !purchase.isQuoting) {
    const { action, label, message } = getQuoteRecovery(purchase.error, VENUE_NAME, {
      amount: buy.amount,
      cash: Number(buy.purchaseCash.data?.availableTotalUsd ?? 0),
      most: buy.maxAmount,
    });
    const recover = { fund, edit, close: buy.close, refresh: purchase.refreshQuote };
    return bar(label, message, recover[action]);
  }
  if (buy.isInsufficientBalance) {
    return isBuy
      ? addCash()
      : bar(t('hip4.trade.notEnoughShares', 'You don’t own that many shares'), undefined, edit);
  }
  // With no shares to name, the slider goes without a subtitle.
  return slider(
    buy.shares > 0
      ? t('hip4.trade.entry', '{{side}}. {{shares}} at {{price}}', {
          side: buy.contractLabel,
          shares: countShares(buy.shares, t),
          price: buy.effectivePriceFormatted,
        })
      : undefined,
  );
}

/**
 * The limit is asked first, so a sale with a limit reads the same as a buy with one.
 */
function getSlideTitle(isBuy: boolean, isLimit: boolean): string {
  if (isLimit) return t('trade.buy.slideLimit', 'Slide to place limit');
  return isBuy ? t('trade.buy.slide', 'Slide to buy') : t('hip4.trade.slideToSell', 'Slide to sell');
}
