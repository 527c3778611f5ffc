import * as v from 'valibot';
import { Figure, IdText, maybe, plainObject } from '@/core/schemas';

// Any field can be missing. One that is null or of another kind counts as missing too.
export const MaybeText = maybe(v.string());
export const MaybeFlag = maybe(v.boolean());

const PolymarketPositionRecord = plainObject({
  tokenId: MaybeText,
  conditionId: MaybeText,
  slug: MaybeText,
  eventSlug: MaybeText,
  eventId: maybe(IdText),
  marketTitle: MaybeText,
  eventTitle: MaybeText,
  outcome: MaybeText,
  outcomeIndex: Figure,
  /** Shares held. */
  size: Figure,
  avgPrice: Figure,
  /** What the shares cost, in dollars. */
  initialValue: Figure,
  value: Figure,
  currentPrice: Figure,
  pnl: Figure,
  /** In shares, with those that were sold again. */
  totalBought: Figure,
  /** In dollars: what was earned by selling a part of the shares. */
  realizedPnl: Figure,
  redeemable: MaybeFlag,
  closed: MaybeFlag,
  endDate: MaybeText,
  imageUrl: MaybeText,
  isNegRisk: MaybeFlag,
  sportsGameId: maybe(IdText),
});

/** The shares of one outcome that an address holds, as the backend lists them. */
export type PolymarketPositionRecord = v.InferOutput<typeof PolymarketPositionRecord>;

/** The venue sells hundredths of a share. The less that a sale, a fee or rounding leaves is no position. */
export const SMALLEST_POSITION = 0.01;

/** Tokens and dollars have six decimals here. */
const exact = (amount: number): number => Math.round(amount * 1e6) / 1e6;

/** A figure that is missing follows from others. What follows from none stays unknown. */
export function withFigures(record: PolymarketPositionRecord): PolymarketPositionRecord {
  const { size, value, currentPrice, initialValue, avgPrice, pnl } = record;
  if (!size) return record;
  const worth = value ?? (currentPrice !== undefined ? exact(size * currentPrice) : undefined);
  const gain = worth !== undefined && pnl !== undefined ? exact(worth - pnl) : undefined;
  const cost = initialValue ?? (avgPrice !== undefined ? exact(size * avgPrice) : gain);
  return {
    ...record,
    ...(worth !== undefined && { value: worth, currentPrice: currentPrice ?? exact(worth / size) }),
    ...(cost !== undefined && { initialValue: cost, avgPrice: avgPrice ?? exact(cost / size) }),
  };
}

/** What is no record stays as a position of which nothing is known: left out, it would read as sold. */
export const PositionsPage = v.array(
  v.fallback(v.pipe(PolymarketPositionRecord, v.transform(withFigures)), {}),
);
