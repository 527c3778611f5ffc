import * as v from 'valibot';
import { AnyText, anyItems, Figure, FilledText, Flag, KnownFigure, maybe, validItems } from '@/core/schemas';

/** What the detail screen of a market reads besides the market itself. */

const MaybeText = maybe(v.string());
const shownName = { displayName: MaybeText, pseudonym: MaybeText, profileImage: MaybeText };

const MarketHolder = v.object({
  ...shownName,
  wallet: FilledText,
  shares: KnownFigure,
  avgPrice: Figure,
  currentPrice: Figure,
  currentValueUsd: Figure,
  totalPnlUsd: Figure,
});

export const MarketHolders = v.object({
  outcomes: validItems(
    v.object({ tokenId: FilledText, outcomeIndex: Figure, holders: validItems(MarketHolder) }),
  ),
  totals: anyItems(
    v.object({ tokenId: FilledText, topValueUsd: Figure, losingCount: Figure, winningCount: Figure }),
  ),
});

const ActivityTrade = v.object({
  ...shownName,
  txHash: MaybeText,
  tokenId: AnyText,
  side: v.picklist(['BUY', 'SELL']),
  outcome: MaybeText,
  outcomeIndex: Figure,
  shares: KnownFigure,
  price: KnownFigure,
  valueUsd: Figure,
  /** Seconds, or milliseconds from 10^12 on. */
  timestamp: KnownFigure,
  wallet: MaybeText,
});

export const MarketActivityTrades = v.object({ items: validItems(ActivityTrade) });

const MarketResolution = v.object({
  conditionId: MaybeText,
  /** "proposed", "reproposed", "challenged", "disputed", "arbitration" or "resolved". */
  status: v.string(),
  finalOutcome: MaybeText,
  proposedOutcome: MaybeText,
  wasDisputed: Flag,
  /** When it last changed its status; an ISO text. */
  updatedAt: MaybeText,
});

/** Only of markets for which a result has been proposed. */
export const MarketResolutions = v.object({ items: validItems(MarketResolution) });

export type MarketHolder = v.InferOutput<typeof MarketHolder>;
export type MarketHolders = v.InferOutput<typeof MarketHolders>;
export type ActivityTrade = v.InferOutput<typeof ActivityTrade>;
export type MarketResolution = v.InferOutput<typeof MarketResolution>;
