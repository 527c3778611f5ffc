/** Opens every sheet of a screen's own, whatever would open it. Import this before the app. */
import { createElement, useSyncExternalStore } from 'react';
import type { InlineSheetProps } from '@/frame/sheets/InlineSheet';

const listeners = new Set<() => void>();
let areOpen = false;

export function openOwnSheets(open: boolean): void {
  areOpen = open;
  for (const listen of listeners) listen();
}

const subscribe = (listen: () => void) => {
  listeners.add(listen);
  return () => listeners.delete(listen);
};

jest.doMock('@/frame/sheets/InlineSheet', () => {
  const actual = jest.requireActual<typeof import('@/frame/sheets/InlineSheet')>(
    '@/frame/sheets/InlineSheet',
  );
  return {
    ...actual,
    InlineSheet(props: InlineSheetProps) {
      const isForced = useSyncExternalStore(subscribe, () => areOpen);
      return createElement(actual.InlineSheet, { ...props, open: props.open || isForced });
    },
  };
});
