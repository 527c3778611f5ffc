import type { Hip4HistoricalOrder, Hip4UserFill } from '@/core/hyperliquid/orders/activityRecords';
import { t } from '@/ui/language';
import type { HistoryDataItem, HistoryEntry } from '../historyEntry';
import { historyCents, historyNumber } from '../historyTexts';
import { priceFact, sharesFact, textFact } from './historyFacts';

type Presented = Omit<HistoryEntry, 'source'>;

const describe = (item: HistoryDataItem, { display }: Hip4UserFill | Hip4HistoricalOrder) => {
  const { eventType, eventTitle, marketTitle, sideLabel } = display;
  return {
    // A question with several outcomes says too little alone. Other markets can go by a name like "Recurring".
    title: eventType === 'multiOutcome' && marketTitle ? `${eventTitle} · ${marketTitle}` : eventTitle,
    outcome: sideLabel,
    platform: 'Hyperliquid',
    timestamp: item.timestamp,
  };
};

/** The exchange pays out a decided outcome by selling its shares for what they won. */
const isSettlement = ({ raw }: Hip4UserFill) => raw.dir === 'Settlement';

export function presentFill(item: HistoryDataItem, fill: Hip4UserFill): Presented {
  const { hash, oid, orderSide, price, size, value, fee, feeToken, result } = fill;
  const entry = {
    ...describe(item, fill),
    // The fills of one order share their hash, and some have no id of their own.
    id: ['fill', fill.id, hash, oid, orderSide, price, size, item.timestamp].join(':'),
    amount: Math.abs(value),
    facts: [
      sharesFact(size),
      priceFact(price),
      ...textFact('Fee', fee ? `${historyNumber(fee)} ${feeToken ?? ''}`.trim() : undefined),
      ...textFact('Result', result.label),
    ],
  };
  if (!isSettlement(fill)) {
    return { ...entry, kind: 'trade', action: orderSide === 'buy' ? 'Bought' : 'Sold' };
  }
  if (value > 0) return { ...entry, kind: 'cash', action: 'Payout received' };
  return { ...entry, kind: 'result', action: 'Lost' };
}

export function presentOrder(item: HistoryDataItem, order: Hip4HistoricalOrder): Presented {
  const { oid, cloid, orderSide, price, originalSize, remainingSize, status, result } = order;
  const filled = order.executedSize ?? originalSize - remainingSize;
  const size = historyNumber(originalSize);
  const terms = { order: size, price: historyCents(price) };
  const detail = [
    orderSide === 'buy'
      ? t('positions.order.buy', 'Buy {{order}} at {{price}}', terms)
      : t('positions.order.sell', 'Sell {{order}} at {{price}}', terms),
    ...(filled > 0
      ? [t('history.filledOf', '{{filled}} of {{size}} filled', { filled: historyNumber(filled), size })]
      : []),
  ];
  return {
    ...describe(item, order),
    // Its states are listed one by one. They are one line, which keeps its place in the list.
    id: `order:${oid ?? cloid ?? order.id}`,
    kind: 'order',
    action: describeStatus(status ?? ''),
    detail: detail.join(' · '),
    ...(filled > 0 ? { amount: filled * price } : { amountLabel: 'No fill' }),
    facts: [
      sharesFact(originalSize),
      sharesFact(filled, 'Filled'),
      priceFact(price, 'Limit price'),
      ...textFact('Result', result.label),
    ],
  };
}

function describeStatus(status: string): string {
  if (/cancel/i.test(status)) return 'Order cancelled';
  if (/reject/i.test(status)) return 'Order rejected';
  if (status === 'filled') return 'Order filled';
  return status === 'open' ? 'Order placed' : 'Order';
}
