import type { ReactElement } from 'react';

interface KeyTouchProps {
  onTouch: () => void;
  type: () => void;
  disabled: boolean;
  children: ReactElement;
}

/** Browsers tell of each finger's press by itself, and draw each before the next. */
export const KeyTouch = ({ children }: KeyTouchProps) => children;
