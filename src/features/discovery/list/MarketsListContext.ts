import { createContext, useContext } from 'react';
import type { DiscoveryTabKey } from './discoveryTabs';
import type { PlatformFilter } from './filters/filtersStore';
import type { VenueReadiness } from './TradingSetupBanner';

/** What the markets list shares with its header, its footer and its empty state. */
export interface MarketsList {
  /** Shown as it is, in place of a title made from the filters. */
  listTitle?: string;
  /** For the shared header, like the tabs. */
  trading?: { polymarket: VenueReadiness };
  activeDiscoveryTab: DiscoveryTabKey;
  onDiscoveryTabChange?: (tab: DiscoveryTabKey) => void;
  isGuest: boolean;
  isSearching: boolean;
  /** As it was typed. */
  searchQuery: string;
  /** The header also offers trading set-up and the tabs. */
  showSharedHeader: boolean;
  isFetchingNextPage: boolean;
  platform: PlatformFilter;
  /** The first page is on its way. */
  isEventsLoading: boolean;
  /** What was typed has no results yet. */
  isSearchPending: boolean;
  onClearSearch: () => void;
  eventsRefetch: () => void;
}

export const MarketsListContext = createContext<MarketsList | null>(null);

export function useMarketsListContext(): MarketsList {
  const list = useContext(MarketsListContext);
  if (!list) throw new Error('useMarketsListContext must be used within MarketsListContext.Provider');
  return list;
}
