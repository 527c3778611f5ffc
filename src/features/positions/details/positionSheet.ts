import type { PredictionOrder } from '@/core/markets/account/openOrders';
import type { PredictionPosition } from '@/core/positions/predictionPosition';
import { resolvePredictionPositionRoute } from '@/frame/routes/positionRoutes';
import { dismissSheet, presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import type { SheetPayload } from '@/frame/sheets/sheetPayloads';
import { useSheetPayloadStore } from '@/frame/sheets/sheetStore';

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
export function openPredictionPositionDetails(payload: PositionDetailsSheetPayload): Promise<void> {
  const { position, onViewMarket } = payload;
  // So that "View market" knows at once whether it is a game. One without a name can't be looked up.
  if (onViewMarket && (position.eventSlug || position.slug)) void resolvePredictionPositionRoute(position);
  return presentSheet(SHEET_IDS.PREDICTION_POSITION_DETAILS, payload);
}

const closeSheet = (): Promise<void> => dismissSheet(SHEET_IDS.PREDICTION_POSITION_DETAILS);

/** For after something that took its time: by then, another position may be open. */
export async function closePredictionPositionDetailsSheet({ id }: PredictionPosition): Promise<void> {
  const payload = useSheetPayloadStore.getState().payloads.get(SHEET_IDS.PREDICTION_POSITION_DETAILS);
  const shown = payload as SheetPayload<typeof SHEET_IDS.PREDICTION_POSITION_DETAILS> | undefined;
  if (shown?.position?.id === id) await closeSheet();
}

/** Closes the sheet and goes on elsewhere. What opened in the same frame would close with it. */
export function leavePositionSheet(goOn: () => unknown): void {
  closeSheet().catch(() => undefined);
  requestAnimationFrame(() => void goOn());
}
