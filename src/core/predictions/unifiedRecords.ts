/**
 * One record shape for every prediction event the app lists, opens or trades, whatever its venue.
 * Ids are the platform key, a colon and the venue's own id ("polymarket:512033").
 */

/** Venues whose events the app shows. Records may name others ("kalshi"); lists and search drop those. */
export type PredictionPlatform = 'polymarket' | 'hyperliquid';

/** The backend sends prices and amounts as numbers or as decimal texts; readers accept both. */
export type NumberLike = number | string;

interface PlatformIds {
  platform: string;
  /** The venue's own id of the event or market. */
  platformId: string;
  /** Further venue references: `slug`, `gameId` (sports) and `outcomeId` (HIP-4). */
  refs: Record<string, string>;
}

export interface UnifiedEvent {
  id: string;
  slug: string;
  /** Absent on old records, which are Polymarket's. */
  platform?: string;
  platformIds: PlatformIds;
  parentEventId: string | null;
  title: string;
  description: string | null;
  imageUrl: string | null;
  category: string | null;
  /** The first non-empty one is the display category. */
  tags: string[];
  /** "default", "custom" and "sports"; venues may send others. */
  variant: string;
  /** For "sports": carries `gameId`. */
  variantData: { gameId?: string | number; [field: string]: unknown } | null;
  /** "active" while the event trades; every other value reads as no longer open. */
  status: string;
  startDate: string | null;
  endDate: string | null;
  liquidity: number;
  volume: number;
  volume24h: number;
  markets: UnifiedMarket[];
  marketCount: number;
  live?: boolean;
  /** Only on events built from the HIP-4 catalogue: the catalogue event they came from. */
  hip4Event?: object;
  /** Only on events built from the HIP-4 catalogue: a second artwork candidate. */
  imageFallbackUrl?: string;
}

export interface UnifiedMarket {
  id: string;
  platform: string;
  platformIds: PlatformIds;
  eventId: string;
  slug: string;
  question: string;
  description: string | null;
  imageUrl: string | null;
  /** In venue order; for yes/no markets YES first, NO second. */
  outcomes: UnifiedOutcome[];
  /** "open" while orders are accepted; every other value reads as not open. */
  status: string;
  tradingActive: boolean;
  isNegRisk: boolean;
  isYieldBearing: boolean;
  /** Book of the first outcome, 0 to 1. */
  bestBid: NumberLike | null;
  bestAsk: NumberLike | null;
  lastPrice: NumberLike | null;
  spread: number | null;
  liquidity: number;
  volume: number;
  volume24h: number;
  chain: { chainId: number; chainName: string; currency: string; conditionId: string };
  decimalPrecision: number;
  feeRateBps: number;
  sportsData: { marketType: string; line?: number | null } | null;
  /** Short label of this market inside an event with several. */
  groupItemTitle?: string;
  oneDayPriceChange?: number;
  /** Present when the list or event was asked for with combos. */
  comboEligibility?: ComboEligibility;
  createdAt: string;
  endDate: string | null;
  resolvedAt: string | null;
}

export interface UnifiedOutcome {
  /** Position in `outcomes`, from 0. */
  index: number;
  name: string;
  /** Probability, 0 to 1. */
  price: number;
  /** The tradeable token: a Polymarket outcome token id, or a HIP-4 side coin ("#50"). */
  tokenId: string;
  status: string | null;
}

export type ComboEligibility =
  | {
      state: 'eligible';
      /** The combo position of YES, then of NO. */
      comboPositionIds: [string, string];
      catalogStatus: 'fresh' | 'stale';
      revision: string;
      checkedAt: string;
    }
  | { state: 'ineligible'; catalogStatus: 'fresh'; revision: string; checkedAt: string }
  | { state: 'unknown'; catalogStatus: 'stale' | 'warming' | 'unavailable' };
