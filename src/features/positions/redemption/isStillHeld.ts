import type { PolymarketPositionRecord } from '@/core/positions/positionRecords';

interface Redeemable {
  /** Can be empty. The position is then known by its market. */
  tokenId?: string;
  conditionId?: string;
}

/** Whether a snapshot of the account still has the position. */
export const isStillHeld = (
  { tokenId, conditionId }: Redeemable,
  snapshot: readonly PolymarketPositionRecord[],
): boolean =>
  snapshot.some((record) => (tokenId ? record.tokenId === tokenId : record.conditionId === conditionId));
