import { refuse, seenInfo } from '@sandbox/world/hyperliquid/traffic.ts';
import { startFastClock } from '@test/clock';
import { waitFor } from '@testing-library/react';
import { openBuy } from './buying.fixture';

afterEach(() => jest.restoreAllMocks());

test("a first purchase's agent is taken over also when the exchange could not be asked at its end", async () => {
  const buy = await openBuy({ platform: 'hyperliquid' });
  await buy.quoted();
  const allow = refuse(buy.sandbox, 'info', 'extraAgents');
  await buy.slide();
  await buy.filled();
  await waitFor(() => expect(seenInfo(buy.sandbox, 'extraAgents')).not.toEqual([]));
  expect(buy.result.current.isAgentReady).toBe(false);
  startFastClock();
  allow();
  await waitFor(() => expect(buy.result.current.isAgentReady).toBe(true), { timeout: 10_000 });
});
