import type { TrueSheetProps } from '@lodev09/react-native-true-sheet';
import type { ComponentRef, ComponentType, RefObject } from 'react';
import type { ScrollView } from 'react-native';
import { SHEET_IDS, type SheetId } from '@/frame/sheets/sheetIds';
import type { SheetPayload } from '@/frame/sheets/sheetStore';
import { type NumberKeyboardRequest, NumberKeyboardSheet } from '@/ui/keyboard/NumberKeyboardSheet';
import type { Translate } from '@/ui/language';
import { AuthPromptSheet } from './AuthPromptSheet';

/** A sheet's content gets the fields of its payload, and this to close itself. */
interface SheetContentProps {
  onClose: () => void;
  /** For the part that scrolls: the sheet keeps the field in it above the phone's keyboard. */
  scrollRef?: SheetScrollRef;
}
export type SheetScrollRef = RefObject<ComponentRef<typeof ScrollView> | null>;

export interface GlobalSheetEntry {
  Component: ComponentType<SheetContentProps>;
  /** What the sheet is called to those who don’t see it, unless its payload has a title. */
  title: (t: Translate) => string;
  sheetProps: Pick<
    TrueSheetProps,
    'detents' | 'grabber' | 'dismissible' | 'draggable' | 'insetAdjustment' | 'scrollableRef'
  >;
}

/** Whoever opens a sheet hands over what its content asks for. */
function defineSheet<Payload extends object>(
  Component: ComponentType<Payload & SheetContentProps>,
  title: GlobalSheetEntry['title'],
  sheetProps: GlobalSheetEntry['sheetProps'],
): GlobalSheetEntry {
  return { Component: Component as ComponentType<SheetContentProps>, title, sheetProps };
}

/** For a sheet with something to slide in it: the slide must not drag the sheet along. */
export function defineSwipeConfirmSheet(entry: GlobalSheetEntry): GlobalSheetEntry {
  return { ...entry, sheetProps: { draggable: false, insetAdjustment: 'automatic', ...entry.sheetProps } };
}

function NumberSheet({ onClose, scrollRef: _, ...request }: NumberKeyboardRequest & SheetContentProps) {
  return <NumberKeyboardSheet request={request} onClose={onClose} />;
}

/** What fills each of the app's shared sheets. A sheet is listed here from the day it has content. */
export const GLOBAL_SHEET_REGISTRY: ReadonlyMap<SheetId, GlobalSheetEntry> = new Map([
  [
    SHEET_IDS.AUTH_PROMPT,
    defineSheet(AuthPromptSheet, (t) => t('authPrompt.title', 'Sign in to continue'), { detents: ['auto'] }),
  ],
  [
    SHEET_IDS.SMART_NUMERIC_KEYBOARD,
    defineSheet(NumberSheet, (t) => t('numberSheet.title', 'Enter a number'), { detents: ['auto'] }),
  ],
]);

/** A user name that is still owed can't be put off. */
export function isSheetDismissBlocked(id: SheetId, payload: SheetPayload): boolean {
  return (
    id === SHEET_IDS.USERNAME_SHEET &&
    typeof payload === 'object' &&
    payload !== null &&
    'required' in payload &&
    payload.required === true
  );
}
