import * as v from 'valibot';
import { maybe, plainObject } from '@/core/schemas';
import { Figure, Flag, Text } from '../snapshot/positionRecords';

/** An account's past on Polymarket, as the backend lists it. Any field can be missing. */

const Side = maybe(v.picklist(['BUY', 'SELL']));

const common = {
  proxyWallet: Text,
  conditionId: Text,
  /** The outcome's token id. */
  asset: Text,
  title: Text,
  outcome: Text,
  icon: Text,
  slug: Text,
  eventSlug: Text,
  /** In seconds. */
  timestamp: Figure,
};

const PolymarketTrade = plainObject({
  ...common,
  side: Side,
  /** In shares. */
  size: Figure,
  price: Figure,
  /** In dollars. */
  value: Figure,
  transactionHash: Text,
  isCombo: Flag,
  platformLabel: Text,
  category: Text,
  sport: Text,
  sportSlug: Text,
  league: Text,
  leagueId: maybe(v.union([v.string(), v.number()])),
  marketType: Text,
});

const PolymarketActivity = plainObject({
  ...common,
  /** "TRADE", "REDEEM", "MERGE", "SPLIT" and others. */
  type: Text,
  /** Of trades only. */
  side: Side,
  size: Figure,
  /** In dollars. */
  usdcSize: Figure,
  price: Figure,
  transactionHash: Text,
  isCombo: Flag,
  activityLabel: Text,
  platformLabel: Text,
});

const PolymarketClosedPosition = plainObject({
  ...common,
  avgPrice: Figure,
  /** In shares. */
  totalBought: Figure,
  /** In dollars. */
  realizedPnl: Figure,
});

export type PolymarketTrade = v.InferOutput<typeof PolymarketTrade>;
export type PolymarketActivity = v.InferOutput<typeof PolymarketActivity>;
export type PolymarketClosedPosition = v.InferOutput<typeof PolymarketClosedPosition>;

// A page fails whole: without a damaged row it would be short, and end the list.
export const TradesPage = v.array(PolymarketTrade);
export const ActivityPage = v.array(PolymarketActivity);
export const ClosedPositionsPage = v.array(PolymarketClosedPosition);
