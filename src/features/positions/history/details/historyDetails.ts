import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import type { HistoryEntry } from '../historyEntry';

interface HistoryDetailsPayload {
  type: 'entry';
  item: HistoryEntry;
  /** Only where it is not the person's own account. */
  accountLabel?: string;
  /** Without them there is no such button. The sheet is gone when they are called. */
  onViewMarket?: () => void;
  onShare?: () => void;
}

declare module '@/frame/sheets/sheetPayloads' {
  interface SheetPayloads {
    [SHEET_IDS.PREDICTION_HISTORY_DETAILS]: HistoryDetailsPayload;
  }
}

/** Shows all that is known of one line of the history. */
export const openHistoryDetails = (payload: Omit<HistoryDetailsPayload, 'type'>): Promise<void> =>
  presentSheet(SHEET_IDS.PREDICTION_HISTORY_DETAILS, { type: 'entry', ...payload });
