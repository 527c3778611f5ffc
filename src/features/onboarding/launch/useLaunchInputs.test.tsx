/*
 * Follows the interests input while the topics can't be read, and again after a later read has
 * succeeded.
 */
import { renderAppHook } from '@test/renderAppHook';
import { startTestApp } from '@test/testApp';
import { act, waitFor } from '@testing-library/react';
import { queryClient } from '@/core/query';
import { marketsExploreQuery } from '@/features/discovery/explore/exploreQuery';
import { useInterestsInput } from './useLaunchInputs';

test('nobody is asked for interests before there are topics to choose from', async () => {
  const { sandbox } = await startTestApp({ firstSteps: true });
  sandbox.faults.add({ kind: 'error', path: '/api/v1/predictions/explore', status: 404, times: 9 });
  // Gathers the answers of all renders in order. A brief "eligible" between "loading" and
  // "not-due" would show here, while `waitFor` alone would miss it.
  const said = new Set<string>();
  const { result } = await renderAppHook(() => {
    const input = useInterestsInput();
    said.add(input);
    return input;
  });
  await waitFor(() => expect(result.current).toBe('not-due'));
  expect([...said]).toEqual(['loading', 'not-due']);

  // The markets tab reads them again.
  sandbox.faults.clear();
  // The hook watches this same query, so fresh topics change its answer without a new mount.
  await act(() => queryClient.refetchQueries(marketsExploreQuery));
  await waitFor(() => expect(result.current).toBe('eligible'));
});
