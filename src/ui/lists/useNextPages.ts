import { useEffect, useRef } from 'react';
import { useFrontWatch } from '../charts/surface/useIsInFront';

/** Pages without anything to show that are turned one after the other. */
const MOST_EMPTY_PAGES = 5;

interface PagedQuery {
  hasNextPage: boolean;
  isFetching: boolean;
  isError: boolean;
  dataUpdatedAt: number;
  fetchNextPage: (options: { cancelRefetch: false }) => Promise<unknown>;
}

/**
 * Gives what a list calls near its end. A page can hold nothing that is shown; the list would then wait for a scroll
 * that cannot come, so that the one after it is turned at once. A list that is not on screen has no height, and is at its
 * end at every look: it turns no page before it is seen. Where it is one of several pages of a screen, `isSeen` says so.
 */
export function useNextPages(query: PagedQuery, shownCount: number, isSeen = true): () => void {
  const { hasNextPage, isFetching, isError, dataUpdatedAt, fetchNextPage } = query;
  // A long list that is drawn anew whenever something opens above it holds that up.
  const front = useFrontWatch();
  // A list always wants a first row.
  const wish = useRef({ shownCount: 0, pagesLeft: MOST_EMPTY_PAGES });
  useEffect(() => {
    const turnEmptyPage = () => {
      // A quick answer is told by its time alone: the list may never have been drawn as loading.
      if (isFetching || dataUpdatedAt === 0) return;
      if (shownCount !== wish.current.shownCount) {
        wish.current = { shownCount, pagesLeft: shownCount === 0 ? MOST_EMPTY_PAGES : 0 };
      }
      if (!hasNextPage || isError || wish.current.pagesLeft === 0 || !isSeen || !front.isInFront()) return;
      wish.current.pagesLeft -= 1;
      void fetchNextPage({ cancelRefetch: false });
    };
    turnEmptyPage();
    return front.onChange(turnEmptyPage);
  }, [shownCount, hasNextPage, isFetching, isError, dataUpdatedAt, isSeen, fetchNextPage, front]);
  return () => {
    wish.current = { shownCount, pagesLeft: MOST_EMPTY_PAGES };
    // Asked for twice in one moment, it is the same page.
    if (hasNextPage && !isFetching && isSeen && front.isInFront())
      void fetchNextPage({ cancelRefetch: false });
  };
}
