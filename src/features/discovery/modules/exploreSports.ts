import type { ReactElement } from 'react';

/** A game that is being played. */
export interface ExploreGame {
  id: string;
  /** The league or esports title that it belongs to. */
  leagueSlug: string;
  /** Its card, with live scores and prices. */
  card: ReactElement;
}

export interface ExploreLeague {
  id: string;
  slug: string;
  name: string;
  image?: string;
  marketCount: number;
  open: () => void;
}

export interface ExploreSports {
  games: readonly ExploreGame[];
  leagues: readonly ExploreLeague[];
}

const NOTHING: ExploreSports = { games: [], leagues: [] };

/**
 * What the explore pages take from sports, which have no screens yet: it answers with nothing, and nothing is drawn.
 * Asks, and follows scores and prices, only while `isActive`.
 */
export function useExploreSports(_isActive: boolean): ExploreSports {
  return NOTHING;
}
