import type { SHEET_IDS } from '@/frame/sheets/sheetIds';
import type { SheetProps } from '@/frame/sheets/sheetPayloads';
import { NumberKeyboardSheet } from '@/ui/keyboard/NumberKeyboardSheet';

/** The kit's number keyboard as a shared sheet. */
export function NumberSheet({ onClose, ...request }: SheetProps<typeof SHEET_IDS.SMART_NUMERIC_KEYBOARD>) {
  return <NumberKeyboardSheet request={request} onClose={onClose} />;
}
