import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import type { PredictionPosition } from '../snapshot/predictionPosition';

interface PredictionWinPayload {
  /** Those that were decided the person's way. */
  positions: readonly PredictionPosition[];
}

declare module '@/frame/sheets/sheetPayloads' {
  interface SheetPayloads {
    [SHEET_IDS.PREDICTION_WIN]: PredictionWinPayload;
  }
}

/** Shows what was won, and collects it. */
export const openWinSheet = (payload: PredictionWinPayload): Promise<void> =>
  presentSheet(SHEET_IDS.PREDICTION_WIN, payload);
