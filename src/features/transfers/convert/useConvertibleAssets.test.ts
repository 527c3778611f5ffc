import { renderAppHook } from '@test/renderAppHook';
import { waitFor } from '@testing-library/react';
import { useConvertibleAssets } from './useConvertibleAssets';

test('a coin of a chain that the backend does not index is worth its live price', async () => {
  const { result } = await renderAppHook(() => useConvertibleAssets(), { sockets: true });
  const coin = () => result.current.ready.find(({ chainID, isNative }) => chainID === 'arbitrum' && isNative);
  await waitFor(() => expect(coin()?.valueUsd).toBeGreaterThan(1), { timeout: 9000 });
});
