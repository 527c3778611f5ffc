import { renderAppHook } from '@test/renderAppHook';
import { act } from '@testing-library/react';
import { useInitializePrices } from './useInitializePrices';
import { usePrices } from './usePrices';

it('is marked ready without a fetch, and keeps its prices over a failed refresh', async () => {
  const { result, rerender, sandbox } = await renderAppHook(
    (enabled: boolean) => {
      useInitializePrices(enabled);
      return usePrices();
    },
    { initialProps: false },
  );
  expect(result.current.arePricesReady).toBe(false);
  rerender(true);
  expect(result.current).toMatchObject({ arePricesReady: true, hasPrices: false });

  await act(() => result.current.refreshPrices());
  expect(result.current).toMatchObject({ hasPrices: true, error: null, lastUpdated: expect.any(Date) });
  sandbox.faults.add({ kind: 'error', path: '/api/price-service', status: 400 });
  await act(() => result.current.refreshPrices());
  expect(result.current).toMatchObject({ hasPrices: true, isLoading: false, error: expect.any(String) });
});
