import { appendChartPoint, mergeChartPoints } from './chartPoints';
import {
  CAPACITY,
  createEmptyBufferWorklet,
  getBufferPointsInWindow,
  getBufferPriceRange,
  type PriceBuffer,
  pushToBuffer,
  shouldSamplePrice,
  updateOpenPrice,
} from './priceBuffer';

const fill = (...entries: [price: number, timestamp: number][]): PriceBuffer =>
  entries.reduce((buffer, entry) => pushToBuffer(buffer, ...entry), createEmptyBufferWorklet());

describe('the ring', () => {
  test('every entry makes a new record, on the same lists', () => {
    const empty = createEmptyBufferWorklet();
    const first = pushToBuffer(empty, 100, 1000);
    expect([first.head, first.count, first.version]).toEqual([1, 1, 1]);
    expect(first).not.toBe(empty);
    expect(first.prices).toBe(empty.prices);
    const opened = updateOpenPrice(first, 99, 500);
    expect(opened).toEqual({ ...first, openPrice: 99, candleStartTime: 500, version: 2 });
  });

  test('a full one forgets its oldest entries', () => {
    const all = Array.from({ length: CAPACITY + 2 }, (_, index): [number, number] => [index + 1, index]);
    const points = getBufferPointsInWindow(fill(...all), 1e9, CAPACITY);
    expect(points).toHaveLength(CAPACITY);
    expect([points[0]?.price, points.at(-1)?.price]).toEqual([3, CAPACITY + 2]);
  });

  test.each([
    ['the first', createEmptyBufferWorklet(), 100, 0, true],
    ['a later one', fill([100, 1000]), 100, 1750, true],
    ['a jump', fill([100, 1000]), 100.03, 1001, true],
    ['a near one at once', fill([100, 1000]), 100.01, 1749, false],
  ])('takes %s', (_, buffer, price, timestamp, taken) => {
    expect(shouldSamplePrice(buffer, price, timestamp)).toBe(taken);
  });

  test('what lies in a window', () => {
    const buffer = fill([10, 1000], [30, 2000], [20, 3000]);
    expect(getBufferPointsInWindow(buffer, 2000, 3000)).toHaveLength(3);
    expect(getBufferPointsInWindow(buffer, 1000, 3000).map(({ price }) => price)).toEqual([30, 20]);
    const opened = updateOpenPrice(buffer, 5, 0);
    const range = (from: PriceBuffer, now: number, withOpen?: boolean) =>
      Object.values(getBufferPriceRange(from, 1000, now, withOpen));
    expect(range(opened, 3000)).toEqual([5, 30]);
    expect(range(opened, 3000, false)).toEqual([20, 30]);
    expect(range(opened, 9000)).toEqual([5, 5]);
    expect(range(buffer, 9000)).toEqual([20, 20]);
    expect(range(createEmptyBufferWorklet(), 0)).toEqual([0, 0]);
  });
});

describe('chart points', () => {
  const points = (...entries: [time: number, value: number][]) =>
    entries.map(([time, value]) => ({ time, value }));
  const appended = (list: ReturnType<typeof points>, price: number, timestampMs: number, most = 9) => {
    appendChartPoint(list, price, timestampMs, most);
    return list;
  };

  test('stay in time order, far enough apart, and the later word counts', () => {
    const list = points([1, 10], [2, 20]);
    expect(appended(list, 21, 2100)).toHaveLength(2);
    expect(appended(list, 30, 3000)).toEqual(points([1, 10], [2, 20], [3, 30]));
    expect(appended(list, 15, 1500)).toEqual(points([1, 10], [1.5, 15], [2, 20], [3, 30]));
    expect(appended(list, 31, 3000)).toEqual(points([1, 10], [1.5, 15], [2, 20], [3, 31]));
  });

  test('a full list keeps where it began', () => {
    expect(appended(points([1, 10], [2, 20], [3, 30]), 40, 4000, 3)).toEqual(
      points([1, 10], [3, 30], [4, 40]),
    );
    expect(mergeChartPoints(points([3, 30], [4, 40]), points([2, 20], [1, 10]), 3)).toEqual(
      points([1, 10], [3, 30], [4, 40]),
    );
  });

  test('prices that are none are left out', () => {
    expect(mergeChartPoints(points([1, 0], [2, Number.NaN]), points([Number.NaN, 1], [3, 3]), 9)).toEqual(
      points([3, 3]),
    );
  });
});
