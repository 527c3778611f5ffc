import { formatPriceCents, formatSignedUsd, MISSING } from '@/core/figures';
import { formatTradeMoney, getBuyCostSummary, purchaseCashLabel } from '@/core/trading/cash/reviewMoney';
import { t } from '@/ui/language';
import type { InputActionInfoRow } from '../../modal/modalConfig';
import type { PredictionBuy } from '../usePredictionBuySheet';
import { type BuyReview, getPolymarketBuyReview } from './buyReview';

/** The figures under the amount: who pays and what it costs, and on request all the rest. */

export function reviewBuy(buy: PredictionBuy): BuyReview {
  return getPolymarketBuyReview({
    prepared: buy.oneClickEligible,
    quote: buy.oneClickQuote,
    shares: buy.estimatedShares,
    notional: buy.exchangeCost,
    isLimit: buy.buyMode === 'limit',
    limitPrice: buy.orderPrice,
    amount: buy.amount,
    pending: buy.oneClickProcessing,
    stale: buy.isPriceOutdated,
    updating: buy.oneClickIsQuoting || buy.isBookLoading,
    reviewStale: !buy.hasExecutableUnifiedQuote,
  });
}

function cashRow(buy: PredictionBuy): InputActionInfoRow {
  const { tradingAccountLabel, cashElsewhere, cashInOrders, userBalance, isBalanceFetching } = buy;
  // The balance is already the one that this buy can spend. Asked this way, an unread one is told as such.
  const value = purchaseCashLabel(userBalance?.toFixed(6), undefined, true, isBalanceFetching, t);
  const name = cashElsewhere ? t('trade.buy.rows.venueCash', 'Cash on Polymarket') : tradingAccountLabel;
  const held = t('trade.buy.rows.inOrders', '{{amount}} in open orders', {
    amount: formatTradeMoney(cashInOrders),
  });
  return { key: 'cash', label: cashInOrders > 0 ? `${name}\n${held}` : name, value };
}

const hasFigures = (buy: PredictionBuy) =>
  buy.estimatedShares > 0 &&
  !buy.isPriceOutdated &&
  (!buy.oneClickEligible || buy.oneClickQuote !== undefined);

/** The total first. Nobody quotes an order's fees, but its price and size say the most that the shares can cost. */
function costRows(buy: PredictionBuy, review: BuyReview): InputActionInfoRow[] {
  if (buy.oneClickEligible) return review.rows;
  const isKnown = hasFigures(buy);
  const [, , protection] = getBuyCostSummary(undefined, null, isKnown ? buy.orderPrice : undefined, t).rows;
  const roundedUp = Math.ceil(Number((buy.exchangeCost * 100).toFixed(6))) / 100;
  const label =
    buy.feeRate === 0
      ? t('trade.buy.rows.mostCost', 'Maximum cost')
      : t('trade.buy.rows.mostCostBeforeFees', 'Maximum cost before fees');
  return [{ key: 'total', label, value: isKnown ? formatTradeMoney(roundedUp) : MISSING }, protection];
}

/** While the keypad is up. */
export function getSummaryRows(
  buy: PredictionBuy,
  review: BuyReview,
  expand: () => void,
): InputActionInfoRow[] {
  const [total] = costRows(buy, review);
  if (!total) return [];
  const hasFees = buy.oneClickEligible && hasFigures(buy);
  const label = hasFees ? `${total.label} · ${review.feeLabel}` : total.label;
  const accessibilityLabel = t('trade.buy.rows.showDetails', '{{label}}, {{value}}. Show details', {
    label,
    value: String(total.value),
  });
  return [cashRow(buy), { ...total, label, accessibilityLabel, onPress: expand }];
}

export function getDetailRows(buy: PredictionBuy, review: BuyReview): InputActionInfoRow[] {
  const { socialSource: copied } = buy;
  const isKnown = hasFigures(buy);
  const { bestAsk, spreadPercent } = buy.orderBookDisplay;
  return [
    cashRow(buy),
    ...(buy.cashElsewhere ? [{ key: 'elsewhere', label: buy.cashElsewhere, value: '' }] : []),
    ...costRows(buy, review),
    {
      key: 'shares',
      label: t('trade.buy.rows.shares', 'Estimated shares'),
      value: isKnown ? buy.estimatedShares.toFixed(2) : MISSING,
    },
    {
      key: 'profit',
      label: t('trade.buy.rows.profit', 'Profit if it wins, before fees'),
      value: isKnown ? formatSignedUsd(buy.potentialProfit) : MISSING,
      tone: isKnown && buy.potentialProfit > 0 ? 'success' : undefined,
    },
    ...(copied
      ? [
          {
            key: 'copied',
            label: t('trade.buy.rows.copied', '{{author}} paid', { author: copied.authorName }),
            value: formatPriceCents(copied.entryPrice),
          },
        ]
      : []),
    {
      key: 'book',
      label: t('trade.buy.rows.book', 'Best ask · Spread'),
      value: `${bestAsk} · ${spreadPercent}`,
    },
  ];
}
