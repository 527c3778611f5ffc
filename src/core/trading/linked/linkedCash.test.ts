import { allEvents, isTrading } from '@sandbox/world/markets/world.ts';
import { fillOrder, placeOrder } from '@sandbox/world/venue/venueAccount.ts';
import { linkAccounts } from '@test/linkedAccounts';
import { renderAppHook } from '@test/renderAppHook';
import { startTestApp } from '@test/testApp';
import { act, waitFor } from '@testing-library/react';
import { polygonService } from '@/core/chains/evm/PolygonService';
import { useLinkedPredictionAccountsBalance } from '@/features/portfolio/data/useLinkedPredictionAccountsBalance';
import { useBalanceOfLinkedAccount } from './useLinkedPredictionAccountBalance';

afterEach(() => jest.restoreAllMocks());

/** An account with $120, of which an order for 8,000 shares at 1¢ holds back $80. */
async function arrange() {
  const app = await startTestApp();
  const [account] = await linkAccounts(app);
  const { sandbox } = app;
  const market = allEvents(sandbox)
    .flatMap(({ platform, markets }) => (platform === 'polymarket' ? markets : []))
    .find((one) => isTrading(sandbox, one));
  const tokenId = market?.tokenIds[0] ?? '';
  const order = placeOrder(
    sandbox,
    account.holder,
    { tokenId, side: 'BUY', price: 0.01, shares: 8000 },
    true,
  );
  const fill = () => fillOrder(sandbox, account.holder, order, { shares: 8000, price: 0.01 });
  const seen = new Set<string>();
  const open = () =>
    renderAppHook(() => {
      const reading = useBalanceOfLinkedAccount(account);
      if (reading.balance) seen.add(reading.balance);
      return reading;
    });
  return { sandbox, fill, open, seen };
}

test('what an open order holds back can’t be spent', async () => {
  const { open } = await arrange();
  const { result } = await open();
  await waitFor(() => expect(result.current.balance).toBe('40'));
});

test.each(['before', 'after'])('an order that trades %s the cash is read is taken off once', async (when) => {
  const { fill, open, seen } = await arrange();
  const read = polygonService.getCashBalances.bind(polygonService);
  jest.spyOn(polygonService, 'getCashBalances').mockImplementationOnce(async (wallet) => {
    if (when === 'before') fill();
    const cash = await read(wallet);
    if (when === 'after') fill();
    return cash;
  });
  const { result } = await open();
  await waitFor(() => expect(result.current.balance).toBe('40'));
  expect([...seen]).toEqual(['40']);
});

test('orders that nobody can list hold nothing back', async () => {
  const { sandbox, open } = await arrange();
  sandbox.faults.add({
    kind: 'error',
    status: 409,
    path: /linked-accounts\/[^/]+\/orders$/,
    times: Infinity,
  });
  const { result } = await open();
  await waitFor(() => expect(result.current.balance).toBe('120'));
});

test('while the orders can’t be read, the cash on the chain counts, and no one is told that all of it is free', async () => {
  const { sandbox, open } = await arrange();
  const fail = () =>
    sandbox.faults.add({ kind: 'error', path: /linked-accounts\/[^/]+\/orders$/, times: Infinity });
  fail();
  const { result } = await open();
  const all = await renderAppHook(() => useLinkedPredictionAccountsBalance());
  await waitFor(() => expect(all.result.current.cash[0]).toMatchObject({ read: { data: 120 }, inOrders: 0 }));
  expect(result.current).toMatchObject({ balance: undefined, error: expect.any(Error) });

  sandbox.faults.clear();
  await act(() => result.current.refetch());
  await waitFor(() => expect(result.current).toMatchObject({ balance: '40', error: null }));
  fail();
  await act(() => result.current.refetch());
  expect(result.current).toMatchObject({ balance: '40', error: null });
});
