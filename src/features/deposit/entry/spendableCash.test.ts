import { balanceOf, mint } from '@sandbox/world/chains/ledger.ts';
import { tokenBySymbol } from '@sandbox/world/chains/tokens.ts';
import { arrangeAccount } from '@sandbox/world/hyperliquid/arrange.ts';
import { startFastClock } from '@test/clock';
import { renderAppHook } from '@test/renderAppHook';
import { startTestApp, type TestApp } from '@test/testApp';
import { act, waitFor } from '@testing-library/react';
import { queryClient } from '@/core/query';
import { getReceivingAddress } from './useBridgeableTokens';
import { useSpendableCash } from './useSpendableCash';
import { useWithdrawBalance } from './useWithdrawBalance';

const SLOW = { timeout: 20_000 };

/** Leaves this much in a wallet on Polygon, in base units. */
function hold({ sandbox }: TestApp, wallet: string, symbol: string, units: bigint): void {
  const { asset } = tokenBySymbol('polygon', symbol);
  mint(sandbox, 'polygon', wallet, asset, units - balanceOf(sandbox, 'polygon', wallet, asset));
}

test('cash is that of both platforms, and follows a deposit', async () => {
  const app = await startTestApp();
  hold(app, app.person.venue, 'pUSD', 10_500_000n);
  arrangeAccount(app.sandbox, app.person.evm, { spot: '2.25', perps: '0', abstraction: 'default' });
  const { result, rerender } = await renderAppHook(useSpendableCash);
  await waitFor(
    () =>
      expect(result.current).toMatchObject({
        total: 12.75,
        primary: 10.5,
        secondary: 2.25,
        isLoading: false,
        isUnknown: false,
      }),
    SLOW,
  );
  const before = result.current;
  rerender();
  expect(result.current).toBe(before);

  hold(app, app.person.venue, 'pUSD', 35_500_000n);
  await act(() => queryClient.invalidateQueries({ queryKey: ['polymarket-balance'] }));
  await waitFor(() => expect(result.current.total).toBe(37.75));
});

test('another wallet shows its own cash, and never that of the one before', async () => {
  const app = await startTestApp();
  const [first, second] = [app.person.venue, `0x${'7'.repeat(40)}` as const];
  hold(app, first, 'pUSD', 12_345_678n);
  hold(app, first, 'USDC.e', 1_000_000n);
  hold(app, second, 'pUSD', 5_000_000n);
  const { result, rerender } = await renderAppHook(
    ({ wallet, includeLegacyUsdce }: { wallet: string; includeLegacyUsdce: boolean }) =>
      useWithdrawBalance('polymarket', wallet, { includeLegacyUsdce }),
    { initialProps: { wallet: first, includeLegacyUsdce: false } },
  );
  const reads = (trading: number) => waitFor(() => expect(result.current.trading).toBe(trading));
  await reads(12.345678);
  rerender({ wallet: first, includeLegacyUsdce: true });
  await reads(13.345678);
  rerender({ wallet: second, includeLegacyUsdce: false });
  expect(result.current).toMatchObject({ trading: 0, isLoading: true, hasFailed: false });
  await reads(5);
});

test('a balance that can’t be read is unknown, and no 0, until it can', async () => {
  startFastClock();
  const app = await startTestApp();
  hold(app, app.person.venue, 'pUSD', 5_000_000n);
  const mend = app.sandbox.faults.add({
    kind: 'error',
    path: /rpc\/polygon/,
    status: 500,
    times: Number.POSITIVE_INFINITY,
  });
  const { result } = await renderAppHook(() => useWithdrawBalance());
  await waitFor(
    () =>
      expect(result.current).toEqual({
        trading: 0,
        free: 0,
        isLoading: false,
        isUnknown: true,
        hasFailed: true,
      }),
    SLOW,
  );
  mend();
  await waitFor(() => expect(result.current.trading).toBe(5), SLOW);
});

test('somebody without an account on the venue has no cash there', async () => {
  const { firstResult } = await renderAppHook(() => useWithdrawBalance(), { user: 'guest' });
  expect(firstResult).toMatchObject({ trading: 0, isLoading: false, isUnknown: false });
});

test.each([
  ['solana', 'So1'],
  ['hyperliquid', '0xE'],
  ['arbitrum', '0xE'],
  ['polymarket', '0xP'],
  ['tron', ''],
])('on %s money is received at "%s"', (chain, address) => {
  const walletInfo = { solanaAddress: 'So1', bnbAddress: '0xE' };
  const user = { id: 1, polymarketProxyAddress: '0xP' };
  expect(getReceivingAddress(chain, { user, walletInfo })).toBe(address);
  expect(getReceivingAddress(chain, { user, walletInfo: null })).toBe('');
});
