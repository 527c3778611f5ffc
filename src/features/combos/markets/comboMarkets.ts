import type { ComboMarketsFilter } from '@/core/predictions/discovery/DiscoveryClient';
import { discoveryClient } from '@/core/predictions/predictionsClient';

/** One side of a market that combos take. */
export interface ComboMarketOutcome {
  positionId?: string | null;
  label?: string | null;
  /** A probability, or cents when it is above 1. */
  indicativePrice?: number | null;
}

export interface ComboMarket {
  conditionId: string;
  title: string;
  /** "moneyline", "spread", "total" or another word. */
  kind?: string | null;
  imageUrl?: string | null;
  outcomes: { yes: ComboMarketOutcome; no: ComboMarketOutcome };
}

/** A game with its markets by kind. */
export interface ComboGame {
  title?: string | null;
  imageUrl?: string | null;
  legs: Readonly<Record<string, readonly ComboMarket[]>>;
}

interface ComboMarketsListing {
  data: ComboGame[];
  hasMore?: boolean;
  cursor?: string | null;
}

/** The markets that can be combined, as the backend lists them. */
export const listComboMarkets = (filter?: ComboMarketsFilter): Promise<ComboMarketsListing> =>
  discoveryClient.listComboMarkets(filter);
