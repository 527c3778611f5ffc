import { MISSING } from '@/core/figures';
import { formatTradeMoney, purchaseCashLabel } from '@/core/trading/cash/reviewMoney';
import type { InputActionInfoRow, InputActionNotice } from '@/features/trade/modal/modalConfig';
import { formatNumber } from '@/platform/formats';
import { t } from '@/ui/language';
import { HIP4_MIN_NOTIONAL_USD } from './hip4Order';
import type { Hip4TradePresentation } from './tradePresentation';
import type { Hip4BuySheetState } from './useHip4BuySheet';

/** What the person can spend on a buy, or has to sell. */
function getCashLine(buy: Hip4BuySheetState): string {
  if (buy.tradeAction === 'sell') {
    const shares = Math.floor(buy.heldShares);
    return t('hip4.trade.sharesOwned', {
      count: shares,
      shares: formatNumber(shares),
      defaultValue_one: '{{shares}} share owned',
      defaultValue_other: '{{shares}} shares owned',
    });
  }
  const { data, isError, isFetching } = buy.purchaseCash;
  return buy.oneClickExecution.enabled
    ? purchaseCashLabel(isError ? undefined : data?.availableTotalUsd, undefined, true, isFetching, t)
    : // Asked this way, a balance that has not been read is told as such.
      purchaseCashLabel(buy.userBalance?.toFixed(8), undefined, true, buy.isBalanceLoading, t);
}

const accountRow = (buy: Hip4BuySheetState): InputActionInfoRow => ({
  key: 'cash',
  label:
    buy.tradeAction === 'sell' || buy.oneClickExecution.enabled
      ? t('sheets.predictionSell.managedAccount', 'Nuvra account')
      : // Only a purchase brings cash from elsewhere.
        t('hip4.trade.venueCash', 'Cash on Hyperliquid'),
  value: getCashLine(buy),
});

/** Nobody quotes an order's fees, but its price and size say the most that it can cost. */
function costRows(buy: Hip4BuySheetState, { rows }: Hip4TradePresentation): InputActionInfoRow[] {
  if (buy.tradeAction === 'sell' || buy.oneClickExecution.enabled) return rows;
  return [
    {
      key: 'total',
      label: t('trade.buy.rows.mostCost', 'Maximum cost'),
      value: buy.shares > 0 ? formatTradeMoney(buy.mostCost) : MISSING,
    },
    ...rows.filter(({ key }) => key === 'price-limit'),
  ];
}

/** While the keypad is up: the account, and the total, which leads to all the rest. */
export function getHip4SummaryRows(
  buy: Hip4BuySheetState,
  presentation: Hip4TradePresentation,
  expand: () => void,
): InputActionInfoRow[] {
  const rows = costRows(buy, presentation);
  const total = rows.find(({ key }) => key === 'total') ?? rows[0];
  if (!total) return [accountRow(buy)];
  const hasFees = buy.tradeAction === 'sell' || buy.oneClickExecution.enabled;
  const label = hasFees ? `${total.label} · ${presentation.feeLabel}` : total.label;
  const accessibilityLabel = t('trade.buy.rows.showDetails', '{{label}}, {{value}}. Show details', {
    label,
    value: String(total.value),
  });
  return [accountRow(buy), { ...total, label, accessibilityLabel, onPress: expand }];
}

export const getHip4DetailRows = (
  buy: Hip4BuySheetState,
  presentation: Hip4TradePresentation,
): InputActionInfoRow[] => [accountRow(buy), ...costRows(buy, presentation)];

/** One at most: there is no room for more beside the keypad. */
export function getTradeNotice(buy: Hip4BuySheetState): InputActionNotice | undefined {
  const { tradeAction, buyMode, shares, orderNotional, exceedsBook, heldShares, outcomeBalance } = buy;
  const waiting = Math.floor(heldShares) - Math.floor(outcomeBalance);
  if (tradeAction === 'sell' && waiting > 0) {
    return {
      key: 'in-orders',
      tone: 'info',
      message: t('hip4.trade.sharesInOrders', '{{shares}} of your shares wait in open orders.', {
        shares: formatNumber(waiting),
      }),
    };
  }
  if (tradeAction === 'sell' && shares > 0 && orderNotional < HIP4_MIN_NOTIONAL_USD) {
    return {
      key: 'below-minimum',
      tone: 'info',
      message: t('hip4.trade.smallSale', 'Worth less than $1. You can still sell it.'),
    };
  }
  if (buyMode === 'market' && exceedsBook) {
    return {
      key: 'thin-book',
      tone: 'warning',
      icon: 'layers-outline',
      message: t('hip4.trade.thinBook', 'The book has too few shares for this. You may get only a part.'),
    };
  }
  return undefined;
}
