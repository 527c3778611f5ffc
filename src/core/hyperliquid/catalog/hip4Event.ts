import type {
  Hip4Container,
  Hip4EventDto,
  Hip4MarketDto,
  Hip4Payoff,
  Hip4SideDto,
  Hip4SideName,
} from '@/core/predictions/discovery/hip4Contract';

/** One outcome of an event: a market with a YES and a NO side. */
export interface Hip4OutcomeMarket {
  outcomeId: number;
  name: string;
  description: string;
  /** From 0 to 1. NaN while the exchange names none. */
  yesPrice: number;
  noPrice: number;
  yesCoin: string;
  noCoin: string;
  quoteAsset: string;
  /** NaN when unknown. */
  volume24h: number;
  /** YES first. */
  sideNames: [string, string];
  sdkOutcomeSlugs: Record<string, string>;
  deployer?: string;
  venue?: string;
  backendDto?: Hip4MarketDto;
  backendMarketId?: string;
  backendProviderMarketId?: string;
  backendEventId?: string;
  backendContainer?: Hip4Container;
  backendPayoff?: Hip4Payoff;
  backendSettlement?: Hip4MarketDto['settlement'];
  backendTemplate?: Hip4MarketDto['template'];
  backendStatus?: Hip4MarketDto['status'];
  backendSides?: [Hip4SideDto, Hip4SideDto];
  /** Whether a side has a price. */
  priceAvailability?: Record<Hip4SideName, boolean>;
}

/** Labels may be empty. */
export const nameHip4Sides = ([yes, no]: readonly [string, string]): [string, string] => [
  yes.trim() || 'Yes',
  no.trim() || 'No',
];

interface Hip4PriceBinary {
  underlying: string;
  targetPrice: string;
  expiry: string;
  period: string | null;
}

interface Hip4PriceTouch {
  underlying: string;
  targetPrice: string;
  expiry: string;
  twapSeconds: number;
  priceDescription: string;
}

export interface Hip4PriceBucket {
  underlying: string;
  priceThresholds: string[];
  expiry: string;
  period: string | null;
}

/** A Hyperliquid event: one outcome, or a question with several. */
export interface Hip4Event {
  /** "question-12" or "outcome-34". */
  id: string;
  title: string;
  description: string;
  type: 'priceBinary' | 'priceTouch' | 'custom' | 'multiOutcome';
  priceBinary: Hip4PriceBinary | null;
  priceTouch: Hip4PriceTouch | null;
  priceBucket: Hip4PriceBucket | null;
  endDate: string | null;
  markets: Hip4OutcomeMarket[];
  /** The outcomes that are decided, whoever won. */
  settledOutcomeIds: number[];
  /** NaN when unknown. */
  totalVolume24h: number;
  backendDto?: Hip4EventDto;
  backendEventId?: string;
  backendProviderEventId?: string;
  backendContainerKind?: Hip4EventDto['containerKind'];
  backendFallbackOutcomeId?: number | null;
  backendStatus?: Hip4EventDto['status'];
  backendMarketIds?: string[];
}
