/*
 * Mounts both leaderboard hooks in the test app, lets them load and then makes the backend refuse
 * every board. It shows the difference between a refused later page, which keeps the pages before
 * it, and a refused reload, which clears the data.
 */
import { renderAppHook } from '@test/renderAppHook';
import { startTestApp } from '@test/testApp';
import { act, waitFor } from '@testing-library/react';
import { useInfiniteNuvraTraderLeaderboard, useSocialAnalystLeaderboard } from './socialLeaderboards';

test('a board that the viewer may no longer see leaves the screen; a refused later page takes nothing', async () => {
  const { sandbox } = await startTestApp();
  const { result } = await renderAppHook(() => ({
    traders: useInfiniteNuvraTraderLeaderboard({ timePeriod: 'ALL', orderBy: 'PNL' }),
    analysts: useSocialAnalystLeaderboard({
      ...{ timeframe: '30D', category: 'OVERALL', excludeBots: false, limit: 25, offset: 0 },
    }),
  }));
  await waitFor(() => expect(result.current.traders.data?.pages[0]?.state).toBe('ready'), {
    timeout: 10_000,
  });
  await waitFor(() => expect(result.current.analysts.data).toBeDefined());
  const { fetchNextPage, hasNextPage } = result.current.traders;
  expect(hasNextPage).toBe(true);

  // The fault never runs out, so the hooks' own retry meets it as well.
  sandbox.faults.add({ kind: 'error', path: /leaderboard/, status: 403, times: Number.POSITIVE_INFINITY });
  await act(() => fetchNextPage());
  await waitFor(() => expect(result.current.traders.isFetchNextPageError).toBe(true), { timeout: 10_000 });
  expect(result.current.traders.data?.pages).toHaveLength(1);

  // Reloading replaces the failed next-page state with a plain failure. The 403 then counts
  // against the board itself.
  await act(() => Promise.all([result.current.traders.refetch(), result.current.analysts.refetch()]));
  await waitFor(() => expect(result.current.traders.data).toBeUndefined());
  expect(result.current.analysts.data).toBeUndefined();
}, 30_000);
