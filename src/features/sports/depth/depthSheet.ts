import type { SHEET_IDS } from '@/frame/sheets/sheetIds';

/** What the depth sheet is opened with: `presentSheet(SHEET_IDS.SPORTS_MARKET_DEPTH, payload)`. */
export interface SportsMarketDepthPayload {
  /** The outcome whose order book is shown, as it is: nothing is mirrored for the other side. */
  tokenId?: string;
  /** The market whose trades are shown. */
  conditionId?: string;
  /** The market and the outcome in words. */
  marketLabel?: string;
  /** Takes a price of the book, from 0 to 1. Left out while the market takes no orders. */
  onPriceSelect?: (price: number) => void;
}

declare module '@/frame/sheets/sheetPayloads' {
  interface SheetPayloads {
    [SHEET_IDS.SPORTS_MARKET_DEPTH]: SportsMarketDepthPayload;
  }
}
