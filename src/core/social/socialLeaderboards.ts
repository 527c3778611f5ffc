/*
 * Loads the leaderboards of traders and analysts for React components and keeps them fresh. Each
 * hook puts the viewer's key into its query key, runs only when `isSocialReader` allows it, and
 * takes a token for each fetch. The endless trader board and the analyst board also start from a
 * kept copy. The endless board hands the snapshot time from page to page, so that pages of
 * different snapshots are never joined.
 */
import { useInfiniteQuery, useQuery } from '@tanstack/react-query';
import { retryOnce } from '@/core/query/queryClient';
import { useCancelWhenOff } from '@/core/query/useCancelWhenOff';
import { fetchLeaderboardWithCache, readLeaderboardCache } from '@/core/sdk/caches/readCaches';
import { readableData } from './readableData';
import {
  AnalystLeaderboard,
  type AnalystLeaderboardFilter,
  type NuvraLeaderboardFilter,
  NuvraLeaderboardPage,
  type NuvraLeaderboardQuery,
} from './records/leaderboardRecords';
import { getSocialAccessToken, isSocialReader, socialApi, useSocialToken } from './socialClient';
import { socialQueryKeys } from './socialQueryKeys';

export type {
  AnalystLeaderboard,
  AnalystLeaderboardEntry,
  AnalystLeaderboardFilter,
  AnalystLeaderboardViewer,
  NuvraLeaderboardEntry,
  NuvraLeaderboardFilter,
  NuvraLeaderboardPage,
} from './records/leaderboardRecords';

interface Options {
  enabled?: boolean;
}

const POLL_MS = 5000;
const PAGE_SIZE = 50;
const KEEP = { staleTime: 30_000, gcTime: 300_000 } as const;

/** Pages of two snapshots don't belong together: somebody would stand on the board twice, or not at all. */
export const SNAPSHOT_CHANGED = 'LEADERBOARD_SNAPSHOT_CHANGED';
/** The backend has no finished board; the one that is kept stays. */
export const LEADERBOARD_REFRESH_UNAVAILABLE = 'LEADERBOARD_REFRESH_UNAVAILABLE';

/**
 * Any state but "warming" counts as finished, not only "ready".
 */
const isFinal = ({ state }: { state: string }) => state !== 'warming';
/**
 * Decides on polling: a board is due while it is warming or marked stale. Before the first answer
 * there is no page, and nothing is due.
 */
const isDue = (page: NuvraLeaderboardPage | undefined) =>
  page !== undefined && (!isFinal(page) || page.stale);

/** One page of the app's own traders. */
export function useNuvraTraderLeaderboard(query: NuvraLeaderboardQuery, { enabled = true }: Options = {}) {
  const viewer = useSocialToken();
  const queryKey = socialQueryKeys.nuvraLeaderboard(query, viewer.viewerKey);
  const isOn = enabled && isSocialReader(viewer);
  useCancelWhenOff(queryKey, isOn);
  return useQuery({
    queryKey,
    // The token is fetched inside the query function, so each poll and retry uses a current one,
    // not the one from the time of rendering.
    queryFn: async ({ signal }) =>
      socialApi.getNuvraTraderLeaderboard(await getSocialAccessToken(), query, signal),
    enabled: isOn,
    refetchInterval: ({ state }) => (isDue(state.data) ? POLL_MS : false),
    ...KEEP,
    retry: retryOnce,
  });
}

/**
 * Where a later page starts, and the snapshot it has to belong to.
 */
interface PageParam {
  offset: number;
  observedAt: string | null;
}

const FIRST_PAGE: PageParam = { offset: 0, observedAt: null };

/** The whole board, page by page, all of one snapshot. The first page is there at once after a restart. */
export function useInfiniteNuvraTraderLeaderboard(
  { timePeriod, orderBy }: NuvraLeaderboardFilter,
  { enabled = true }: Options = {},
) {
  const viewer = useSocialToken();
  const queryKey = socialQueryKeys.nuvraLeaderboardPages(viewer.viewerKey, { timePeriod, orderBy });
  const isOn = enabled && isSocialReader(viewer);
  useCancelWhenOff(queryKey, isOn);
  const query = useInfiniteQuery({
    queryKey,
    async queryFn({ pageParam: { offset, observedAt }, signal }) {
      const fetchPage = async () =>
        socialApi.getNuvraTraderLeaderboard(
          await getSocialAccessToken(),
          { timePeriod, orderBy, limit: PAGE_SIZE, offset },
          signal,
        );
      // Only the first page goes through the cache. It has no snapshot to match, as it sets the
      // one that the others are compared with.
      if (offset === 0) return fetchLeaderboardWithCache(queryKey, fetchPage, isFinal);
      const page = await fetchPage();
      // Throwing keeps the page out of the list. Each page is compared with the one before it,
      // which ties them all to the first.
      if (page.state !== 'ready' || page.observedAt !== observedAt) throw new Error(SNAPSHOT_CHANGED);
      return page;
    },
    initialPageParam: FIRST_PAGE,
    // A first page of 50 with `nextOffset` 50 leads to offset 50 and the same `observedAt`. A
    // reload works this out again from the new pages, so a new snapshot is followed from the
    // start.
    getNextPageParam: ({ nextOffset, observedAt, state }): PageParam | null =>
      nextOffset !== null && state === 'ready' ? { offset: nextOffset, observedAt } : null,
    initialData() {
      const kept = readLeaderboardCache(queryKey, NuvraLeaderboardPage);
      // The kept page needs its page param beside it, since the two lists must have the same
      // length.
      return kept && { pages: [kept.data], pageParams: [FIRST_PAGE] };
    },
    // Gives the copy its true age. One that is 10 seconds old still counts as fresh under the 30
    // seconds of `staleTime`; without this any copy would.
    initialDataUpdatedAt: () => readLeaderboardCache(queryKey)?.updatedAt,
    enabled: isOn,
    // A reload fetches all loaded pages one after another, so the pause grows with them: three
    // pages wait 15 seconds, one or none waits 5. Polling also goes on after "refresh
    // unavailable", even if the kept board is not due.
    refetchInterval({ state: { data, error } }) {
      if (!isDue(data?.pages[0]) && error?.message !== LEADERBOARD_REFRESH_UNAVAILABLE) return false;
      return POLL_MS * Math.max(1, data?.pages.length ?? 0);
    },
    ...KEEP,
    // Asked again at once, a board that is not ready would still not be.
    retry: (retriesMade, error) =>
      retryOnce(retriesMade, error) &&
      ![SNAPSHOT_CHANGED, LEADERBOARD_REFRESH_UNAVAILABLE].includes(error.message),
  });
  // `refetch` and `fetchNextPage` of the library ignore `enabled`. While the hook is off, this
  // stands in for both and returns the current result without a request.
  const stay = async () => query;
  return {
    ...query,
    // A later page that is refused takes nothing from those before it.
    data: query.isFetchNextPageError ? query.data : readableData(query),
    fetchNextPage: isOn ? query.fetchNextPage : stay,
    refetch: isOn ? query.refetch : stay,
  };
}

/** Whose calls have turned out well. */
export function useSocialAnalystLeaderboard(
  filter: AnalystLeaderboardFilter,
  { enabled = true }: Options = {},
) {
  const viewer = useSocialToken();
  const queryKey = socialQueryKeys.analysts(filter, viewer.viewerKey);
  const query = useQuery({
    queryKey,
    // The whole filter, with its limit and offset, is part of the key, so each page of analysts is
    // kept separately.
    queryFn: ({ signal }) =>
      fetchLeaderboardWithCache(
        queryKey,
        async () => socialApi.getAnalystLeaderboard(await getSocialAccessToken(), filter, signal),
        isFinal,
      ),
    initialData: () => readLeaderboardCache(queryKey, AnalystLeaderboard)?.data,
    initialDataUpdatedAt: () => readLeaderboardCache(queryKey)?.updatedAt,
    enabled: enabled && isSocialReader(viewer),
    ...KEEP,
    retry: retryOnce,
  });
  // Replaces the library's data, which would outlast a failed reload: after a 403 the board is
  // gone here too.
  return { ...query, data: readableData(query) };
}
