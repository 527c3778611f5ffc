import { needMarket } from '@sandbox/world/markets/marketViews.ts';
import { settleMarket } from '@sandbox/world/markets/world.ts';
import { renderAppHook } from '@test/renderAppHook';
import { startTestApp } from '@test/testApp';
import { waitFor } from '@testing-library/react';
import { queryClient } from '@/core/query';
import { marketActivityQueryKeys, useMarketHolders, useMarketResolutions } from './marketActivityQueries';
import { useMarketTrades } from './useMarketTrades';

const MAYOR = 'who-will-be-the-next-mayor-of-port-halden';
const SLOW = { timeout: 15_000 };

test('the same markets share one read of their resolutions in any order, and an event wins over them', async () => {
  const { sandbox } = await startTestApp({ user: 'guest' });
  const { event } = needMarket(sandbox, `${MAYOR}-maren-oduya`);
  for (const market of event.markets) settleMarket(sandbox, market, market.index === 0 ? 0 : 1);
  const [a = '', b = ''] = event.markets.map(({ conditionId }) => conditionId).sort();
  const { result } = await renderAppHook(() => ({
    some: useMarketResolutions({ conditionIds: [b, '', a] }),
    all: useMarketResolutions({ eventId: event.id, conditionIds: [a] }),
    none: useMarketResolutions({ conditionIds: [''] }),
  }));
  await waitFor(() => expect(result.current.some.isSuccess && result.current.all.isSuccess).toBe(true), SLOW);

  const { some, all, none } = result.current;
  expect(some.data?.items.map(({ conditionId }) => conditionId)).toEqual([b, a]);
  expect(queryClient.getQueryData(marketActivityQueryKeys.resolutions(`conditions:${a},${b}`))).toBe(
    some.data,
  );
  expect(all.data?.items).toHaveLength(event.markets.length);
  expect(none).toMatchObject({ isPending: true, isFetching: false, isUnavailable: false });
});

test('an answer without its list is a failure, not a market without holders', async () => {
  const { sandbox } = await startTestApp({ user: 'guest' });
  sandbox.faults.add({ kind: 'error', status: 200, body: { outcomes: null }, path: /\/holders$/ });
  const { conditionId } = needMarket(sandbox, `${MAYOR}-maren-oduya`);
  const { result } = await renderAppHook(() => useMarketHolders(conditionId));
  await waitFor(() => expect(result.current.isUnavailable).toBe(true), SLOW);
  expect(result.current.error?.message).toBe('Unexpected holders payload');
});

test("the venue's trades are the event's when one is named, and are read for Polymarket only", async () => {
  const { sandbox } = await startTestApp({ user: 'guest' });
  const { conditionId, tokenIds, event } = needMarket(sandbox, `${MAYOR}-maren-oduya`);
  const { result } = await renderAppHook(() => ({
    ofEvent: useMarketTrades({ conditionId, eventId: event.id, side: 'SELL' }),
    elsewhere: useMarketTrades({ conditionId, platform: 'hyperliquid' }),
  }));
  await waitFor(() => expect(result.current.ofEvent.hasAnswered).toBe(true), SLOW);

  const { ofEvent, elsewhere } = result.current;
  expect(new Set(ofEvent.trades.map(({ side }) => side))).toEqual(new Set(['SELL']));
  expect(ofEvent.trades.some(({ asset }) => !tokenIds.includes(asset))).toBe(true);
  expect(elsewhere).toMatchObject({ trades: [], isPending: true });
  expect(queryClient.getQueryState(['market-trades', conditionId, 50, undefined])?.fetchStatus).toBe('idle');
});
