import { act, renderHook } from '@testing-library/react';
import { createLiveChartLabSample, LIVECHART_LAB_SAMPLE as SAMPLE } from './sample/liveChartLabSample';
import { useLabFeed } from './useLabFeed';

function start() {
  const report = jest.fn();
  const { result } = renderHook(() => useLabFeed(report));
  const tick = (times: number) => {
    for (let count = 0; count < times; count += 1) act(() => result.current.tick());
  };
  return { lab: () => result.current, tick, report };
}

it('feeds on through the end of its stream: time rises, the values come again, and old points go', () => {
  const { lab, tick, report } = start();
  tick(1);
  expect(report).toHaveBeenLastCalledWith('Feed tick 1: $123.45');
  expect(lab().latest.get()).toBe(123.45);
  expect(lab().threshold.get().at(-1)).toEqual({
    time: SAMPLE.latestTime + 60,
    // 0.82 of the last one and 0.18 of the price.
    value: Number(((SAMPLE.threshold.at(-1)?.value ?? 0) * 0.82 + 123.45 * 0.18).toFixed(2)),
  });
  expect(
    lab()
      .series.get()
      .map(({ value }) => value),
  ).toEqual([123.45, 84.28, 109.01]);

  tick(99);
  expect(report).toHaveBeenLastCalledWith(`Feed tick 100: $${SAMPLE.stream[9]?.value.toFixed(2)}`);
  expect(lab().now).toBe(SAMPLE.latestTime + 100 * 60);
  const times = Array.from({ length: 240 }, (_, index) => lab().now - (239 - index) * 60);
  const { points, threshold, series } = lab();
  for (const history of [points.get(), threshold.get(), ...series.get().map(({ data }) => data)]) {
    expect(history.map(({ time }) => time)).toEqual(times);
  }
});

it('keeps a series hidden while it is fed, and starts over from a sample that nobody has changed', () => {
  const { lab, tick, report } = start();
  const fresh = () => {
    const { points, latest, candles, liveCandle, series, markers, trades, threshold, now } = lab();
    const values = [points, latest, candles, liveCandle, series, markers, trades, threshold];
    return [...values.map((value) => value.get()), now];
  };
  const atFirst = fresh();
  const hidden = lab()
    .series.get()
    .map((one) => ({ ...one, visible: one.id !== 'market' }));
  lab().series.set(hidden);
  tick(3);
  expect(
    lab()
      .series.get()
      .map(({ visible }) => visible),
  ).toEqual([true, false, true]);

  act(() => lab().reset());
  expect(report).toHaveBeenLastCalledWith('Sample reset to the extracted fixture.');
  expect(fresh()).toEqual(atFirst);
  expect(SAMPLE).toEqual(createLiveChartLabSample());
  tick(1);
  expect(report).toHaveBeenLastCalledWith('Feed tick 1: $123.45');
});
