// Checked by the compiler and never run: each marked line must fail to compile.

import { presentSheet } from '@/frame/sheets/presentSheet';
import { presentSheetAndWait } from '@/frame/sheets/presentSheetAndWait';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import type { SheetPayload, SheetProps } from '@/frame/sheets/sheetPayloads';
import { useSheetPayload } from '@/frame/sheets/sheetStore';
import { late } from '@/ui/late';
import type { SheetTable } from './sheetTable';

const { AUTH_PROMPT, SMART_NUMERIC_KEYBOARD, SIGN_OUT, POST_NOTE, WALLETS_OVERVIEW } = SHEET_IDS;
declare const note: SheetPayload<typeof POST_NOTE>;

void presentSheet(AUTH_PROMPT);
void presentSheet(POST_NOTE, { ...note, onSheetDidDismiss() {} });
// @ts-expect-error: a field of another sheet
void presentSheet(AUTH_PROMPT, { maxDecimals: 2 });
// @ts-expect-error: a field of the wrong type
void presentSheet(SMART_NUMERIC_KEYBOARD, { value: 5 });
// @ts-expect-error: the payload is required
void presentSheet(POST_NOTE);
// @ts-expect-error: this sheet declares no payload
void presentSheet(WALLETS_OVERVIEW, { name: 'Ada' });
// @ts-expect-error: only its screen shows this one
void presentSheet(SIGN_OUT);
// @ts-expect-error: waiting checks the same
void presentSheetAndWait(POST_NOTE, {});

export function useMisreadPayload() {
  // @ts-expect-error: reading is typed too
  return useSheetPayload(AUTH_PROMPT)?.maxDecimals;
}

declare const importSheet: () => Promise<{ Sheet: (props: SheetProps<typeof POST_NOTE>) => null }>;
const entry = { content: late(importSheet, 'Sheet'), title: () => '', sheetProps: {} };
export const entries: Partial<SheetTable> = {
  [POST_NOTE]: entry,
  // @ts-expect-error: the content needs what this sheet's payload doesn't hold
  [AUTH_PROMPT]: entry,
};
