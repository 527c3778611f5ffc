import { useIsFocused } from 'expo-router';
import { useRef } from 'react';
import { useSportsPage } from '@/core/sports/data/sportsQueries';
import type { HubGame } from '@/core/sports/hubGame';
import { buildSportsPageItems } from '../hub/hubList';
import { tidySportsPages } from '../hub/pages/hubData';

/** Enough for most days, so that a search seldom has to wait for more. */
const PAGE_SIZE = 40;

/** The esports games as far as they are loaded, in the server's order. `activeKey` is the view that is shown. */
export function useEsportsGames(activeKey: string) {
  const isFocused = useIsFocused();
  const query = useSportsPage('esports', isFocused, PAGE_SIZE);
  const { data, isError, isFetching, isFetchingNextPage, isFetchNextPageError, hasNextPage } = query;
  const isLoadingMore = useRef(false);

  /** After a failure only somebody who insists (`isForced`) asks again. */
  async function loadMore(isForced = false): Promise<void> {
    const isWanted = isFocused && activeKey !== 'futures' && hasNextPage;
    const isBusy = isFetching || isFetchingNextPage || isLoadingMore.current;
    const hasFailed = isError || isFetchNextPageError;
    if (!isWanted || isBusy || (hasFailed && !isForced)) return;
    isLoadingMore.current = true;
    // The query keeps the error.
    await query.fetchNextPage({ cancelRefetch: false }).catch(() => undefined);
    isLoadingMore.current = false;
  }

  const rows = data ? buildSportsPageItems(tidySportsPages(data.pages)) : [];
  return {
    games: rows.flatMap((row): HubGame[] => ('game' in row ? [row.game] : [])),
    data,
    hasFailed: !data && isError,
    /** More may be on its way, so that an empty list means nothing yet. */
    isIncomplete: !data || (hasNextPage && !isError),
    isFetchingNextPage,
    // After any failure the next page waits, and the list would just end.
    hasFailedToGoOn: hasNextPage && isError,
    hasRefreshFailed: data !== undefined && isError && !hasNextPage,
    loadMore,
    refetch: query.refetch,
  };
}

export type EsportsGames = ReturnType<typeof useEsportsGames>;
