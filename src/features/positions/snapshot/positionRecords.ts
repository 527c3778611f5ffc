import * as v from 'valibot';
import { readNumber } from '@/core/records';
import { maybe, plainObject } from '@/core/schemas';

/** A number, or a text that reads as one. Everything else is missing, never 0. */
export function readPositionNumber(value: unknown): number | undefined {
  return readNumber(typeof value === 'string' && value.trim() !== '' ? Number(value) : value);
}

// Any field can be missing. One that is null or of another kind counts as missing too.
export const Text = maybe(v.string());
export const Flag = maybe(v.boolean());
export const Figure = v.optional(v.pipe(v.unknown(), v.transform(readPositionNumber)));

const PolymarketPositionRecord = plainObject({
  tokenId: Text,
  conditionId: Text,
  slug: Text,
  eventSlug: Text,
  eventId: Text,
  marketTitle: Text,
  eventTitle: Text,
  outcome: Text,
  outcomeIndex: Figure,
  /** Shares held. */
  size: Figure,
  avgPrice: Figure,
  /** What the shares cost, in dollars. */
  initialValue: Figure,
  value: Figure,
  currentPrice: Figure,
  pnl: Figure,
  redeemable: Flag,
  closed: Flag,
  endDate: Text,
  imageUrl: Text,
  isNegRisk: Flag,
  sportsGameId: Text,
});

/** The shares of one outcome that an address holds, as the backend lists them. */
export type PolymarketPositionRecord = v.InferOutput<typeof PolymarketPositionRecord>;

/** A page with anything but records in it fails whole: a position that was left out would read as sold. */
export const PositionsPage = v.array(PolymarketPositionRecord);
