import type { TraderTalkContext } from '@/features/chat/chatRecords';
import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';

export const MARKET_ACTIVITY_TABS = [
  { key: 'book', label: 'Book', testID: 'prediction.activity.tab.book' },
  { key: 'trades', label: 'Trades', testID: 'prediction.activity.tab.trades' },
  { key: 'holders', label: 'Holders', testID: 'prediction.activity.tab.holders' },
  { key: 'takes', label: 'Takes', testID: 'prediction.activity.tab.takes' },
] as const;

export type MarketActivityTab = (typeof MARKET_ACTIVITY_TABS)[number]['key'];

/** `price` is that side's own: for "NO" it has been mirrored already. */
export type SelectBookLevel = (side: 'YES' | 'NO', price: number) => void;

export interface MarketActivitySheetPayload {
  /** Default: the book. */
  initialTab?: MarketActivityTab;
  /** Milliseconds. Every opening starts again from its own first tab. */
  openedAt: number;
  marketTitle: string;
  /** Which outcome it is about, unless the market is a plain Yes or No. */
  outcomeLabel?: string;
  platform: string;
  conditionId?: string;
  yesTokenId?: string;
  noTokenId?: string;
  /** The chance of Yes. */
  yesMid?: number;
  /** What buying each side costs on the page. */
  yesPrice?: number;
  noPrice?: number;
  /** What a take on this market is posted against. */
  thesis: { conditionId?: string; slug?: string; accountId?: string };
  /** What its trader talk is about. */
  traderTalkCandidate?: TraderTalkContext;
  /** Closes the sheet itself. Without it the book is only read. */
  onSelectBookLevel?: SelectBookLevel;
}

declare module '@/frame/sheets/sheetPayloads' {
  interface SheetPayloads {
    [SHEET_IDS.PREDICTION_MARKET_ACTIVITY]: MarketActivitySheetPayload;
  }
}

/** Shows one market's order book, latest trades and largest holders, and what people think of it. */
export const openMarketActivity = (payload: Omit<MarketActivitySheetPayload, 'openedAt'>): Promise<void> =>
  presentSheet(SHEET_IDS.PREDICTION_MARKET_ACTIVITY, { ...payload, openedAt: Date.now() });
