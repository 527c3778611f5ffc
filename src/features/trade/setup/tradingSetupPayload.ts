import type { SHEET_IDS } from '@/frame/sheets/sheetIds';

declare module '@/frame/sheets/sheetPayloads' {
  interface SheetPayloads {
    [SHEET_IDS.TRADING_SETUP]: TradingSetupPayload;
  }
}

export interface TradingSetupPayload {
  /** Default: Polymarket, the only one that the sheet sets up. */
  platforms?: readonly string[];
}
