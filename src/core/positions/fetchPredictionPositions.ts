import * as v from 'valibot';
import { getPredictionsClient } from '@/core/predictions/predictionsClient';
import { onSignedOut } from '@/core/signOut';
import { completePositionRecords } from './completeRecords';
import { withFreshTrades } from './freshTrades';
import { type PolymarketPositionRecord, PositionsPage, SMALLEST_POSITION } from './positionRecords';
import { readEveryRow } from './readEveryRow';

/** Every snapshot's key begins with this and ends with its account's address. */
export const PREDICTION_POSITIONS_QUERY_KEY = 'prediction-positions';

/** A list that fills no page comes in one piece. In a longer one, a position can slip from page to page unseen. */
export const POSITIONS_PER_PAGE = 100;
/** The venue serves no page beyond this one. */
const LAST_OFFSET = 10_000;

/** By address. Only long lists are kept, as they were told. */
const lastRead = new Map<string, readonly PolymarketPositionRecord[]>();
onSignedOut('positions as last read', () => lastRead.clear());

/** Lost bets stay in the list for good, and can be most of it. A win may have been collected on another device since. */
const isLost = ({ value }: PolymarketPositionRecord) => value === 0;

/**
 * All that an address holds, each once, or a failure: never a part of it. `isAsListed`: without what the venue's list has not heard
 * of yet, whose cost can be a guess.
 */
export async function fetchPredictionPositions(
  address: string,
  signal?: AbortSignal,
  { isAsListed = false } = {},
): Promise<PolymarketPositionRecord[]> {
  const assertWanted = () => {
    if (signal?.aborted) throw new Error('Position read cancelled');
  };
  async function readPage(page: number): Promise<PolymarketPositionRecord[]> {
    assertWanted();
    const answer = await getPredictionsClient().getPositions('polymarket', address, {
      limit: POSITIONS_PER_PAGE,
      offset: page * POSITIONS_PER_PAGE,
      sortBy: 'CURRENT',
      sortDirection: 'DESC',
      sizeThreshold: 0,
      includeArchived: true,
    });
    assertWanted();
    return v.parse(PositionsPage, answer);
  }
  const records = await readEveryRow(() => readPages(readPage), nameRecord, {
    earlier: lastRead.get(address) ?? [],
    isAtRest: isLost,
    rowsPerPage: POSITIONS_PER_PAGE,
    readPage,
  });
  if (records.length > POSITIONS_PER_PAGE) lastRead.set(address, records);
  // A list goes on naming what was sold, with what is left of the last share.
  const held = records.filter(({ size = SMALLEST_POSITION }) => size >= SMALLEST_POSITION);
  const listed = await completePositionRecords(held);
  assertWanted();
  const current = isAsListed ? listed : await withFreshTrades(address, listed);
  const completed = current === listed ? listed : await completePositionRecords(current);
  assertWanted();
  // One that came without its token's id can be one that came with it.
  return [...new Map(completed.map((record) => [nameRecord(record) ?? record, record])).values()];
}

/** A list that leaves out the token's id does so each time. */
function nameRecord({ tokenId, conditionId, outcomeIndex, outcome }: PolymarketPositionRecord) {
  const side = outcomeIndex ?? outcome;
  return tokenId || (conditionId && side !== undefined ? `${conditionId}:${side}` : undefined);
}

async function readPages(
  readPage: (page: number) => Promise<PolymarketPositionRecord[]>,
): Promise<PolymarketPositionRecord[]> {
  const records: PolymarketPositionRecord[] = [];
  for (let page = 0; page * POSITIONS_PER_PAGE <= LAST_OFFSET; page += 1) {
    const read = await readPage(page);
    records.push(...read);
    if (read.length < POSITIONS_PER_PAGE) return records;
  }
  throw new Error('Position snapshot exceeds provider pagination limit');
}
