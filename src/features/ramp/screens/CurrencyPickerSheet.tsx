import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import type { SheetProps } from '@/frame/sheets/sheetPayloads';
import { useSheetPayload } from '@/frame/sheets/sheetStore';
import { CurrencyPicker } from './pickers/CurrencyPicker';

/** The shared sheet that asks for a currency and closes with the choice. */
export function CurrencyPickerSheet({
  onSelectCurrency,
  onClose,
  ...picker
}: SheetProps<typeof SHEET_IDS.CURRENCY_PICKER>) {
  const payload = useSheetPayload(SHEET_IDS.CURRENCY_PICKER);
  return (
    <CurrencyPicker
      {...picker}
      onSelectCurrency={(currency) => {
        onSelectCurrency(currency);
        onClose();
      }}
      onClose={() => {
        onClose();
        payload?.onClose?.();
      }}
    />
  );
}
