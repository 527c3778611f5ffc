import { findVenueMarkets, type VenueMarket } from '@/core/markets/venueMarkets';
import { type PolymarketPositionRecord, withFigures } from './positionRecords';

/**
 * Without its token's id a position can't be sold, without its outcome nobody knows what they hold, and without the
 * market's address nothing leads there.
 */
const isIncomplete = ({ tokenId, outcome, outcomeIndex, marketTitle, slug }: PolymarketPositionRecord) =>
  !tokenId || !outcome || outcomeIndex === undefined || !marketTitle || !slug;

/** They are looked up before the others: nobody would know what they are looking at. */
const isNameless = ({ outcome, marketTitle }: PolymarketPositionRecord) => !outcome || !marketTitle;

/** Shares of a decided market whose worth is not told: those that have won could not be collected. */
const isUnpriced = ({ redeemable, currentPrice }: PolymarketPositionRecord) =>
  redeemable === true && currentPrice === undefined;

/**
 * The records with what names their outcome and with what it came to, as far as the venue's own record of the market
 * tells it.
 */
export async function completePositionRecords(
  records: PolymarketPositionRecord[],
): Promise<PolymarketPositionRecord[]> {
  const idsOf = (some: typeof records) => some.map(({ conditionId }) => conditionId);
  const marketOf = await findVenueMarkets(
    idsOf([...records.filter(isNameless), ...records.filter(isIncomplete)]),
    idsOf(records.filter(isUnpriced)),
  );
  return records.map((record) => {
    const market = isIncomplete(record) || isUnpriced(record) ? marketOf(record.conditionId) : undefined;
    if (!market) return record;
    const named = complete(record, market);
    return isUnpriced(named) ? withResult(named, market) : named;
  });
}

/** A market can also end without a winner. What its shares pay then is not known here. */
function withResult(
  record: PolymarketPositionRecord,
  { resolved, winningOutcome, outcomes }: VenueMarket,
): PolymarketPositionRecord {
  const winner = outcomes.indexOf(winningOutcome ?? '');
  if (!resolved || winner < 0 || record.outcomeIndex === undefined) return record;
  return withFigures({ ...record, currentPrice: record.outcomeIndex === winner ? 1 : 0 });
}

function complete(
  record: PolymarketPositionRecord,
  { question, clobTokenIds, outcomes, ...market }: VenueMarket,
): PolymarketPositionRecord {
  const { tokenId, outcome, outcomeIndex } = record;
  const named = {
    ...record,
    marketTitle: record.marketTitle || question,
    ...(!record.slug && market.slug && { slug: market.slug }),
    ...(!record.eventSlug && market.eventSlug && { eventSlug: market.eventSlug }),
    ...(!record.endDate && market.endDate && { endDate: market.endDate }),
  };
  const index = tokenId ? clobTokenIds.indexOf(tokenId) : (outcomeIndex ?? outcomes.indexOf(outcome ?? ''));
  return clobTokenIds[index]
    ? {
        ...named,
        tokenId: clobTokenIds[index],
        outcomeIndex: index,
        outcome: outcome || outcomes[index],
      }
    : named;
}
