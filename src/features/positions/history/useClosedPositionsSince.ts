import { useEffect, useEffectEvent } from 'react';
import { getReadState } from '@/core/query/readState';
import type { PolymarketClosedPosition } from './historyRecords';
import { useLostPositions, withLostPositions } from './lostPositions';
import { type HistoryQueryOptions, usePolymarketClosedPositions } from './usePolymarketHistory';

interface ClosedPositionsOptions extends HistoryQueryOptions {
  /** In milliseconds. Without it, every position that was ever closed. */
  since?: number;
}

/**
 * The closed positions of a whole period, for figures over it: they are right only once `isComplete` is true. Lost bets
 * are among them, wherever the backend lists them.
 * The list can reach further back, and grows while its pages arrive.
 */
export function useClosedPositionsSince({ since = 0, enabled = true }: ClosedPositionsOptions = {}) {
  const query = usePolymarketClosedPositions({ enabled });
  const { lost, read, refetch } = useLostPositions({ enabled });
  const heldState = getReadState([read]);
  const { closedPositions: rows, isEnabled, hasLoaded, hasMore, isFetching, isError, fetchMore } = query;
  const oldest = (rows.at(-1)?.timestamp ?? Number.POSITIVE_INFINITY) * 1000;
  const isListComplete = hasLoaded && (!hasMore || oldest < since);
  const isComplete = isListComplete && heldState === 'complete';
  const hasFailed = (isError && !isListComplete) || heldState === 'failed';

  const isIdle = isEnabled && hasLoaded && !isFetching && !isError;
  // Each page that arrives asks for the next one.
  const nextFrom = isIdle && !isListComplete ? rows.length : undefined;
  const readOn = useEffectEvent(() => void fetchMore());
  useEffect(() => {
    if (nextFrom !== undefined) readOn();
  }, [nextFrom]);

  return {
    closedPositions: withLostPositions(dropRepeated(rows), lost),
    isComplete,
    isLoading: enabled && !isComplete && !hasFailed,
    /** The period can't be shown; a failed refresh of one that was complete doesn't count. */
    isError: hasFailed,
    /** Reads all of it again, or goes on where it failed. */
    async retry(): Promise<void> {
      await Promise.all([
        heldState !== 'complete' && refetch(),
        hasLoaded && !isListComplete ? fetchMore() : query.fetchClosedPositions(),
      ]);
    },
  };
}

/** Something that closes between two reads moves the rest of the list down, so that pages overlap. */
function dropRepeated(positions: readonly PolymarketClosedPosition[]): PolymarketClosedPosition[] {
  const unique = new Map(
    positions.map((position, index) => {
      const { conditionId, asset, timestamp } = position;
      return [conditionId || asset ? [conditionId, asset, timestamp].join(':') : index, position];
    }),
  );
  return [...unique.values()];
}
