import { createContext, useContext } from 'react';
import type { SportsHotEvent } from '@/core/sports/data/sportsViews';
import type { HubGame, SportsMarket } from '@/core/sports/hubGame';
import type { MoneylineSide } from '../markets/quickBet';
import type { SectionHeaderRow } from './list/hubRows';

/** What presses in a sports list do. The screen around the list says it. */
export interface SportsHubActions {
  onGamePress(game: HubGame): void;
  /** A bet on a result, in one press. */
  onQuickBet(game: HubGame, side: MoneylineSide): void;
  onMarketPress(market: SportsMarket): void;
  onHotEventPress(event: SportsHotEvent): void;
  onLeaguePress(leagueId: string): void;
  /** Opens a league's own page from its name above its games. */
  onLeagueOpen?(leagueId: string): void;
  /** What "See all" does in the headers of sections that are shown in part. A header without an entry has none. */
  seeAll?: Readonly<Partial<Record<SectionHeaderRow['type'], () => void>>>;
  /** After the data could not be loaded. */
  onRetry?(): void;
}

export const SportsHubContext = createContext<SportsHubActions | null>(null);

export function useSportsHubActions(): SportsHubActions {
  const actions = useContext(SportsHubContext);
  if (!actions) throw new Error('useSportsHubActions must be used within SportsHubContext.Provider');
  return actions;
}
