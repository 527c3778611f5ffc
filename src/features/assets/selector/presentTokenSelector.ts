import { noteOwner } from '@/core/session/owner';
import { dismissSheet, presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { type TokenSelectorOptions, useTokenSelectorModalStore } from './tokenSelectorStore';

declare module '@/frame/sheets/sheetPayloads' {
  interface SheetPayloads {
    /** The request itself is in the selector's store; the title is what screen readers call the sheet. */
    [SHEET_IDS.TOKEN_SELECTOR]: { title?: string };
  }
}

let requests = 0;

/** Asks the person for a token, and gives the request's id. A request that was open is replaced without a word. */
export async function presentTokenSelectorModal(options: TokenSelectorOptions): Promise<string> {
  requests += 1;
  const request = {
    id: `${Date.now()}-${requests}`,
    ...options,
    currentToken: options.currentToken ?? null,
    disabledToken: options.disabledToken ?? null,
  };
  const { setRequest, setVisible, clearIfRequestId } = useTokenSelectorModalStore.getState();
  const isModal = request.presentation === 'modal';
  setRequest(request);
  setVisible(isModal);

  if (isModal) {
    // The sheet of a replaced request would cover the flow's own selector.
    void dismissSheet(SHEET_IDS.TOKEN_SELECTOR).catch(() => undefined);
    return request.id;
  }
  const owner = noteOwner();
  await presentSheet(SHEET_IDS.TOKEN_SELECTOR, {
    title: request.title,
    // A swipe, the back button and a tap beside the sheet pass none of its content's handlers.
    onSheetDidDismiss() {
      if (clearIfRequestId(request.id) && owner.isCurrent()) request.onClose?.();
    },
  });
  return request.id;
}

/** Closes the selector. False when none is open, or when the open one is not `requestId`. */
export async function dismissTokenSelectorModal({
  requestId,
  triggerCloseCallback = true,
}: {
  requestId?: string;
  triggerCloseCallback?: boolean;
} = {}): Promise<boolean> {
  const { request, clearIfRequestId } = useTokenSelectorModalStore.getState();
  if (!request || !clearIfRequestId(requestId ?? request.id)) return false;
  const owner = noteOwner();
  if (request.presentation !== 'modal') await dismissSheet(SHEET_IDS.TOKEN_SELECTOR);
  if (triggerCloseCallback && owner.isCurrent()) request.onClose?.();
  return true;
}

/** Forgets the request; closes no sheet and calls nobody. */
export function clearTokenSelectorModalState(requestId?: string): void {
  const { clear, clearIfRequestId } = useTokenSelectorModalStore.getState();
  if (requestId) clearIfRequestId(requestId);
  else clear();
}
