import type { ReactNode } from 'react';

/** Browsers keep the field in sight themselves. */
export function KeyboardRoom({ children }: { children: ReactNode }) {
  return children;
}
