import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import type { MarketRules } from './marketRules';

/** All that the opener knows already, so that the rules stand there at once. */
export interface MarketRulesSheetPayload extends MarketRules {
  marketTitle?: string;
  eventTitle?: string;
  eventSlug?: string;
  /** Without it the sheet reads nothing itself. */
  conditionId?: string;
  closesLabel?: string;
  closesAt?: string;
  venueLabel?: string;
  /** The venue's own page with the rules that bind. */
  venueUrl?: string;
  resolutionStatus?: string;
  resolved?: boolean;
  tags?: readonly string[];
  /** Closes the sheet, then opens the assistant. Without it there is no button. */
  onAskNuvra?: () => void;
}

declare module '@/frame/sheets/sheetPayloads' {
  interface SheetPayloads {
    [SHEET_IDS.PREDICTION_MARKET_RULES]: MarketRulesSheetPayload;
  }
}

/** Shows how a market is decided. */
export const openMarketRules = (payload: MarketRulesSheetPayload): Promise<void> =>
  presentSheet(SHEET_IDS.PREDICTION_MARKET_RULES, payload);
