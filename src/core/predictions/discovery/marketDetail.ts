import type { NumberLike } from '../unifiedRecords';

/** What the detail screen of a market reads besides the market itself, as the backend sends it. */

type BookLevelInput =
  readonly [price: NumberLike, size: NumberLike] | { price: NumberLike; size: NumberLike };

export interface MarketOrderbook {
  bids: BookLevelInput[];
  asks: BookLevelInput[];
  /** One entry for each outcome token; without it the top-level sides are the book. */
  outcomes?: { tokenId: string; bids: BookLevelInput[]; asks: BookLevelInput[] }[];
  /** Milliseconds. */
  timestamp?: number;
  tickSize?: NumberLike;
  minOrderSize?: NumberLike;
  feeRateBps?: number;
}

export interface MarketHolder {
  displayName?: string | null;
  pseudonym?: string | null;
  wallet: string;
  profileImage?: string | null;
  shares: number;
  avgPrice?: number;
  currentPrice?: number;
  currentValueUsd?: number;
  totalPnlUsd?: number;
}

export interface MarketHolders {
  outcomes: { tokenId: string; outcomeIndex: number; holders: MarketHolder[] }[];
  totals?: { tokenId: string; topValueUsd: number; losingCount: number; winningCount: number }[];
}

export interface ActivityTrade {
  txHash: string;
  tokenId: string;
  side: 'BUY' | 'SELL';
  outcome: string;
  outcomeIndex: number;
  shares: number;
  price: number;
  valueUsd?: number;
  /** Seconds, or milliseconds from 10^12 on. */
  timestamp: number;
  displayName?: string | null;
  pseudonym?: string | null;
  wallet: string;
  profileImage?: string | null;
}

export interface MarketActivityTrades {
  items: ActivityTrade[];
}

type ResolutionStatus = 'proposed' | 'reproposed' | 'challenged' | 'disputed' | 'arbitration' | 'resolved';

export interface MarketResolution {
  conditionId?: string;
  status: ResolutionStatus;
  finalOutcome?: string | null;
  proposedOutcome?: string | null;
  wasDisputed: boolean;
  /** When it last changed its status; an ISO text. */
  updatedAt?: string | null;
}

export interface MarketResolutions {
  /** Only of markets for which a result has been proposed. */
  items: MarketResolution[];
}
