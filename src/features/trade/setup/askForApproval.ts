import type { ApprovalQuestion } from '@/core/chains/venue/approvalQuestion';
import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';

export interface VenueApprovalPayload {
  question: ApprovalQuestion;
  onAnswer: (isAgreed: boolean) => void;
}

declare module '@/frame/sheets/sheetPayloads' {
  interface SheetPayloads {
    [SHEET_IDS.VENUE_APPROVAL]: VenueApprovalPayload;
  }
}

/** Asks over any screen. Whoever closes the sheet has not agreed. */
export const askForApproval = (question: ApprovalQuestion): Promise<boolean> =>
  new Promise((resolve) => {
    presentSheet(SHEET_IDS.VENUE_APPROVAL, {
      question,
      onAnswer: resolve,
      onSheetDidDismiss: () => resolve(false),
    }).catch(() => resolve(false));
  });
