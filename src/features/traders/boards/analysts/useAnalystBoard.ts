import { useEffect, useEffectEvent, useState } from 'react';
import { trackSocialAnalystFilterChanged, trackSocialAnalystLeaderboardViewed } from '@/core/analytics';
import { type AnalystLeaderboardFilter, useSocialAnalystLeaderboard } from '@/core/social/socialLeaderboards';
import { PEOPLE_PER_PAGE } from '../list/BoardPages';

type AnalystFilter = Pick<AnalystLeaderboardFilter, 'timeframe' | 'category' | 'excludeBots'>;

type BoardState = 'loading' | 'error' | 'warming' | 'empty' | 'ready';

function getBoardState({
  data,
  isError,
}: Pick<ReturnType<typeof useSocialAnalystLeaderboard>, 'data' | 'isError'>): BoardState {
  // Before the session is ready nothing has been asked, and so nothing has failed.
  if (!data) return isError ? 'error' : 'loading';
  if (data.entries.length > 0) return 'ready';
  return data.state === 'warming' ? 'warming' : 'empty';
}

/** The analysts' board as somebody has narrowed it. */
export function useAnalystBoard(isActive: boolean) {
  const [filter, setFilter] = useState<AnalystFilter>({
    timeframe: '30D',
    category: 'OVERALL',
    excludeBots: false,
  });
  const [offset, setOffset] = useState(0);
  const board = useSocialAnalystLeaderboard(
    { ...filter, limit: PEOPLE_PER_PAGE, offset },
    { enabled: isActive },
  );
  const entries = board.data?.entries ?? [];
  const state = getBoardState(board);

  const { timeframe, category, excludeBots } = filter;
  const view = `${timeframe}/${category}/${excludeBots}`;
  const tellView = useEffectEvent(() =>
    trackSocialAnalystLeaderboardViewed({ ...filter, state, rowCount: entries.length }),
  );
  // biome-ignore lint/correctness/useExhaustiveDependencies: Another choice is another view, even in the same state.
  useEffect(() => {
    if (isActive && state !== 'loading') void tellView();
  }, [isActive, state, view]);

  return {
    filter,
    offset,
    state,
    entries,
    viewer: board.data?.viewer ?? undefined,
    hasNext: typeof board.data?.nextOffset === 'number',
    /** What is shown could not be read again. */
    hasFailedToRefresh: board.isError && entries.length > 0,
    refetch: board.refetch,
    setOffset,
    choose(change: Partial<AnalystFilter>): void {
      const next = { ...filter, ...change };
      const changed = FILTERS.find(([name]) => next[name] !== filter[name]);
      if (!changed) return;
      setFilter(next);
      setOffset(0);
      void trackSocialAnalystFilterChanged({ ...next, filter: changed[1] });
    },
  };
}

/** Each with its name in reports. */
const FILTERS = [
  ['timeframe', 'timeframe'],
  ['category', 'category'],
  ['excludeBots', 'exclude_bots'],
] as const;
