import { seenInfo } from '@sandbox/world/hyperliquid/traffic.ts';
import { renderAppHook } from '@test/renderAppHook';
import { waitFor } from '@testing-library/react';
import { useSpotCandles, useSpotMarkets, useSpotMetaAndMids, useSpotOrderBook } from './spotQueries';

test('a screen reads the spot markets once, and book and candles only of a coin that it has', async () => {
  const { result, sandbox } = await renderAppHook(
    () => [
      useSpotMarkets().data?.[0].tokens,
      useSpotMetaAndMids().data?.allMids,
      useSpotOrderBook('#3010').data?.levels,
      useSpotCandles('#3010').data,
      useSpotCandles('#3010', '1m', 600_000).data,
      useSpotOrderBook(null).isEnabled === false,
      useSpotCandles(undefined).isEnabled === false,
    ],
    { user: 'guest' },
  );
  await waitFor(() => expect(result.current.every(Boolean)).toBe(true), { timeout: 10_000 });

  expect(seenInfo(sandbox, 'spotMetaAndAssetCtxs')).toHaveLength(1);
  const asked = seenInfo(sandbox, 'candleSnapshot').map(({ req }) => {
    const { interval, startTime, endTime } = req as { interval: string; startTime: number; endTime: number };
    return [interval, endTime - startTime];
  });
  expect(Object.fromEntries(asked)).toEqual({ '1h': 10 * 86_400_000, '1m': 600_000 });
});
