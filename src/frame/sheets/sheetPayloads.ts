import type { SignInPrompt } from '@/core/sdk/account/useGuestGuard';
import type { NumberKeyboardRequest } from '@/ui/keyboard/NumberKeyboardSheet';
import type { SHEET_IDS, SheetId } from './sheetIds';

/**
 * What each sheet is opened with. The feature that owns a sheet adds its line, beside the payload's type:
 *
 *     declare module '@/frame/sheets/sheetPayloads' {
 *       interface SheetPayloads {
 *         [SHEET_IDS.SHARE_CARD]: ShareCardPayload;
 *       }
 *     }
 *
 * A sheet without a line takes nothing but the callbacks.
 */
export interface SheetPayloads {
  [SHEET_IDS.AUTH_PROMPT]: SignInPrompt;
  [SHEET_IDS.SMART_NUMERIC_KEYBOARD]: NumberKeyboardRequest;
}

/** What any payload may carry. */
export interface SheetCallbacks {
  onSheetDidPresent?: () => void;
  onSheetDidDismiss?: () => void;
}

export type SheetPayload<Id extends SheetId> = Id extends keyof SheetPayloads
  ? SheetPayloads[Id] & SheetCallbacks
  : SheetCallbacks;

/** The payload as an argument: it can be left out when none of its fields is required. */
export type SheetPayloadArgument<Id extends SheetId> =
  SheetCallbacks extends SheetPayload<Id> ? [payload?: SheetPayload<Id>] : [payload: SheetPayload<Id>];

/** What the host gives every sheet's content. */
export interface SheetControls {
  /** Closes the sheet. An `onClose` of the payload is read through `useSheetPayload`. */
  onClose: () => void;
  /** The `ref` of the part that scrolls, a `ScrollView` or a list: dragging it and the keyboard then work together. */
  scrollRef?: (scrollable: object | null) => void;
}

/** The properties of a sheet's content: the fields of its payload, and the host's controls. */
export type SheetProps<Id extends SheetId> = WithoutControls<SheetPayload<Id>> & SheetControls;

/** Member by member, so that a payload that is a union stays one. */
type WithoutControls<Payload> = Payload extends unknown ? Omit<Payload, keyof SheetControls> : never;
