import { act, renderHook } from '@testing-library/react';
import { readServerSeconds, setClockBy } from '@/core/serverClock';
import { useRoundSeconds } from '@/features/rounds/chart/useRoundSeconds';
import { isMarketLive } from '@/features/rounds/orders/roundOrder';
import { roundOf } from './round.fixture';

test('a phone that is a minute ahead counts a round down by the server’s clock', async () => {
  jest.useFakeTimers({ now: 1_340_000 });
  const round = roundOf('a');
  const { result } = renderHook(() => useRoundSeconds(round.candleEndTime, true));
  expect(isMarketLive(round, result.current)).toBe(false);
  const answer = (serverTimeMs: number | undefined, takesMs: number) =>
    act(() =>
      setClockBy(async () => {
        jest.setSystemTime(Date.now() + takesMs);
        return { serverTimeMs };
      }),
    );

  await answer(1_280_100, 200);
  expect([result.current, isMarketLive(round, result.current)]).toEqual([1280, true]);
  act(() => jest.advanceTimersByTime(2000));
  expect(result.current).toBe(1282);

  // A slow answer may have been written at any moment of its way: the clock is right already.
  const serverNow = readServerSeconds() * 1000;
  await answer(serverNow + 2000, 20_000);
  await answer(undefined, 0);
  expect(readServerSeconds()).toBe(serverNow / 1000 + 20);
});
