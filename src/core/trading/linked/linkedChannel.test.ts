import { givePosition } from '@sandbox/testing/givePosition.ts';
import { linkAccounts } from '@test/linkedAccounts';
import { renderAppHook } from '@test/renderAppHook';
import { startTestApp } from '@test/testApp';
import { waitFor } from '@testing-library/react';
import { usePolymarketUserWebSocket } from '@/core/realtime/userChannel/usePolymarketUserWebSocket';

test('a linked account’s trades arrive on its own channel', async () => {
  const app = await startTestApp({ sockets: true });
  const [account, sibling] = await linkAccounts(app);
  const { result } = await renderAppHook(() => usePolymarketUserWebSocket({ account, conditionIds: [] }));
  await waitFor(() => expect(result.current.isConnected).toBe(true));
  givePosition(app.sandbox, sibling.holder, { shares: 3 });
  givePosition(app.sandbox, account.holder, { shares: 7 });
  await waitFor(() => expect(result.current.recentTrades).not.toEqual([]));
  expect(new Set(result.current.recentTrades.map(({ size }) => size))).toEqual(new Set(['7']));
});
