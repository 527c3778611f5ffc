import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import type { SheetProps } from '@/frame/sheets/sheetPayloads';
import { useSheetPayload } from '@/frame/sheets/sheetStore';
import { RampStateSelector } from './pickers/RampStateSelector';

/** The shared sheet that asks for the state somebody lives in. It stays until the choice has taken effect. */
export function RampStateSelectorSheet({
  onSelectState,
  onClose,
  ...selector
}: SheetProps<typeof SHEET_IDS.RAMP_STATE_SELECTOR>) {
  const payload = useSheetPayload(SHEET_IDS.RAMP_STATE_SELECTOR);
  return (
    <RampStateSelector
      {...selector}
      onSelectState={async (option) => {
        await onSelectState?.(option);
        onClose();
      }}
      onClose={() => {
        payload?.onClose?.();
        onClose();
      }}
    />
  );
}
