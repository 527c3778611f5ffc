import { LIVECHART_LAB_SAMPLE as SAMPLE } from './liveChartLabSample';
import {
  buildLiveChartLabMarkers,
  buildLiveChartLabReferenceLines,
  buildLiveChartLabSegments,
  buildLiveChartLabTrades,
} from './sampleMarks';
import {
  LIVECHART_LAB_BASE_TIME as BASE,
  buildLiveChartLabCandles,
  buildLiveChartLabPoints,
  buildLiveChartLabStream,
} from './samplePoints';

it('is the same market on every start, to the cent', () => {
  const { points, candles, liveCandle, threshold, stream, referenceLines, trades } = SAMPLE;
  expect([points.length, candles.length, stream.length]).toEqual([180, 36, 90]);
  expect(points[0]).toEqual({ time: BASE, value: 104.6 });
  expect(points.at(-1)).toEqual({ time: BASE + 179 * 60, value: 123.08 });
  expect(SAMPLE).toMatchObject({ timeWindow: 179 * 60, latestTime: BASE + 179 * 60, latestValue: 123.08 });
  expect(threshold[11]?.value).toBe(107.51);
  expect(candles[0]).toEqual({
    time: BASE,
    open: 104.6,
    high: 107.25,
    low: 104.32,
    close: 106.91,
    volume: 2370,
  });
  expect(liveCandle).toEqual({
    time: BASE + 175 * 60,
    open: 120.26,
    high: 123.42,
    low: 119.98,
    close: 123.08,
    volume: 3988,
  });
  expect([stream[0], stream[89]]).toEqual([
    { time: SAMPLE.latestTime + 60, value: 123.45 },
    { time: SAMPLE.latestTime + 90 * 60, value: 127.23 },
  ]);
  expect(referenceLines).toMatchObject([
    { label: 'Avg entry', value: 116.09 },
    { label: 'Target', value: 128.58 },
    { label: 'Risk band', valueFrom: 115.88, valueTo: 119.18 },
    { label: 'News', from: BASE + 82 * 60, to: BASE + 96 * 60 },
  ]);
  expect(trades.map(({ side, price, size }) => [side, price, size])).toEqual([
    ['buy', 114.84, 0.45],
    ['sell', 117.96, 0.67],
    ['buy', 118.73, 0.89],
    ['sell', 111.27, 1.11],
    ['buy', 105.43, 1.33],
    ['sell', 116.82, 1.55],
  ]);
});

it('never falls through its floor', () => {
  const values = buildLiveChartLabStream([{ time: 0, value: 82 }], 2000).map(({ value }) => value);
  expect(Math.min(...values, ...buildLiveChartLabPoints(5000).map(({ value }) => value))).toBe(82);
});

it('puts the marks of a history that is too short, or empty, on what there is', () => {
  const few = buildLiveChartLabPoints(27);
  const last = few.at(-1)?.value;
  expect(buildLiveChartLabMarkers(few)[0]).toMatchObject({ time: BASE, value: last, data: { index: 28 } });
  expect(buildLiveChartLabTrades(few).map(({ price }) => price)).toEqual([
    few[24]?.value,
    ...Array(5).fill(last),
  ]);
  expect(buildLiveChartLabCandles(few).at(-1)).toMatchObject({ open: few[25]?.value, close: last });

  expect(buildLiveChartLabMarkers([])[7]).toMatchObject({ time: BASE, value: 0 });
  expect(buildLiveChartLabReferenceLines([])).toMatchObject([
    { value: 0 },
    { value: 5.5 },
    { valueFrom: -7.2, valueTo: -3.9 },
    { from: undefined, to: undefined },
  ]);
  expect(buildLiveChartLabSegments([])[1]).toMatchObject({ from: undefined, to: undefined });
  expect(buildLiveChartLabStream([], 1)).toEqual([{ time: BASE + 60, value: 100.37 }]);
});
