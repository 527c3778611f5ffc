import { useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import type { BookmarkEntry } from '@/core/markets/bookmarks/bookmarksStore';
import { extractEventOutcomes, isOpenForTrading } from '@/core/markets/outcomes/eventOutcomes';
import { unifiedEventQueryOptions } from '@/core/markets/priceHistory';
import type { UnifiedEvent } from '@/core/predictions/unifiedRecords';
import { holdFailure } from '@/core/query/readState';
import { useIsAppActive } from '@/core/sdk/useIsAppActive';

/** The socket tells of prices, but not that trading has stopped. */
const REFRESH_MS = 30_000;
/** A decided market prices its winner at a dollar. */
const WINNING_PRICE = 0.999;

export type SavedEvent =
  | { state: 'loading' }
  | { state: 'trading'; event: UnifiedEvent }
  /** `result` is the answer that came true; nothing while there is none. */
  | { state: 'ended'; event: UnifiedEvent; isResolved: boolean; result?: string }
  /** It could not be read. It is asked for again by itself, and when somebody wants it. */
  | { state: 'unknown'; retry: () => void };

/**
 * A saved event as it is now. The copy that was saved with it may be weeks old: its prices are never shown, and nothing
 * is bought from it.
 */
export function useSavedEvent({ slug }: BookmarkEntry, isShown: boolean): SavedEvent {
  const isActive = useIsAppActive() && isShown;
  const query = useQuery({
    ...unifiedEventQueryOptions(slug),
    refetchInterval: ({ state }) => isActive && state.data?.status !== 'resolved' && REFRESH_MS,
  });
  const { data, isStale, refetch } = query;
  const { isError } = holdFailure(query);
  // Back from another screen after a while, the interval would let the person wait.
  const isOutdated = isActive && isStale && !isError;
  useEffect(() => {
    if (isOutdated) void refetch({ cancelRefetch: false });
  }, [isOutdated, refetch]);

  const ended = data && describeEnd(data);
  if (ended?.isResolved) return ended;
  // A feed may have lent the event as it was when it was listed. That is no fresh read, either.
  if (data && !isStale) return ended ?? { state: 'trading', event: data };
  return isError ? { state: 'unknown', retry: () => void refetch() } : { state: 'loading' };
}

/** How an event ended; nothing while it trades. */
function describeEnd(event: UnifiedEvent): Extract<SavedEvent, { state: 'ended' }> | undefined {
  const markets = event.markets ?? [];
  if (event.status === 'active' && markets.some(isOpenForTrading)) return undefined;
  const isResolved =
    event.status === 'resolved' ||
    (markets.length > 0 && markets.every(({ status }) => status === 'resolved'));
  const winners = extractEventOutcomes(event, { includeClosed: true })
    .filter(({ probability }) => probability >= WINNING_PRICE)
    .map(({ label }) => label);
  return { state: 'ended', event, isResolved, result: (isResolved && winners.join(', ')) || undefined };
}
