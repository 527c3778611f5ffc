import type { Hip4HistoricalOrder, Hip4UserFill } from '@/core/hyperliquid/orders/activityRecords';
import type { PolymarketActivity, PolymarketClosedPosition, PolymarketTrade } from './historyRecords';

/** Anything that an account once did, still in its venue's own words. */
export type HistoryDataItem = {
  /** In milliseconds; 0 when the venue gives no time. */
  timestamp: number;
  /** Set in lists that are filtered by what the entry says. */
  entry?: HistoryEntry;
} & (PolymarketHistoryItem | Hip4HistoryItem);

type PolymarketHistoryItem = { _platform: 'polymarket'; _polymarketType: 'markets' | 'combos' } & (
  | { _historyType: 'trade'; data: PolymarketTrade }
  | { _historyType: 'activity'; data: PolymarketActivity }
  | { _historyType: 'closed'; data: PolymarketClosedPosition }
);

type Hip4HistoryItem = { _platform: 'hyperliquid'; _polymarketType?: undefined } & (
  | { _historyType: 'trade'; data: { kind: 'fill'; fill: Hip4UserFill } }
  | { _historyType: 'activity'; data: { kind: 'order'; order: Hip4HistoricalOrder } }
);

export interface HistoryFact {
  label: string;
  /** "—" when it is not known. */
  value: string;
  /** The figure that `value` writes, rounded. Of a price, cents. */
  number?: number;
  /** Tells how much the person has, so it is hidden with their balances. */
  isPrivate?: boolean;
}

/** One line of a history, whatever the venue. Money is in dollars. */
export interface HistoryEntry {
  id: string;
  /** "cash" is money that came in without a sale, "result" a position that is over. */
  kind: 'trade' | 'order' | 'cash' | 'result' | 'other';
  /** "Bought", "Sold", "Payout received", "Lost": other parts of the app tell entries apart by these. */
  action: string;
  title: string;
  outcome?: string;
  icon?: string;
  /** The venue's name. */
  platform?: string;
  /** In milliseconds; 0 when the time is not known. */
  timestamp: number;
  /** Without a sign. */
  amount?: number;
  /** Stands in for the amount: "No fill". */
  amountLabel?: string;
  /** Its parts are joined by " · ". */
  detail?: string;
  /** What the position brought, on a result. */
  pnl?: number;
  /** What the position brought that this sale or payout has closed. */
  positionPnl?: number;
  linkedResult?: HistoryEntry;
  /** The sale or payout that closed the position tells its result. */
  hiddenInTimeline?: boolean;
  facts: HistoryFact[];
  source: HistoryDataItem;
}
