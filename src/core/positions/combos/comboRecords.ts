import * as v from 'valibot';
import { Figure, IdText, maybe, plainObject, validItems } from '@/core/schemas';
import { translate } from '@/core/translate';
import { MaybeFlag, MaybeText } from '../positionRecords';

const Market = plainObject({
  conditionId: MaybeText,
  title: MaybeText,
  slug: MaybeText,
  iconUrl: MaybeText,
  imageUrl: MaybeText,
  sportsGameId: maybe(IdText),
  isSportsMarket: MaybeFlag,
  event: maybe(
    plainObject({
      eventId: maybe(IdText),
      eventTitle: MaybeText,
      eventSlug: MaybeText,
      eventImage: MaybeText,
    }),
  ),
});

/** One pick of a combo, as the backend lists it beside a position or an activity. */
export const ComboLegRecord = plainObject({
  positionId: MaybeText,
  side: MaybeText,
  outcome: MaybeText,
  status: MaybeText,
  price: Figure,
  endDate: MaybeText,
  resolvedAt: MaybeText,
  market: maybe(Market),
});
export type ComboLegRecord = v.InferOutput<typeof ComboLegRecord>;

/** A list of picks; one that is damaged doesn't cost the others. */
export const ComboLegs = maybe(validItems(ComboLegRecord));

export const ComboActivityEntry = plainObject({
  id: maybe(IdText),
  /** Tells apart the entries of one transaction. */
  logIndex: Figure,
  /** "BUY", "SELL", "REDEEM", "MERGE" or "SPLIT", in any case. `eventKind` stands in where there is no side. */
  side: MaybeText,
  eventKind: MaybeText,
  legs: ComboLegs,
  /** In dollars. */
  amountUsdc: Figure,
  payoutUsdc: Figure,
  userAddress: MaybeText,
  /** In seconds. */
  timestamp: Figure,
  /** The same moment as a date. */
  txDttm: MaybeText,
  comboConditionId: MaybeText,
  comboPositionId: MaybeText,
  txHash: MaybeText,
});

/** Something that was done with a combo. */
export type ComboActivityEntry = v.InferOutput<typeof ComboActivityEntry>;

export const ComboPagination = plainObject({
  hasMore: v.fallback(v.boolean(), false),
  nextCursor: maybe(IdText),
  offset: Figure,
  limit: Figure,
});

export const ComboActivityPage = v.object({
  activity: validItems(ComboActivityEntry),
  pagination: ComboPagination,
});

/** A combo goes by the events of its picks: "Port Halden + Norlund + 2 more". */
export function getComboTitle(legs: readonly ComboLegRecord[] = []): string {
  const titles = new Set(
    legs.map(({ market }) => market?.event?.eventTitle || market?.title).filter(Boolean),
  );
  const [first = 'Polymarket Combo', ...others] = titles;
  if (others.length === 0) return first;
  const hidden = others.length - 1;
  const more = translate('positions.combo.more', '{{number}} more', { number: hidden });
  return [first, others[0], ...(hidden > 0 ? [more] : [])].join(' + ');
}
