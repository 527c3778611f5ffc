import { startFastClock } from '@test/clock';
import { renderAppHook } from '@test/renderAppHook';
import { act, waitFor } from '@testing-library/react';
import { useConvertRouteStore } from './convertRouteStore';
import { useConvertibleAssets } from './useConvertibleAssets';

test('a coin of a chain that the backend does not index is worth its live price', async () => {
  const { result } = await renderAppHook(() => useConvertibleAssets(), { sockets: true });
  const coin = () => result.current.ready.find(({ chainID, isNative }) => chainID === 'arbitrum' && isNative);
  await waitFor(() => expect(coin()?.valueUsd).toBeGreaterThan(1), { timeout: 9000 });
});

test('an asset that the bridge had no route for is worth another try five minutes later', async () => {
  const clock = startFastClock();
  const { result, rerender } = await renderAppHook(() => useConvertibleAssets());
  await waitFor(() => expect(result.current.ready).not.toEqual([]), { timeout: 9000 });
  const [asset] = result.current.ready;
  if (!asset) throw new Error('The person holds nothing');
  const isReady = () => result.current.ready.some(({ assetKey }) => assetKey === asset.assetKey);
  act(() => useConvertRouteStore.getState().markBlocked(asset.assetKey, 'unsupported-route'));
  expect(isReady()).toBe(false);
  const pass = (minutes: number) => {
    clock.skip(minutes * 60_000);
    rerender(undefined);
  };
  pass(4);
  expect(isReady()).toBe(false);
  pass(2);
  expect(isReady()).toBe(true);
});
