import { renderAppHook } from '@test/renderAppHook';
import type { ConnectedSandbox } from '@test/sandbox';
import { startTestApp } from '@test/testApp';
import { act, waitFor } from '@testing-library/react';
import { queryClient } from '@/core/query';
import { usePredictionFiltersStore } from '../filters/filtersStore';
import { type UnifiedEventsOptions, useUnifiedEventsInfinite, useUnifiedSearch } from './unifiedEvents';

const EVENTS = '/api/v1/events';

let sandbox: ConnectedSandbox;
/** Which events the backend was asked for. */
let asked: URL[];
beforeEach(async () => {
  ({ sandbox } = await startTestApp({ user: 'guest', now: () => Date.parse('2026-03-02T12:00:00Z') }));
  asked = [];
  const send = globalThis.fetch;
  globalThis.fetch = (input, init) => {
    if (/events|search/.test(String(input))) asked.push(new URL(String(input)));
    return send(input, init);
  };
  act(() => usePredictionFiltersStore.getState().resetFilters());
});

const openList = (options?: UnifiedEventsOptions) => renderAppHook(() => useUnifiedEventsInfinite(options));
/** The app is started again: only what is on the device is left. */
const restart = () => queryClient.clear();

test('every event of our venues comes once, though pages also hold those of others', async () => {
  const { result } = await openList({ pageSize: 50 });
  await waitFor(() => expect(result.current.isSuccess).toBe(true));
  // The second page must not begin where events were left out of the first.
  expect(result.current.totalLoaded).toBeLessThan(50);
  while (result.current.hasNextPage) await act(() => result.current.fetchNextPage());
  const ids = result.current.events.map(({ id }) => id);
  expect(new Set(ids).size).toBe(ids.length);

  const offsets = asked.map(({ searchParams }) => Number(searchParams.get('offset')));
  expect(offsets.length).toBeGreaterThan(2);
  expect(offsets).toEqual(offsets.map((_, page) => page * 50));
  const everything: { id: string }[] = [];
  for (let hasMore = true; hasMore; ) {
    const query = `status=active&limit=200&offset=${everything.length}&platform=polymarket`;
    const page = await (await fetch(`${asked[0]?.origin}${EVENTS}?${query}`)).json();
    everything.push(...page.data);
    hasMore = page.hasMore;
  }
  expect([...ids].sort()).toEqual(everything.map(({ id }) => id).sort());
});

test('an empty page ends the list, even one that promises more', async () => {
  sandbox.faults.add({ kind: 'error', status: 200, path: EVENTS, body: { data: [], hasMore: true } });
  const { result } = await openList();
  await waitFor(() => expect(result.current.isSuccess).toBe(true));
  expect(result.current.hasNextPage).toBe(false);
});

test('the first page is there at the next start, and pages go on behind it', async () => {
  const first = await openList();
  await waitFor(() => expect(first.result.current.isSuccess).toBe(true));
  const { events } = first.result.current;
  await act(() => first.result.current.fetchNextPage());
  first.unmount();
  restart();
  asked = [];

  const { result, firstResult } = await openList();
  expect(firstResult.events).toEqual(events);
  await act(() => result.current.fetchNextPage());
  expect(asked.map(({ searchParams }) => searchParams.get('offset'))).toEqual(['20']);
});

test('a first page that may no longer be read is gone at the next start; any other failure keeps it', async () => {
  const first = await openList();
  await waitFor(() => expect(first.result.current.isSuccess).toBe(true));
  first.unmount();

  const failWith = async (status: number) => {
    restart();
    const repair = sandbox.faults.add({ kind: 'error', status, path: EVENTS, times: Infinity });
    const { result, firstResult, unmount } = await openList({ staleTime: 0 });
    const wasThere = firstResult.events.length > 0;
    await waitFor(() => expect(result.current.failureCount).toBe(1));
    unmount();
    repair();
    return wasThere;
  };
  expect([await failWith(500), await failWith(403), await failWith(500)]).toEqual([true, true, false]);
});

test('while other filters load, the events of those before stay', async () => {
  const { result } = await openList();
  await waitFor(() => expect(result.current.isSuccess).toBe(true));
  const { events } = result.current;
  act(() => usePredictionFiltersStore.getState().setPlatform('hyperliquid'));
  expect(result.current).toMatchObject({ events, isPlaceholderData: true });
  await waitFor(() => expect(result.current.isPlaceholderData).toBe(false));
  expect(result.current.totalLoaded).toBeGreaterThan(0);
  for (const { platform } of result.current.events) expect(platform).toBe('hyperliquid');
});

test('a search begins with two letters, and blanks around them make no other one', async () => {
  const search = (query: string) => renderAppHook(() => useUnifiedSearch(query));
  expect((await search(' b ')).firstResult.fetchStatus).toBe('idle');
  const { result: found } = await search(' bitcoin');
  await waitFor(() => expect(found.current.data?.data.length).toBeGreaterThan(0));
  expect((await search('bitcoin ')).firstResult.data).toBe(found.current.data);
  expect(asked.map(({ search: sent }) => sent)).toEqual(['?q=bitcoin&limit=20&includeCombos=true']);
});
