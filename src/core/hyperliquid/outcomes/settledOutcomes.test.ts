import { seenInfo } from '@sandbox/world/hyperliquid/traffic.ts';
import { renderAppHook } from '@test/renderAppHook';
import { act, waitFor } from '@testing-library/react';
import { queryClient } from '@/core/query/queryClient';
import { loadInfoClient } from '../loadClients';
import { useSettledOutcomes } from './settledOutcomes';

/** All that somebody has ever traded. The exchange has settled the oldest. */
const TRADED = Array.from({ length: 70 }, (_, index) => 91 + index);

test('many past outcomes are asked for a few at a time, and what is final only once', async () => {
  let passed = 0;
  const { result, sandbox, unmount } = await renderAppHook(() => useSettledOutcomes(TRADED), {
    now: () => Date.now() + passed,
  });
  const asked = () => seenInfo(sandbox, 'settledOutcome').map(({ outcome }) => Number(outcome));
  await waitFor(() => expect(result.current.isSuccess).toBe(true));
  expect(asked().length).toBeLessThanOrEqual(10);
  // The exchange has not had enough of this phone.
  expect(await (await loadInfoClient()).outcomeMeta()).toHaveProperty('outcomes');
  for (let pass = 1; pass < 7; pass += 1) {
    passed += 30_000;
    await act(() => result.current.refetch());
  }
  await waitFor(() =>
    expect(Object.keys(result.current.data)).toEqual(expect.arrayContaining(['91', '92', '93'])),
  );
  expect(new Set(asked()).size).toBe(TRADED.length);

  unmount();
  queryClient.clear();
  const before = asked().length;
  const { result: again } = await renderAppHook(() => useSettledOutcomes([91, 92, 93]));
  await waitFor(() => expect(Object.keys(again.current.data)).toHaveLength(3));
  expect(asked()).toHaveLength(before);
});

test('however many outcomes somebody has traded, each is asked about until it is known, and no longer', async () => {
  const { signOut } = await renderAppHook(() => undefined);
  const info = await loadInfoClient();
  const verdict = await info.settledOutcome({ outcome: 91 });
  const ask = jest.spyOn(info, 'settledOutcome').mockResolvedValue(verdict);
  const many = Array.from({ length: 350 }, (_, outcome) => outcome);
  const { result } = await renderAppHook(() => useSettledOutcomes(many));
  for (let pass = 0; pass < 36; pass += 1) await act(() => result.current.refetch());
  expect(ask).toHaveBeenCalledTimes(many.length);
  expect(Object.keys(result.current.data)).toHaveLength(many.length);
  ask.mockRestore();
  await signOut();
});
