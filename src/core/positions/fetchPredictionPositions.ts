import * as v from 'valibot';
import { getPredictionsClient } from '@/core/predictions/predictionsClient';
import { completePositionRecords } from './completeRecords';
import { type PolymarketPositionRecord, PositionsPage } from './positionRecords';

/** Every snapshot's key begins with this and ends with its account's address. */
export const PREDICTION_POSITIONS_QUERY_KEY = 'prediction-positions';

/** A list that fills no page comes in one piece. In a longer one, a position can slip from page to page unseen. */
export const POSITIONS_PER_PAGE = 100;
/** The venue serves no page beyond this one. */
const LAST_OFFSET = 10_000;

/** All that an address holds, or a failure: never a part of it. */
export async function fetchPredictionPositions(
  address: string,
  signal?: AbortSignal,
): Promise<PolymarketPositionRecord[]> {
  const records: PolymarketPositionRecord[] = [];
  const assertWanted = () => {
    if (signal?.aborted) throw new Error('Position read cancelled');
  };
  for (let offset = 0; offset <= LAST_OFFSET; offset += POSITIONS_PER_PAGE) {
    assertWanted();
    const answer = await getPredictionsClient().getPositions('polymarket', address, {
      limit: POSITIONS_PER_PAGE,
      offset,
      sortBy: 'CURRENT',
      sortDirection: 'DESC',
      sizeThreshold: 0,
      includeArchived: true,
    });
    const page = v.parse(PositionsPage, answer);
    records.push(...page);
    assertUnmoved(records);
    if (page.length < POSITIONS_PER_PAGE) {
      const completed = await completePositionRecords(records);
      assertWanted();
      assertUnmoved(completed);
      return completed;
    }
  }
  throw new Error('Position snapshot exceeds provider pagination limit');
}

/** The list is sorted by value. One that came twice has pushed another out of sight. */
function assertUnmoved(records: PolymarketPositionRecord[]): void {
  const tokenIds = records.flatMap(({ tokenId }) => tokenId || []);
  if (new Set(tokenIds).size < tokenIds.length) {
    throw new Error('Positions changed during pagination; retry the snapshot');
  }
}
