import { dismissSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import type { SheetPayload } from '@/frame/sheets/sheetPayloads';
import { useSheetPayloadStore } from '@/frame/sheets/sheetStore';
import { showInfoToast } from '@/ui/feedback/showToast';
import { t } from '@/ui/language';
import { usePaymentSearches } from './paymentSearches';

const CHECKOUT_SHEETS = [
  SHEET_IDS.RAMP_WEBVIEW,
  SHEET_IDS.MOONPAY_HEADLESS_BUY,
  SHEET_IDS.COINBASE_HEADLESS_BUY,
];

const findOpen = () => {
  const { openSheets } = useSheetPayloadStore.getState();
  return CHECKOUT_SHEETS.filter((id) => openSheets.has(id));
};

/** A press that comes while a checkout slides in must not start it anew. */
export const isCheckoutOpen = (): boolean => findOpen().length > 0;

/** An earlier payment has been found. Whoever has gone on to another checkout since then would pay twice. */
export function stopOpenCheckout(): void {
  const keepers = [...usePaymentSearches.getState().known.values()];
  if (keepers.some(({ isOnScreen, isPaid }) => isOnScreen && isPaid)) return;
  const open = findOpen().filter((id) => !isSale(id));
  if (open.length === 0) return;
  for (const id of open) void dismissSheet(id).catch(() => undefined);
  showInfoToast(
    t(
      'ramp.payment.found',
      'Your earlier payment went through. We closed this checkout so you don’t pay twice.',
    ),
  );
}

/** Sales have their pages in the same sheet. */
function isSale(id: (typeof CHECKOUT_SHEETS)[number]): boolean {
  if (id !== SHEET_IDS.RAMP_WEBVIEW) return false;
  const page = useSheetPayloadStore.getState().payloads.get(id) as SheetPayload<typeof id> | undefined;
  return page?.onSellDepositRequested !== undefined;
}
