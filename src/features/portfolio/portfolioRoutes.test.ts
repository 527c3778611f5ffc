import { givePositions } from '@sandbox/testing/givePosition.ts';
import { startTestApp } from '@test/testApp';
import { useAuthStore } from '@/core/auth/authStore';
import { predictionPriceHistoryQueryKey } from '@/core/markets/priceHistory';
import { fetchPredictionPositions } from '@/core/positions/fetchPredictionPositions';
import { getPredictionsClient } from '@/core/predictions/predictionsClient';
import { queryClient } from '@/core/query';
import { getTraderHighlightRouteIdentifier } from '@/features/traders/highlights/highlightRoute';
import { prefetchPnlData } from './prefetchPnlData';
import { getWalletHandover } from './walletHandover';

test.each([
  [{}, undefined],
  [{ wallets: '' }, undefined],
  [{ wallets: 'add', accountId: 'a' }, { add: '1' }],
  [{ wallets: 'all' }, {}],
  [{ wallets: 'reimport' }, {}],
  [
    { wallets: 'reimport', accountId: 'a', returnAfterReimport: '0' },
    { reimport: '1', accountId: 'a' },
  ],
  [
    { wallets: ['reimport', 'add'], accountId: 'a', returnAfterReimport: '1' },
    { reimport: '1', accountId: 'a', returnAfterReimport: '1' },
  ],
])('the link %j leads to the connected accounts with %j', (params, expected) => {
  expect(getWalletHandover(params)).toEqual(expected);
});

test('a highlighted call is found by the best name it has', () => {
  const call = { eventSlug: 'event', marketSlug: 'market', conditionId: '0x1' };
  expect(getTraderHighlightRouteIdentifier(call)).toBe('event');
  expect(getTraderHighlightRouteIdentifier({ conditionId: '0x1' })).toBe('0x1');
  expect(getTraderHighlightRouteIdentifier({ ...call, eventSlug: '' })).toBe('');
  expect(getTraderHighlightRouteIdentifier({})).toBeNull();
});

test('a week of prices is read ahead for all that is held, 20 tokens at a time; a failed read harms no other', async () => {
  const { sandbox, person } = await startTestApp();
  givePositions(sandbox, person.id, 45);
  const asked = jest.spyOn(getPredictionsClient(), 'getBatchPriceHistory');
  prefetchPnlData();
  expect(asked).not.toHaveBeenCalled();

  const address = useAuthStore.getState().user?.polymarketProxyAddress ?? '';
  const held = await fetchPredictionPositions(address);
  queryClient.setQueryData(['prediction-positions', 'polymarket', 'v1', address], held);
  asked.mockRejectedValueOnce(new Error('Not now'));
  prefetchPnlData();
  const batches = asked.mock.calls.map(([{ tokenIds }]) => tokenIds);
  const open = held.filter(({ redeemable }) => !redeemable);
  expect(batches.flat()).toEqual(open.map(({ tokenId }) => tokenId));
  expect(Math.max(...batches.map(({ length }) => length))).toBe(20);
  await Promise.allSettled(asked.mock.results.map(({ value }) => value));
  const isRead = (tokenId: string | undefined) =>
    queryClient.getQueryData(predictionPriceHistoryQueryKey(tokenId, '1w')) !== undefined;
  expect([isRead(batches[0]?.[0]), isRead(batches[1]?.[0])]).toEqual([false, true]);
});
