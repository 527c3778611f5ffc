// Checked by the compiler and never run: each marked line must fail to compile.

import { presentSheet } from '@/frame/sheets/presentSheet';
import { presentSheetAndWait } from '@/frame/sheets/presentSheetAndWait';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import type { SheetProps } from '@/frame/sheets/sheetPayloads';
import { useSheetPayload } from '@/frame/sheets/sheetStore';
import { late } from '@/ui/late';
import { defineSheet } from './defineSheet';

const { AUTH_PROMPT, SMART_NUMERIC_KEYBOARD, SIGN_OUT, DELETE_ACCOUNT } = SHEET_IDS;

// As a feature declares its sheet. This one is drawn by its screen, so it never has a payload of its own.
declare module '@/frame/sheets/sheetPayloads' {
  interface SheetPayloads {
    [SHEET_IDS.DELETE_ACCOUNT]: { name: string };
  }
}

void presentSheet(AUTH_PROMPT);
void presentSheet(DELETE_ACCOUNT, { name: 'Ada', onSheetDidDismiss() {} });
// @ts-expect-error: a field of another sheet
void presentSheet(AUTH_PROMPT, { maxDecimals: 2 });
// @ts-expect-error: a field of the wrong type
void presentSheet(SMART_NUMERIC_KEYBOARD, { value: 5 });
// @ts-expect-error: the payload is required
void presentSheet(DELETE_ACCOUNT);
// @ts-expect-error: this sheet declares no payload
void presentSheet(SIGN_OUT, { name: 'Ada' });
// @ts-expect-error: waiting checks the same
void presentSheetAndWait(DELETE_ACCOUNT, {});

export function useMisreadPayload() {
  // @ts-expect-error: reading is typed too
  return useSheetPayload(AUTH_PROMPT)?.maxDecimals;
}

declare const importSheet: () => Promise<{ Sheet: (props: SheetProps<typeof DELETE_ACCOUNT>) => null }>;
const entry = { content: late(importSheet, 'Sheet'), title: () => '', sheetProps: {} };
defineSheet(DELETE_ACCOUNT, entry);
// @ts-expect-error: the content needs what this sheet's payload doesn't hold
defineSheet(AUTH_PROMPT, entry);
