import type { TrueSheetProps } from '@lodev09/react-native-true-sheet';
import type { ReactNode } from 'react';
import type { SharedSheetId } from '@/frame/sheets/sheetIds';
import type { SheetControls, SheetProps } from '@/frame/sheets/sheetPayloads';
import type { Translate } from '@/ui/language';
import type { Late } from '@/ui/late';

export interface GlobalSheetEntry<Props = SheetControls> {
  content: Late<(props: Props) => ReactNode>;
  /** What the sheet is called to those who don’t see it, unless its payload has a title. */
  title: (t: Translate) => string;
  sheetProps: Pick<TrueSheetProps, 'detents' | 'grabber' | 'dismissible' | 'draggable' | 'insetAdjustment'>;
  /** The content lays itself out from the sheet's very edge: the host adds no space of its own. */
  supportsNativeLayout?: boolean;
}

/** An entry for each shared sheet. Content that asks for more than the payload of its id holds does not compile. */
export type SheetTable = { readonly [Id in SharedSheetId]: GlobalSheetEntry<SheetProps<Id>> };

/** For a sheet with something to slide in it: the slide must not drag the sheet along. */
export function defineSwipeConfirmSheet<Props>(entry: GlobalSheetEntry<Props>): GlobalSheetEntry<Props> {
  return { ...entry, sheetProps: { draggable: false, insetAdjustment: 'automatic', ...entry.sheetProps } };
}
