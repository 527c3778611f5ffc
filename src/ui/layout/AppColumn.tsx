import type { ReactNode } from 'react';

/** Only a browser window is ever wider than the app. */
export function AppColumn({ children }: { children: ReactNode }) {
  return children;
}
