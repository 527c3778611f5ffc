import type { PredictionPosition } from '@/core/positions/predictionPosition';
import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';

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
