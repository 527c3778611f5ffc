import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import type { SheetControls } from '@/frame/sheets/sheetPayloads';
import { useSheetPayload } from '@/frame/sheets/sheetStore';
import { InfoDetailContent, type InfoDetailPayload } from './InfoDetailContent';

declare module '@/frame/sheets/sheetPayloads' {
  interface SheetPayloads {
    [SHEET_IDS.INFO_DETAIL]: InfoDetailPayload;
  }
}

/** Explains whatever a screen opens it with. */
export function InfoDetailSheet({ scrollRef }: Partial<SheetControls>) {
  return <InfoDetailContent payload={useSheetPayload(SHEET_IDS.INFO_DETAIL)} scrollRef={scrollRef} />;
}
