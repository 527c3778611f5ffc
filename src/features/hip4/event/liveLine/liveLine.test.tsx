import { openSubscriptions } from '@sandbox/world/hyperliquid/traffic.ts';
import { renderAppHook } from '@test/renderAppHook';
import { act, screen, waitFor } from '@testing-library/react';
import { useHyperliquidStore } from '@/core/hyperliquid/marketData/marketStore';
import { renderSettled } from '@/ui/controls/renderSettled';
import { Hip4LiveLine, markRange } from './Hip4LiveLine';
import { isWorthASample, NO_SAMPLE } from './liveSamples';
import { type Hip4LiveLineData, type Hip4LiveLineOptions, useHip4LiveLineData } from './useHip4LiveLineData';

const store = () => useHyperliquidStore.getState();
const watch = (initialProps: Hip4LiveLineOptions, options = {}) =>
  renderAppHook(useHip4LiveLineData, { initialProps, user: 'guest', ...options });

test('gold moves, followed by the name that the exchange knows', async () => {
  const { result, sandbox, unmount } = await watch(
    { underlyingSymbol: 'xyz:GOLD', targetPrice: '3900' },
    { sockets: true },
  );
  expect(result.current).toMatchObject({ mode: 'underlying', currentPrice: null, referencePrice: 3900 });
  await waitFor(() => expect(result.current.points.length).toBeGreaterThan(1));
  expect(result.current.currentPrice).toBeGreaterThan(3000);
  expect(openSubscriptions(sandbox)).toEqual([{ type: 'activeAssetCtx', coin: 'xyz:GOLD' }]);
  unmount();
  await waitFor(() => expect(openSubscriptions(sandbox)).toEqual([]));
});

test.each([
  [{}, 0.5],
  [{ fallbackProbability: 1 }, 0.99],
  [{ fallbackProbability: 0 }, 0.01],
  [{ underlyingSymbol: 'BTC', targetPrice: 0, fallbackProbability: 0.3 }, 0.3],
])('without a live price, %j shows the chance %d', async (options, chance) => {
  const { result } = await watch(options);
  expect(result.current).toMatchObject({ mode: 'probability', currentPrice: chance, isLive: true });
});

test('a side’s live price carries its line, and another side begins its own', async () => {
  const { result, rerender } = await watch({ probabilityCoin: ' #1010 ', fallbackProbability: 0.4 });
  act(() => store().setSpotAssetContext('#1010', { markPx: 0.62 }));
  act(() => store().setSpotAssetContext('#2010', { midPx: 0.62 }));
  expect(result.current.currentPrice).toBe(0.62);
  const prices = () => result.current.points.map(({ price }) => price);
  expect(prices().at(-1)).toBe(0.62);
  rerender({ probabilityCoin: '#2010', fallbackProbability: 0.1 });
  expect(prices()).toEqual([0.1, 0.62]);
});

test('a switched-off line stands still', async () => {
  const { result } = await watch({ enabled: false, underlyingSymbol: 'BTC', targetPrice: 9 });
  act(() => store().setAssetContext('BTC', { markPx: 10 }));
  expect(result.current).toMatchObject({ currentPrice: 10, points: [] });
});

test.each([
  [100, 800, false],
  [100.01, 740, false],
  [100.01, 800, true],
  [100.03, 10, true],
])('after 100, a price of %d is taken %d ms later: %s', (price, timestamp, taken) => {
  expect(isWorthASample({ price, timestamp }, { price: 100, timestamp: 1 })).toBe(taken);
  expect(isWorthASample({ price, timestamp }, NO_SAMPLE)).toBe(true);
});

describe('the chart', () => {
  const data: Hip4LiveLineData = {
    mode: 'underlying',
    points: [],
    currentPrice: null,
    referencePrice: 100,
    isLive: false,
  };
  const draw = (changes: Partial<Hip4LiveLineData>) =>
    renderSettled(<Hip4LiveLine data={{ ...data, ...changes }} accentColor="#0f0" />);

  test('waits for a price, and for a line to draw', async () => {
    await draw({});
    expect(screen.getByText('Waiting for live underlying price.')).toBeVisible();
    await draw({ isLive: true, currentPrice: 99 });
    expect(screen.getByText('Building live price history.')).toBeVisible();
  });

  test('a chance needs no waiting', async () => {
    await draw({ mode: 'probability', isLive: true, currentPrice: 0.5 });
    expect(screen.getByRole('img', { name: 'Live price: 50.0¢' })).toBeVisible();
  });

  test('two edges have a middle', () => {
    expect(markRange([95, 1050], 'Middle range')).toEqual([
      { value: 95, label: '$95' },
      { value: 1050, label: '$1,050' },
      { valueFrom: 95, valueTo: 1050, fillOpacity: 0.08, label: 'Middle range' },
    ]);
    expect([markRange([1, 2, 3], '').length, markRange([], '').length]).toEqual([3, 0]);
  });
});
