import { countOf, formatShares, formatSpendableUsd } from '@/core/figures';
import { getPredictionExecutionErrorCode } from '@/core/trading/notices/executionErrors';
import { MARKET_BUY_MINIMUM_VALUE_USD } from '@/core/trading/orders/unifiedOrder';
import type { SwipeActionConfig } from '@/ui/keyboard/SwipeActionSlider';
import { t } from '@/ui/language';
import type { InputActionSwipeAction } from '../../modal/modalConfig';
import { describeFeeRoom, getQuoteRecovery } from '../../order/feeRoom';
import { VENUE_NAME } from '../submitBuy';
import type { PredictionBuy } from '../usePredictionBuySheet';

interface BuyFooterActions {
  submit(): Promise<void>;
  edit(): void;
  close(): void;
  topUp(): void;
}

/** The one thing that the person can do now: slide, press, or read why neither. The first case that applies wins. */
export function getBuyFooter(
  buy: PredictionBuy,
  actions: BuyFooterActions,
  colors: { primary: string; down: string },
): InputActionSwipeAction {
  /** A bar to press. Without an action it only tells. */
  const bar = (title: string, subtitle?: string, onPress?: () => void): InputActionSwipeAction => ({
    title,
    subtitle,
    onPress,
    showsKeypad: onPress === actions.edit,
    disabled: !onPress,
    presentation: 'action',
    accent: colors.primary,
  });
  const slider = (subtitle: string | undefined, disabled: boolean): SwipeActionConfig => ({
    title:
      buy.buyMode === 'limit'
        ? t('trade.buy.slideLimit', 'Slide to place limit')
        : t('trade.buy.slide', 'Slide to buy'),
    subtitle,
    disabled,
    onConfirm: actions.submit,
    presentation: 'swipe',
    accent: colors.primary,
  });
  const spending = { amount: buy.amount, cash: buy.userBalance, most: buy.maxAmount };
  const shortBalance = () =>
    bar(
      buy.userBalance === undefined
        ? t('trade.buy.notEnoughCash', 'Not enough cash')
        : t('sheets.predictionBuy.action.insufficient', 'Not enough cash · {{amount}} available', {
            amount: formatSpendableUsd(buy.userBalance),
          }),
      buy.oldSafe
        ? oldSafeFound()
        : (describeFeeRoom(spending) ?? t('sheets.predictionBuy.action.topUp', 'Tap to add funds')),
      actions.topUp,
    );

  const isBusy = buy.isPlacingOrder || buy.oneClickProcessing;
  if (buy.isClosed && !isBusy) return bar(t('market.trade.closed', 'Trading closed'));
  const tooSmall = (title: string) => ({
    ...bar(title, t('sheets.predictionBuy.action.minSizeHint', 'Raise the amount to place this order')),
    accent: colors.down,
  });
  const belowMinSize = () =>
    tooSmall(
      t('sheets.predictionBuy.action.minSize', 'Minimum {{min}} shares', { min: String(buy.minOrderSize) }),
    );
  if (buy.isBelowMinSize) return belowMinSize();
  if (isBusy) {
    return bar(
      buy.oneClickStatus === 'manual_review'
        ? t('trade.buy.needsSupport', 'Purchase needs support')
        : t('trade.buy.buying', 'Buying…'),
    );
  }
  if (buy.isBelowMinAmount) {
    return tooSmall(
      t('missions.minimum', 'Minimum {{amount}}', { amount: `$${MARKET_BUY_MINIMUM_VALUE_USD}` }),
    );
  }
  if (buy.oneClickEligible && !buy.hasExecutableUnifiedQuote && buy.totalCost > 0) {
    if (buy.oneClickIsQuoting) return slider(undefined, true);
    const errorCode = getPredictionExecutionErrorCode(buy.oneClickError);
    if (errorCode === 'PREDICTION_NOTIONAL_TOO_SMALL' && buy.minOrderSize > 0) return belowMinSize();
    const { action, label, message } = getQuoteRecovery(buy.oneClickError, VENUE_NAME, spending);
    if (action === 'fund' && buy.oldSafe) {
      return bar(t('dock.moveFunds', 'Move funds'), oldSafeFound(), actions.topUp);
    }
    const recover = {
      fund: actions.topUp,
      edit: actions.edit,
      close: actions.close,
      refresh: buy.refreshQuote,
    };
    return bar(label, message, recover[action]);
  }
  if (buy.isBalanceShort) return shortBalance();
  if (buy.buyMode === 'limit' && buy.orderPrice <= 0) {
    return bar(t('trade.buy.enterPrice', 'Enter a limit price'));
  }
  if (buy.totalCost <= 0) return bar(t('sheets.predictionBuy.swipe.enterAmount', 'Enter an amount'));
  if (buy.isBookLoading && !(buy.estimatedShares > 0)) return slider(undefined, true);
  return slider(`${buy.selectedOutcomeLabel}. ${describeEntry(buy)}`, buy.isDisabled);
}

const oldSafeFound = () => t('oldSafe.found', 'Old Polymarket Safe funds are still there.');

function describeEntry(buy: PredictionBuy): string {
  if (buy.isPriceOutdated) return t('trade.buy.priceOutdated', 'Price outdated');
  if (!(buy.estimatedShares > 0)) return t('trade.buy.noPrice', 'No price right now');
  const price = buy.effectiveBuyPriceFormatted;
  return buy.buyMode === 'limit'
    ? t('trade.buy.limitEntry', {
        count: buy.estimatedShares,
        shares: String(buy.estimatedShares),
        price,
        defaultValue_one: '{{shares}} share at {{price}}',
        defaultValue_other: '{{shares}} shares at {{price}}',
      })
    : t('trade.buy.marketEntry', {
        count: countOf(formatShares(buy.estimatedShares)),
        shares: formatShares(buy.estimatedShares),
        price,
        defaultValue_one: '≈{{shares}} share at {{price}}',
        defaultValue_other: '≈{{shares}} shares at {{price}}',
      });
}
