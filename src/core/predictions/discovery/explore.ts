/** The taxonomy that the explore pages are built from. */
export interface MarketsExploreSubtopic {
  id: string;
  slug: string;
  label: string;
  rank: number;
  eventCount: number;
  marketCount: number;
  volume24h: number;
}

export interface MarketsExploreCategory {
  slug: string;
  label: string;
  description: string;
  sourceTagSlug: string;
  filter: { kind: string; value: string };
  /** Module names; unknown ones ask for nothing. */
  modules: string[];
  eventCount: number;
  marketCount: number;
  volume24h: number;
  subtopics: MarketsExploreSubtopic[];
}

/** An esports title, to which a category's feed can be narrowed. */
export interface MarketsExploreGame {
  slug: string;
  label: string;
  image?: string | null;
}

export interface MarketsExploreResponse {
  categories: MarketsExploreCategory[];
  /** Absent in answers that an earlier version has kept on the device. */
  esportsGames?: MarketsExploreGame[];
}

/** A tag with its count in one of several fields. */
export interface DiscoveredTag {
  slug: string;
  label: string;
  marketCount?: number;
  marketsCount?: number;
  eventCount?: number;
  eventsCount?: number;
  count?: number;
}

export interface TagDiscovery {
  featuredTags?: DiscoveredTag[];
  trendingTags?: DiscoveredTag[];
  categories?: DiscoveredTag[];
}
