/** What somebody thinks of a post or a message. A challenge disagrees; it reports nothing. */
export type StanceReaction = 'helpful' | 'challenge';

export interface StanceCounts {
  helpful: number;
  challenge: number;
}

export interface StanceSnapshot {
  counts: StanceCounts;
  /** A viewer has one stance at most. */
  viewerReaction: StanceReaction | null;
}

export const clampCount = (count: unknown): number =>
  typeof count === 'number' && Number.isFinite(count) ? Math.max(0, Math.floor(count)) : 0;

export const clampCounts = ({ helpful, challenge }: StanceCounts): StanceCounts => ({
  helpful: clampCount(helpful),
  challenge: clampCount(challenge),
});

/** How things stand once the viewer's stance is `next`, before the server has said so. */
export function optimisticSnapshot(
  { counts, viewerReaction }: StanceSnapshot,
  next: StanceReaction | null,
): StanceSnapshot {
  const changed = clampCounts(counts);
  if (viewerReaction) changed[viewerReaction] = Math.max(0, changed[viewerReaction] - 1);
  if (next) changed[next] += 1;
  return { counts: changed, viewerReaction: next };
}
