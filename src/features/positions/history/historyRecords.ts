import * as v from 'valibot';
import { findVenueMarkets } from '@/core/markets/venueMarkets';
import { MaybeFlag, MaybeText } from '@/core/positions/positionRecords';
import { Figure, maybe, orNull, plainObject } from '@/core/schemas';

/** An account's past on Polymarket, as the backend lists it. Any field can be missing. */

const Side = maybe(v.picklist(['BUY', 'SELL']));

const common = {
  proxyWallet: MaybeText,
  conditionId: MaybeText,
  /** The outcome's token id. */
  asset: MaybeText,
  title: MaybeText,
  outcome: MaybeText,
  icon: MaybeText,
  slug: MaybeText,
  eventSlug: MaybeText,
  /** In seconds. */
  timestamp: Figure,
};

export const PolymarketTrade = plainObject({
  ...common,
  side: Side,
  /** In shares. */
  size: Figure,
  price: Figure,
  /** In dollars. */
  value: Figure,
  transactionHash: MaybeText,
  isCombo: MaybeFlag,
  platformLabel: MaybeText,
  category: MaybeText,
  sport: MaybeText,
  sportSlug: MaybeText,
  league: MaybeText,
  leagueId: maybe(v.union([v.string(), v.number()])),
  marketType: MaybeText,
});

export const PolymarketActivity = plainObject({
  ...common,
  /** "TRADE", "REDEEM", "MERGE", "SPLIT" and others. */
  type: MaybeText,
  /** Of trades only. */
  side: Side,
  size: Figure,
  /** In dollars. */
  usdcSize: Figure,
  price: Figure,
  transactionHash: MaybeText,
  isCombo: MaybeFlag,
  activityLabel: MaybeText,
  platformLabel: MaybeText,
});

export const PolymarketClosedPosition = plainObject({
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

// A damaged row keeps its place as null: without it the page would be short, and end the list.
export const TradesPage = v.array(orNull(PolymarketTrade));
export const ActivityPage = v.array(orNull(PolymarketActivity));
export const ClosedPositionsPage = v.array(orNull(PolymarketClosedPosition));

export type HistoryRecord = PolymarketTrade | PolymarketActivity | PolymarketClosedPosition;

type NamedRow = Partial<Record<'conditionId' | 'asset' | 'title' | 'outcome', string>> & {
  isCombo?: boolean;
};

/** Combos are no market of the venue's list. */
export const isUnnamed = ({ isCombo, title, outcome }: NamedRow): boolean => !isCombo && !(title && outcome);

/** The rows with the question and the outcome that the list has left out, as the venue's record of the market has them. */
export async function withNames<Row extends NamedRow>(rows: (Row | null)[]): Promise<(Row | null)[]> {
  const unnamed = rows.flatMap((row) => (row && isUnnamed(row) ? row : []));
  const marketOf = await findVenueMarkets(unnamed.map(({ conditionId }) => conditionId));
  return rows.map((row) => {
    const market = row && isUnnamed(row) ? marketOf(row.conditionId) : undefined;
    if (!row || !market) return row;
    const outcome = market.outcomes[market.clobTokenIds.indexOf(row.asset ?? '')];
    return { ...row, title: row.title || market.question, outcome: row.outcome || outcome };
  });
}
