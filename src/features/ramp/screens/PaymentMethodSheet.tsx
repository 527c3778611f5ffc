import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import type { SheetProps } from '@/frame/sheets/sheetPayloads';
import { useSheetPayload } from '@/frame/sheets/sheetStore';
import { PaymentMethodPicker } from './pickers/PaymentMethodPicker';

/** The shared sheet that asks how to pay. Its caller hears of the choice while it is still closing. */
export function PaymentMethodSheet({
  onSelectMethod,
  onClose,
  ...picker
}: SheetProps<typeof SHEET_IDS.PAYMENT_METHOD>) {
  const payload = useSheetPayload(SHEET_IDS.PAYMENT_METHOD);
  return (
    <PaymentMethodPicker
      {...picker}
      onSelectMethod={(option) => {
        onClose();
        onSelectMethod?.(option);
      }}
      onClose={() => {
        onClose();
        payload?.onClose?.();
      }}
    />
  );
}
