import { dismissSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS, type SheetId } from '@/frame/sheets/sheetIds';
import type { SheetPayload } from '@/frame/sheets/sheetPayloads';
import { useSheetPayloadStore } from '@/frame/sheets/sheetStore';
import { getSaleKey, nameHeldCombo } from './openComboSale';

const payloadOf = <Id extends SheetId>(id: Id) =>
  useSheetPayloadStore.getState().payloads.get(id) as SheetPayload<Id> | undefined;

/** Closes what is open about a combo that is sold: first its sale, then the position below. */
export async function closeSoldSheets(saleKey: string): Promise<void> {
  const sale = payloadOf(SHEET_IDS.COMBO_SELL);
  if (sale && getSaleKey(sale) === saleKey) {
    await dismissSheet(SHEET_IDS.COMBO_SELL);
  }
  const position = payloadOf(SHEET_IDS.PREDICTION_POSITION_DETAILS)?.position;
  if (position?.isCombo && getSaleKey(nameHeldCombo(position)) === saleKey) {
    await dismissSheet(SHEET_IDS.PREDICTION_POSITION_DETAILS);
  }
}
