import { act, renderHook, waitFor } from '@testing-library/react';
import { useDerivedValue } from 'react-native-reanimated';
import type { MarketResolverPriceUpdate, MarkPriceUpdate } from '../live/roundEvents';
import { upOrDownWS } from '../live/upOrDownWS';
import { type RealtimePriceBufferOptions, useRealtimePriceBuffer } from './useRealtimePriceBuffer';

const START = Date.parse('2026-03-02T12:00:00Z');
const round = { pair: 'BTCUSDT', roundKey: 'btc-5m', trackPoints: true };

/** The live channel, without its socket. */
const listeners = new Map<string, (event: never) => void>();
const subscriptions: string[] = [];
beforeEach(() => {
  listeners.clear();
  subscriptions.length = 0;
  jest.spyOn(upOrDownWS, 'on').mockImplementation((name, listener) => {
    listeners.set(name, listener as (event: never) => void);
    return () => void listeners.delete(name);
  });
  jest
    .spyOn(upOrDownWS, 'subscribeToMarkets')
    .mockImplementation((assets) => void subscriptions.push(`+${assets}`));
  jest
    .spyOn(upOrDownWS, 'unsubscribeFromMarkets')
    .mockImplementation((assets) => void subscriptions.push(`-${assets}`));
});
afterEach(() => jest.restoreAllMocks());

const tell = (name: 'market_price_update' | 'mark_price_update', event: object) =>
  act(async () => listeners.get(name)?.(event as never));
const resolverPrice = (currentPrice: number, event: Partial<MarketResolverPriceUpdate> = {}) =>
  tell('market_price_update', { slug: 'btc-5m', currentPrice, sourceTimestamp: START, ...event });
const markPrice = (event: Partial<MarkPriceUpdate>) =>
  tell('mark_price_update', { pair: 'BTCUSDT', source: 'chainlink', eventTime: START, ...event });

function watch(initialProps: RealtimePriceBufferOptions) {
  return renderHook(
    (options: RealtimePriceBufferOptions) => {
      const series = useRealtimePriceBuffer(options);
      const { chartData } = series;
      // A chart's own values follow the list, which is always the same one.
      const drawn = useDerivedValue(() => chartData.get().map(({ time, value }) => [time, value]));
      return { ...series, drawn };
    },
    { initialProps },
  );
}

/** The work on the UI thread comes with the next frame. */
const settled = (check: () => void) => waitFor(check);
const pricesOf = ({ points }: { points: readonly { price: number }[] }) => points.map(({ price }) => price);

test('a live price reaches the chart, the ring and the components', async () => {
  const { result, unmount } = watch(round);
  expect([...listeners.keys()]).toEqual(['market_price_update']);
  expect(subscriptions).toEqual(['+BTC']);
  await resolverPrice(100, { sourceTimestamp: START / 1000 });
  await settled(() => expect(result.current.isReady.get()).toBe(true));
  expect(result.current.points).toEqual([{ price: 100, timestamp: START }]);
  expect(result.current.buffer.get()).toMatchObject({ head: 1, count: 1 });

  // So soon after the last and so near to it, it moves the current price only.
  await resolverPrice(100.01, { sourceTimestamp: START + 100 });
  await settled(() => expect(result.current.currentPrice.get()).toBe(100.01));
  expect(result.current.drawn.get()).toEqual([[START / 1000, 100]]);
  expect(result.current.buffer.get().count).toBe(1);
  expect(pricesOf(result.current)).toEqual([100]);

  await resolverPrice(101, { sourceTimestamp: START + 1000 });
  await settled(() => expect(result.current.drawn.get()).toHaveLength(2));
  unmount();
  expect([...listeners.keys()]).toEqual([]);
  expect(subscriptions).toEqual(['+BTC', '-BTC']);
});

test('for components alone, nothing is written to the chart', async () => {
  const { result } = watch({
    ...round,
    trackPoints: 'only',
    initialOpenPrice: 99,
    initialCandleStartTime: START,
  });
  await resolverPrice(100, { sourceTimestamp: START + 1000 });
  expect(pricesOf(result.current)).toEqual([99, 100]);
  await act(() => new Promise((resolve) => setTimeout(resolve, 50)));
  expect(result.current.drawn.get()).toEqual([]);
  expect([result.current.currentPrice.get(), result.current.isReady.get()]).toEqual([0, false]);
});

test('only prices of the round and of its own average count', async () => {
  const { result, rerender } = watch({ ...round, resolverWindowSeconds: 30 });
  await resolverPrice(1, { slug: 'eth-5m' });
  await resolverPrice(2, { resolverWindowSeconds: 60 });
  await resolverPrice(Number.NaN);
  await resolverPrice(0);
  await resolverPrice(3);
  await resolverPrice(4, { resolverWindowSeconds: 30 });
  expect(pricesOf(result.current)).toEqual([3, 4]);
  rerender({ ...round, resolverWindowSeconds: 15 });
  await resolverPrice(5, { resolverWindowSeconds: 60 });
  expect(pricesOf(result.current)).toEqual([3, 4, 5]);
});

test('without a round, prices of the coin count that come from where it is decided', async () => {
  const source = 'https://data.chain.link/streams/btc-usd';
  const { result } = watch({ pair: 'BTCUSDT', resolutionSource: source, trackPoints: true });
  await markPrice({ markPrice: 1, pair: 'ETHUSDT' });
  await markPrice({ markPrice: 2, source: 'binance' });
  await markPrice({ markPrice: 3 });
  expect(pricesOf(result.current)).toEqual([3]);
});

test('the open price stands where the round began, also when it comes late', async () => {
  const { result, rerender } = watch(round);
  await resolverPrice(101, { sourceTimestamp: START + 60_000 });
  rerender({ ...round, initialOpenPrice: 100, initialCandleStartTime: START });
  expect(result.current.points).toEqual([
    { price: 100, timestamp: START },
    { price: 101, timestamp: START + 60_000 },
  ]);
  await settled(() =>
    expect(result.current.buffer.get()).toMatchObject({ openPrice: 100, candleStartTime: START }),
  );
  expect(result.current.drawn.get()).toEqual([
    [START / 1000, 100],
    [START / 1000 + 60, 101],
  ]);
  expect(result.current.currentPrice.get()).toBe(101);

  act(() => result.current.setOpenPrice(99, START));
  await settled(() => expect(result.current.drawn.get()[0]).toEqual([START / 1000, 99]));
  expect(result.current.currentPrice.get()).toBe(101);
  expect(pricesOf(result.current)).toEqual([100, 101]);
});

test('an open price without its time opens a series, and does not pass for a price of now', async () => {
  const { result, rerender } = watch({ ...round, initialOpenPrice: 100 });
  rerender({ ...round, initialOpenPrice: 90 });
  expect(pricesOf(result.current)).toEqual([100]);
  await settled(() => expect(result.current.buffer.get().openPrice).toBe(90));
});

test('another round begins with nothing but its history', async () => {
  const { result, rerender } = watch(round);
  await resolverPrice(100);
  await settled(() => expect(result.current.isReady.get()).toBe(true));
  rerender({ ...round, roundKey: 'btc-next', history: [{ price: 98, timestampMs: START }] });
  expect(result.current.points).toEqual([]);
  await settled(() => expect(result.current.drawn.get()).toEqual([[START / 1000, 98]]));
  expect(result.current.isReady.get()).toBe(false);
  expect(result.current.currentPrice.get()).toBe(0);
  await resolverPrice(100);
  expect(result.current.points).toEqual([]);
});

test('a buffer that only its caller feeds asks for nothing', async () => {
  const { result } = watch({ pair: 'hip4:XYZ:GOLD', enabled: false, trackPoints: true });
  expect([...listeners.keys(), ...subscriptions]).toEqual([]);
  act(() => {
    result.current.pushPrice(3870, START);
    result.current.pushPrice(3870, START);
    result.current.pushPrice(3870.1, START + 1);
  });
  expect(pricesOf(result.current)).toEqual([3870, 3870.1]);
  await settled(() => expect(result.current.currentPrice.get()).toBe(3870.1));
  expect(result.current.buffer.get().count).toBe(3);
  expect(result.current.isReady.get()).toBe(false);
  act(() => result.current.reset());
  expect(result.current.points).toEqual([]);
  await settled(() => expect(result.current.drawn.get()).toEqual([]));
});
