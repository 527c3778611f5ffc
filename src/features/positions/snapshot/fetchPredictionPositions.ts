import * as v from 'valibot';
import { getPredictionsClient } from '@/core/predictions/predictionsClient';
import { type PolymarketPositionRecord, PositionsPage } from './positionRecords';

/** Every snapshot's key begins with this and ends with its account's address. */
export const PREDICTION_POSITIONS_QUERY_KEY = 'prediction-positions';

const PAGE_SIZE = 100;
/** The venue serves no page beyond this one. */
const LAST_OFFSET = 10_000;

/** All that an address holds, or a failure: never a part of it. */
export async function fetchPredictionPositions(
  address: string,
  signal?: AbortSignal,
): Promise<PolymarketPositionRecord[]> {
  const records: PolymarketPositionRecord[] = [];
  const seen = new Set<string>();
  const assertWanted = () => {
    if (signal?.aborted) throw new Error('Position read cancelled');
  };
  for (let offset = 0; offset <= LAST_OFFSET; offset += PAGE_SIZE) {
    assertWanted();
    const answer = await getPredictionsClient().getPositions('polymarket', address, {
      limit: PAGE_SIZE,
      offset,
      sortBy: 'CURRENT',
      sortDirection: 'DESC',
      sizeThreshold: 0,
      includeArchived: true,
    });
    assertWanted();
    const page = v.parse(PositionsPage, answer);
    for (const record of page) {
      if (record.tokenId) {
        // The list is sorted by value. One that came twice has pushed another out of sight.
        if (seen.has(record.tokenId))
          throw new Error('Positions changed during pagination; retry the snapshot');
        seen.add(record.tokenId);
      }
      records.push(record);
    }
    if (page.length < PAGE_SIZE) return records;
  }
  throw new Error('Position snapshot exceeds provider pagination limit');
}
