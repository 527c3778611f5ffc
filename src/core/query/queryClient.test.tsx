/*
 * Runs the app's one query client, with its real defaults, through failures, lost networks,
 * sign-outs and changes of person. Reads and writes are mocks whose calls are counted, so that a
 * number of attempts shows which retry or refetch rule took effect. The cache, the network state,
 * the focus state and the session identity are shared by the tests: the cache is emptied before
 * each one, and a test that goes offline or leaves the foreground comes back itself.
 */
import { focusManager, QueryClientProvider, useMutation, useQuery } from '@tanstack/react-query';
import { setOnline } from '@test/network';
import { act, renderHook, waitFor } from '@testing-library/react';
import type { ReactNode } from 'react';
import { captureHandledError } from '@/core/analytics/errors/handledErrors';
import { NuvraError } from '@/core/sdk/NuvraError';
import { OwnerChangedError, provideSessionIdentity } from '@/core/session/owner';
import { clearAfterSignOut } from '@/core/signOut';
import { queryClient, repeatableMutation } from '.';
import { retryOnce } from './queryClient';

jest.mock('@/core/analytics/errors/handledErrors');

// Data stays fresh for five minutes, so an answer left by an earlier test could spare the next one
// its read, and the counts would be wrong.
beforeEach(() => {
  jest.clearAllMocks();
  queryClient.clear();
});

// The number is the attempts in all: the first try and up to three retries make 4. A status from
// 400 to 499 ends it after 1, whereas 503, 0 or no status at all goes on. The last column is about
// the report alone: a 404 is not retried but is reported, while a failed sign-in and a change of
// owner are neither.
test.each([
  ['network', new NuvraError('Network error', 'NETWORK_ERROR', 0), 4, true],
  ['server', new NuvraError('Broken', 'UNKNOWN_ERROR', 503), 4, true],
  ['no status', new Error('Odd'), 4, true],
  ['time-out of the SDK', new NuvraError('Request timeout', 'TIMEOUT', 408), 1, true],
  ['not found', new NuvraError('No such market', 'NOT_FOUND', 404), 1, true],
  ['signed out', new NuvraError('Authentication failed (/v1/me)', 'AUTH_FAILED', 401), 1, false],
  ['not theirs any more', new OwnerChangedError(), 1, false],
])('a query that fails with "%s"', async (_name, error, attempts, reported) => {
  const queryFn = jest.fn().mockRejectedValue(error);
  // `fetchQuery` doesn't retry unless told to; here the client's default `retry` tells it. The
  // delay of 0 only spares the test the growing pauses between tries.
  await expect(queryClient.fetchQuery({ queryKey: ['prediction', 1], queryFn, retryDelay: 0 })).rejects.toBe(
    error,
  );
  expect(queryFn).toHaveBeenCalledTimes(attempts);
  expect(captureHandledError).toHaveBeenCalledTimes(reported ? 1 : 0);
  if (reported) {
    expect(captureHandledError).toHaveBeenCalledWith(error, {
      location: 'queryClient.query',
      level: 'warning',
      deduplicate: true,
      tags: { 'query.family': 'prediction' },
    });
  }
});

// A promise may reject with undefined. The error handler reads `message` only after an
// `instanceof` check, so such a failure is reported like any other and doesn't break the handler.
test('a query that fails with nothing at all keeps its failure', async () => {
  const queryFn = () => Promise.reject();
  await expect(
    queryClient.fetchQuery({ queryKey: ['portfolio', 'odd'], queryFn, retry: false }),
  ).rejects.toBeUndefined();
  expect(captureHandledError).toHaveBeenCalledTimes(1);
});

test('a query may fail in silence, and a key without a family is called unknown', async () => {
  const queryFn = () => Promise.reject(new NuvraError('No', 'NO', 404));
  const retry = false;
  await queryClient
    .fetchQuery({ queryKey: ['portfolio', 'quiet'], queryFn, retry, meta: { suppressGlobalError: true } })
    .catch(() => undefined);
  expect(captureHandledError).not.toHaveBeenCalled();
  // @ts-expect-error: no family
  await queryClient.fetchQuery({ queryKey: [7], queryFn, retry }).catch(() => undefined);
  // The first element of this key is the number 7, and only a string counts as a family.
  expect(captureHandledError).toHaveBeenCalledWith(
    expect.anything(),
    expect.objectContaining({ tags: { 'query.family': 'unknown' } }),
  );
});

// `retry: 1` is a plain count, so the rule that stops queries at a 400 is not asked: the refused
// write is still sent a second time. The report comes from the mutation's `onError`, which runs
// after the last try and not after each.
test.each([
  ['a mutation is tried once', {}, 1],
  ['one that may be repeated is tried twice', repeatableMutation, 2],
])('%s, at once even when offline, and reported once', async (_name, options, attempts) => {
  // With the library's usual network mode the write would pause here and never reach "error";
  // `networkMode: 'always'` lets it run.
  setOnline(false);
  const mutationFn = jest.fn().mockRejectedValue(new NuvraError('Refused', 'NO', 400));
  const { result } = renderHook(() => useMutation({ mutationFn, ...options, retryDelay: 0 }), { wrapper });
  act(() => result.current.mutate());
  await waitFor(() => expect(result.current.status).toBe('error'));
  expect(mutationFn).toHaveBeenCalledTimes(attempts);
  expect(captureHandledError).toHaveBeenCalledTimes(1);
  setOnline(true);
});

test('a read without a network fails at once, and is made when there is one again', async () => {
  setOnline(false);
  const queryFn = jest.fn().mockRejectedValueOnce(new TypeError('Failed to fetch')).mockResolvedValue('here');
  const { result } = renderHook(() => useQuery({ queryKey: ['portfolio', 'offline'], queryFn }), { wrapper });
  // "idle" is the point: a read that waited for the network would be "paused". It is tried once,
  // as the retry rule gives up while offline, and `refetchOnReconnect` makes the second call
  // later.
  await waitFor(() => expect(result.current).toMatchObject({ status: 'error', fetchStatus: 'idle' }));
  expect(queryFn).toHaveBeenCalledTimes(1);
  await act(async () => setOnline(true));
  await waitFor(() => expect(result.current.data).toBe('here'));
});

// The default rule refuses to retry an `OwnerChangedError`. `retryOnce` lets it pass while no
// retry has been made (0 < 1), so the second call can bring the answer.
test('what was asked while the session was still being restored is asked once more', async () => {
  const queryFn = jest.fn().mockRejectedValueOnce(new OwnerChangedError()).mockResolvedValue('mine');
  const { result } = renderHook(
    () => useQuery({ queryKey: ['portfolio', 'restoring'], queryFn, retry: retryOnce, retryDelay: 0 }),
    { wrapper },
  );
  await waitFor(() => expect(result.current.data).toBe('mine'));
});

test('signing out takes the data off the screens that are still open, and out of the cache', async () => {
  const queryFn = jest.fn().mockResolvedValueOnce('balance of the first person');
  const { result } = renderHook(() => useQuery({ queryKey: ['portfolio', 'balance'], queryFn }), { wrapper });
  await waitFor(() => expect(result.current.data).toBe('balance of the first person'));

  // From here on a further read never ends, so no new answer can cover up old data that stayed on
  // the screen.
  queryFn.mockReturnValue(new Promise(() => undefined));
  // No screen watches this entry, so only emptying the cache can remove it.
  queryClient.setQueryData(['portfolio', 'closed screen'], 'secret');
  await act(async () => void (await clearAfterSignOut()));
  await waitFor(() => expect(result.current.data).toBeUndefined());
  expect(queryClient.getQueryData(['portfolio', 'closed screen'])).toBeUndefined();
  expect(queryClient.getQueryData(['portfolio', 'balance'])).toBeUndefined();
});

test('nor does what the device had kept for a screen come back to it', async () => {
  // Offline: nothing newer has replaced the answer of an earlier run.
  const queryFn = () => new Promise<string>(() => undefined);
  // `initialData` is called when a query is created, so this variable plays the device's storage.
  // Resetting a query brings back the data it began with, which is why the sign-out also sets the
  // data to undefined after the reset.
  let kept: string | undefined = 'history of the first person';
  const { result } = renderHook(
    () =>
      useQuery({
        queryKey: ['portfolio', 'history'],
        queryFn,
        initialData: () => kept,
        initialDataUpdatedAt: 1,
      }),
    { wrapper },
  );
  expect(result.current.data).toBe('history of the first person');
  await act(async () => {
    // Storage is emptied first: the open screen may create its query anew after the cache is
    // cleared, and would otherwise begin with the old history again.
    kept = undefined;
    await clearAfterSignOut();
  });
  await waitFor(() => expect(result.current.data).toBeUndefined());
});

// The first try always goes out for "ada", and the identity changes while it runs. Before the
// second, the guard compares: "ben" is somebody else, so the write isn't called again and the
// count stays 1. With null nobody else has signed in, and the one allowed retry makes 2.
test.each([
  ['in the name of the next person', 'ben', 1],
  ['but still for the person who asked', 'ada', 2],
  ['and by a sign-out itself', null, 2],
])('a failed write is not tried again %s', async (_name, next, attempts) => {
  let subject: string | null = 'ada';
  provideSessionIdentity(() => ({ subject, generation: 0 }));
  const mutationFn = jest.fn().mockImplementation(async () => {
    subject = next;
    throw new NuvraError('Request timeout', 'TIMEOUT', 408);
  });
  const { result } = renderHook(() => useMutation({ ...repeatableMutation, mutationFn, retryDelay: 0 }), {
    wrapper,
  });
  act(() => result.current.mutate());
  await waitFor(() => expect(result.current.status).toBe('error'));
  expect(mutationFn).toHaveBeenCalledTimes(attempts);
});

test('a write that is still being prepared is not sent for the next person', async () => {
  let subject = 'ada';
  provideSessionIdentity(() => ({ subject, generation: 0 }));
  const mutationFn = jest.fn();
  // The owner is noted in the mutation cache's `onMutate`, which runs before this one. Were it
  // noted only when the write is sent, "ben" would count as the person who asked, and the write
  // would go out.
  const onMutate = async () => {
    await queryClient.cancelQueries();
    subject = 'ben';
  };
  const { result } = renderHook(() => useMutation({ mutationFn, onMutate }), { wrapper });
  act(() => result.current.mutate());
  await waitFor(() => expect(result.current.status).toBe('error'));
  expect(mutationFn).not.toHaveBeenCalled();
});

describe('what a write has had read anew', () => {
  afterEach(() => jest.useRealTimers());

  /** A screen with two reads, and a write that changes the first. */
  async function openScreen() {
    // Has to come before the screen is rendered, so that the client's five-second timer is started
    // on the fake clock.
    jest.useFakeTimers();
    const read = () => jest.fn().mockResolvedValue('answer');
    const [changed, other, left] = [read(), read(), read()];
    const { result, unmount } = renderHook(
      () => {
        useQuery({ queryKey: ['social', 'changed'], queryFn: changed });
        useQuery({ queryKey: ['social', 'other'], queryFn: other });
        // Runs while the mutation still counts as under way, which is what makes
        // `invalidateQueries` plan the later read. The same call after the write had ended would
        // read only once.
        const onSettled = () => void queryClient.invalidateQueries({ queryKey: ['social', 'changed'] });
        return useMutation({ mutationFn: async () => 'done', onSettled });
      },
      { wrapper },
    );
    // This key begins with the invalidated one and so matches it, but no screen observes it. It is
    // read here and never again; with the one read of "other" that makes the 2 that `others`
    // should give.
    await queryClient.fetchQuery({ queryKey: ['social', 'changed', 'left'], queryFn: left });
    const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));
    await pass(0);
    const write = () => act(() => result.current.mutateAsync());
    return { changed, unmount, write, pass, others: () => other.mock.calls.length + left.mock.calls.length };
  }

  // Opening reads once, and each write reads at once, which makes 3. The first write would be
  // followed up at 5000 ms, but the second, at 3000, restarts the timer for 8000: at 7900 there
  // are still 3 reads, at 8000 there are 4. Both writes share that one later read.
  test('is read once more, five seconds after the last of several', async () => {
    const { changed, write, pass, others } = await openScreen();
    await write();
    await pass(3000);
    await write();
    expect(changed).toHaveBeenCalledTimes(3);
    await pass(4900);
    expect(changed).toHaveBeenCalledTimes(3);
    await pass(100);
    expect(changed).toHaveBeenCalledTimes(4);
    await pass(60_000);
    expect([changed.mock.calls.length, others()]).toEqual([4, 2]);
  });

  test('is read neither in the background nor for somebody who has left', async () => {
    const { changed, write, pass, unmount } = await openScreen();
    await write();
    // The timer runs out in the background, where the client waits for the focus instead of
    // reading. The focus alone wouldn't cause the third read, as this query isn't polled.
    focusManager.setFocused(false);
    await pass(60_000);
    expect(changed).toHaveBeenCalledTimes(2);
    await act(async () => focusManager.setFocused(true));
    expect(changed).toHaveBeenCalledTimes(3);

    await write();
    await act(async () => void (await clearAfterSignOut()));
    await pass(0);
    // Counted only now, since the screen is still open and may ask afresh after the sign-out. The
    // planned read remembers query objects, not keys, so a new query under the same key isn't
    // taken for the old one.
    const asked = changed.mock.calls.length;
    await pass(60_000);
    expect(changed).toHaveBeenCalledTimes(asked);
    unmount();
  });

  // The query outlives its screen in the cache, for longer than the minute that passes here, but
  // without an observer it is not active, and the later read takes active queries only.
  test('is not read for a screen that was closed', async () => {
    const { changed, write, pass, unmount } = await openScreen();
    await write();
    unmount();
    await pass(60_000);
    expect(changed).toHaveBeenCalledTimes(2);
  });
});

// The data is still fresh when the network returns; `refetchOnReconnect: 'always'` reads it all
// the same. Coming back to the app reads nothing, because no `refetchInterval` is set.
test('an open query is read anew when the network returns, fresh or not, but not when the app does', async () => {
  const queryFn = jest.fn().mockResolvedValue(1);
  const { result } = renderHook(() => useQuery({ queryKey: ['portfolio', 'prices'], queryFn }), { wrapper });
  await waitFor(() => expect(result.current.isSuccess).toBe(true));

  await act(async () => {
    focusManager.setFocused(false);
    focusManager.setFocused(true);
  });
  expect(queryFn).toHaveBeenCalledTimes(1);

  await act(async () => {
    setOnline(false);
    setOnline(true);
  });
  await waitFor(() => expect(queryFn).toHaveBeenCalledTimes(2));
});

// A polled query is read on return only when it is stale. Right after the first answer it is
// younger than 20 seconds, so the count stays 1; dated back by an hour, it is read at once,
// without waiting for the 30-second interval.
test('what is polled is read at once when the app is back, if it has become old meanwhile', async () => {
  const polls = jest.fn().mockResolvedValue('now');
  const queryKey = ['portfolio', 'polled'] as const;
  const options = { queryKey, queryFn: polls, staleTime: 20_000, refetchInterval: 30_000 };
  renderHook(() => useQuery(options), { wrapper });
  await waitFor(() => expect(polls).toHaveBeenCalledTimes(1));
  const comeBack = () =>
    act(async () => {
      focusManager.setFocused(false);
      focusManager.setFocused(true);
    });
  await comeBack();
  expect(polls).toHaveBeenCalledTimes(1);
  queryClient.setQueryData(queryKey, 'hours ago', { updatedAt: Date.now() - 3_600_000 });
  await comeBack();
  expect(polls).toHaveBeenCalledTimes(2);
});

function wrapper({ children }: { children: ReactNode }) {
  return <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>;
}
