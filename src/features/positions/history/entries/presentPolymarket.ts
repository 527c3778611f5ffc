import type { HistoryDataItem, HistoryEntry } from '../historyEntry';
import type { PolymarketActivity, PolymarketClosedPosition, PolymarketTrade } from '../historyRecords';
import { finite } from '../historyTexts';
import { moneyFact, priceFact, sharesFact, textFact } from './historyFacts';

type PolymarketRecord = PolymarketTrade | PolymarketActivity | PolymarketClosedPosition;
type Presented = Omit<HistoryEntry, 'source'>;

/** What tells a record from all others. Pages overlap when something happens between two reads. */
const identify = (kind: string, record: PolymarketRecord, ...figures: unknown[]): string => {
  const { proxyWallet, conditionId, asset, timestamp } = record;
  const hash = 'transactionHash' in record ? record.transactionHash : undefined;
  const names = [proxyWallet, hash, conditionId].map((name) => name?.toLowerCase());
  return [kind, ...names, asset, timestamp, ...figures].join(':');
};

const describe = (item: HistoryDataItem, { title, outcome, icon }: PolymarketRecord, label?: string) => ({
  title: title || 'Prediction market',
  outcome: outcome || undefined,
  icon: icon || undefined,
  platform: label ?? (item._polymarketType === 'combos' ? 'Polymarket Combos' : 'Polymarket'),
  timestamp: item.timestamp,
});

const getTradeAction = (side: PolymarketTrade['side']) =>
  side === 'BUY' ? 'Bought' : side === 'SELL' ? 'Sold' : 'Traded';

const unsigned = (amount: number | undefined) => (amount === undefined ? undefined : Math.abs(amount));

export function presentTrade(item: HistoryDataItem, trade: PolymarketTrade): Presented {
  const { side, size, price, value, platformLabel } = trade;
  return {
    ...describe(item, trade, platformLabel),
    id: identify('trade', trade, side, size, price),
    kind: 'trade',
    action: getTradeAction(side),
    amount: unsigned(value ?? finite((size ?? Number.NaN) * (price ?? Number.NaN))),
    facts: [sharesFact(size), priceFact(price)],
  };
}

/** Money that comes without a sale. */
const CREDITS = new Map([
  ['MERGE', 'Merged'],
  ['REWARD', 'Reward received'],
  ['MAKER_REBATE', 'Rebate received'],
]);

/** None for a loss that was cleared away: its closed position tells it. */
export function presentActivity(item: HistoryDataItem, record: PolymarketActivity): Presented | undefined {
  const { type = '', side, size, usdcSize, activityLabel, platformLabel } = record;
  const isCombo = item._polymarketType === 'combos';
  const entry = {
    ...describe(item, record, platformLabel),
    id: identify(type.toLowerCase(), record, side, size, usdcSize),
    amount: unsigned(usdcSize),
    // A combo's size is money.
    facts: [...(isCombo ? [] : [sharesFact(size)]), ...textFact('Type', activityLabel)],
  };
  if (type === 'TRADE') return { ...entry, kind: 'trade', action: getTradeAction(side) };
  if (type === 'REDEEM') {
    if (usdcSize !== 0) {
      return { ...entry, kind: 'cash', action: usdcSize === undefined ? 'Redeemed' : 'Payout received' };
    }
    return isCombo ? { ...entry, kind: 'result', action: 'Lost' } : undefined;
  }
  const credit = CREDITS.get(type);
  if (credit) return { ...entry, kind: 'cash', action: credit };
  return { ...entry, kind: 'other', action: toWords(type) || 'Updated' };
}

/** "SPLIT" as "Split", "NEW_KIND" as "New kind". */
function toWords(type: string): string {
  return type.charAt(0) + type.slice(1).toLowerCase().replaceAll('_', ' ');
}

export function presentClosedPosition(item: HistoryDataItem, position: PolymarketClosedPosition): Presented {
  const { avgPrice, totalBought, realizedPnl } = position;
  const cost = finite((avgPrice ?? Number.NaN) * (totalBought ?? Number.NaN));
  const returned = cost === undefined || realizedPnl === undefined ? undefined : cost + realizedPnl;
  return {
    ...describe(item, position),
    id: identify('closed', position),
    kind: 'result',
    action: isTotalLoss(cost, returned) ? 'Lost' : 'Closed',
    pnl: realizedPnl,
    facts: [
      sharesFact(totalBought),
      priceFact(avgPrice, 'Average price'),
      moneyFact('Cost', cost),
      moneyFact('Returned', returned === undefined ? undefined : Math.max(returned, 0)),
    ],
  };
}

/** Nothing came back. The venue rounds the average price, so a little can seem to. */
function isTotalLoss(cost: number | undefined, returned: number | undefined): boolean {
  return cost !== undefined && returned !== undefined && cost > 0 && returned <= cost * 0.001;
}
