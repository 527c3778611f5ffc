import { createContext, type ReactNode, useContext } from 'react';
import type { ScoreboardListHeaderValue } from './headerRecords';

const HeaderContext = createContext<ScoreboardListHeaderValue | undefined>(undefined);

/** Feeds the top of the portfolio, so that the list can keep one header for good. */
export function ScoreboardListHeaderProvider({
  value,
  children,
}: {
  value: ScoreboardListHeaderValue | undefined;
  children: ReactNode;
}) {
  return <HeaderContext value={value}>{children}</HeaderContext>;
}

export const useScoreboardListHeader = () => useContext(HeaderContext);
