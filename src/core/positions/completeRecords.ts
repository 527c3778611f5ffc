import { findVenueMarkets, type VenueMarket } from '@/core/markets/venueMarkets';
import type { PolymarketPositionRecord } from './positionRecords';

/**
 * Without its token's id a position can't be sold, without its outcome nobody knows what they hold, and without the
 * market's address nothing leads there.
 */
const isIncomplete = ({ tokenId, outcome, outcomeIndex, marketTitle, slug }: PolymarketPositionRecord) =>
  !tokenId || !outcome || outcomeIndex === undefined || !marketTitle || !slug;

/** The records with what names their outcome, as far as the venue's own record of the market tells it. */
export async function completePositionRecords(
  records: PolymarketPositionRecord[],
): Promise<PolymarketPositionRecord[]> {
  const incomplete = records.filter(isIncomplete);
  const marketOf = await findVenueMarkets(incomplete.map(({ conditionId }) => conditionId));
  return records.map((record) => {
    const market = isIncomplete(record) ? marketOf(record.conditionId) : undefined;
    return market ? complete(record, market) : record;
  });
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
