import type { PredictionOrder } from '@/core/markets/account/openOrders';
import { dismissSheet, presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import type { PredictionPosition } from '../snapshot/predictionPosition';

export interface PositionDetailsSheetPayload {
  position: PredictionPosition;
  /** The signed-in person's id. */
  accountId?: string;
  /** Without one of these, the sheet has no control for it. */
  onViewMarket?: (position: PredictionPosition) => unknown;
  /** Settles when the order's fate is known, and tells the person of a failure. */
  onCancelOrder?: (orderId: string) => unknown;
  onViewActivity?: () => unknown;
  /** The open orders for the same outcome. */
  linkedOrders?: readonly PredictionOrder[];
}

declare module '@/frame/sheets/sheetPayloads' {
  interface SheetPayloads {
    [SHEET_IDS.PREDICTION_POSITION_DETAILS]: PositionDetailsSheetPayload;
  }
}

/** Shows one position in full. */
export const openPredictionPositionDetails = (payload: PositionDetailsSheetPayload): Promise<void> =>
  presentSheet(SHEET_IDS.PREDICTION_POSITION_DETAILS, payload);

export const closePredictionPositionDetailsSheet = (): Promise<void> =>
  dismissSheet(SHEET_IDS.PREDICTION_POSITION_DETAILS);

/** Closes the sheet and goes on elsewhere. What opened in the same frame would close with it. */
export function leavePositionSheet(goOn: () => unknown): void {
  closePredictionPositionDetailsSheet().catch(() => undefined);
  requestAnimationFrame(() => void goOn());
}
