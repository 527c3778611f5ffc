import { renderAppHook } from '@test/renderAppHook';
import { act, waitFor } from '@testing-library/react';
import { assetOf } from './convertibleAssets.fixture';
import { useConvertRouteStore } from './convertRouteStore';
import { useConvertForm } from './useConvertForm';

const ETH = assetOf('base', 'ETH', 20_000_000_000_000_000n);

test('begins with all but the gas, which a key replaces and a deletion clears', async () => {
  const { result } = await renderAppHook(() => useConvertForm(ETH));
  const enter = (text: string) => act(() => result.current.enterAmount(text));
  expect(result.current.amount).toBe('0.01995');
  enter('0.019950');
  expect(result.current.amount).toBe('0');
  enter('0.01');
  expect(result.current).toMatchObject({ amount: '0.01', amountRaw: '10000000000000000' });
  enter('0.01995');
  enter('0.0199');
  expect(result.current).toMatchObject({ amount: '', amountRaw: '0' });
});

test('only a missing route blocks an asset, and only until there is one', async () => {
  const { result, sandbox } = await renderAppHook(() => useConvertForm(ETH));
  const reason = () => useConvertRouteStore.getState().reasons[ETH.assetKey];
  const settle = (status: string) =>
    waitFor(() => expect(result.current.status).toBe(status), { timeout: 9000 });
  await settle('ready');
  act(() => result.current.enterAmount('0.00001'));
  await settle('error');
  expect(result.current.errorKind).toBe('below-minimum');
  expect(reason()).toBeUndefined();

  const body = { success: false, error: { code: 'NO_ROUTES_FOUND', message: 'No routes found' } };
  const mend = sandbox.faults.add({
    kind: 'error',
    path: /relay\/quote/,
    status: 400,
    body,
    times: Infinity,
  });
  act(() => result.current.enterAmount('0.01'));
  await waitFor(() => expect(reason()).toBe('unsupported-route'), { timeout: 9000 });
  mend();
  act(() => result.current.refresh());
  await settle('ready');
  expect(reason()).toBeUndefined();
});
