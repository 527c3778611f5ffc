/*
 * Runs the price-history and prefetch hooks in a guest's test app and checks both their results
 * and their requests. Spies on the two clients count the calls while still letting them through,
 * which makes batching, shared cache entries and skipped reads visible.
 */
import { alterAnswers } from '@test/alterAnswers';
import { renderAppHook } from '@test/renderAppHook';
import { startTestApp } from '@test/testApp';
import { act, waitFor } from '@testing-library/react';
import { discoveryClient, getPredictionsClient } from '@/core/predictions/predictionsClient';
import { queryClient } from '@/core/query';
import {
  unifiedEventQueryKey,
  usePolymarketMultiPriceHistory,
  usePolymarketPriceHistory,
  usePrefetchPredictionDetail,
} from './priceHistory';

beforeEach(() => startTestApp({ user: 'guest' }));

/**
 * Takes the first outcome's token of each listed market. The set drops repeats, and fewer than
 * count come back when the list is too short.
 */
async function someTokens(count: number): Promise<string[]> {
  const { data } = await discoveryClient.listEvents({ limit: 60, platform: ['polymarket'] });
  const tokens = data.flatMap(({ markets }) => markets.map(({ outcomes }) => outcomes[0]?.tokenId ?? ''));
  return [...new Set(tokens)].slice(0, count);
}

test('many outcomes are asked for in batches and come back in their order', async () => {
  const tokens = await someTokens(45);
  // The batch sizes below hold only for exactly 45 tokens, so a shorter list should fail here
  // first.
  expect(tokens).toHaveLength(45);
  const batches = jest.spyOn(getPredictionsClient(), 'getBatchPriceHistory');
  // The first outcome has only an id, which is asked for like a token; the second has neither and
  // is left out of the request.
  const outcomes = [{ id: 'no such token' }, {}, ...tokens.map((tokenId) => ({ tokenId }))];
  const { result, rerender } = await renderAppHook((order) => usePolymarketMultiPriceHistory(order, '1d'), {
    initialProps: outcomes,
  });
  await waitFor(() => expect(result.current.hasData).toBe(true), { timeout: 4000 });
  const sizes = batches.mock.calls.map(([{ tokenIds }]) => tokenIds.length);
  // 45 tokens and the one unknown id make 46, split as 20, 20 and 6.
  expect(sizes).toEqual([20, 20, 6]);
  const { outcomesWithHistory } = result.current;
  expect(outcomesWithHistory.map(({ outcome }) => outcome)).toEqual(outcomes);
  // Outcomes without a history keep their place with an empty list instead of being dropped.
  expect(outcomesWithHistory.map(({ history }) => history.length > 0)).toEqual([
    false,
    false,
    ...tokens.map(() => true),
  ]);
  // The ids are sorted before they enter the query key, so the reversed list finds the same entry:
  // data is there at once and no fourth batch goes out.
  rerender([...outcomes].reverse());
  expect(result.current.hasData).toBe(true);
  expect(batches).toHaveBeenCalledTimes(3);
});

test('prices that come as texts are a past, too', async () => {
  // Turns times and prices into texts before the client reads them; the client must hand numbers
  // back.
  alterAnswers(/prices\/history/, ({ history, ...rest }) => ({
    ...rest,
    history: history.map(({ t, p }: { t: number; p: number | string }) => ({
      t: String(t),
      p: Number(p).toFixed(4),
    })),
  }));
  const [token = ''] = await someTokens(1);
  const { history } = await getPredictionsClient().getPriceHistory(token, '1w');
  expect(history.length).toBeGreaterThan(1);
  expect(typeof history[0]?.p).toBe('number');
});

test('without a token nothing is asked for', async () => {
  const { firstResult } = await renderAppHook(
    () => [usePolymarketPriceHistory(undefined, '1d'), usePolymarketMultiPriceHistory([{}], '1d')] as const,
  );
  // 'idle' on the first render shows that the query is disabled, not just that its answer has not
  // come yet.
  expect(firstResult[0].fetchStatus).toBe('idle');
  expect(firstResult[1]).toMatchObject({ hasData: false, isLoading: false });
});

test('an event is warmed once, by its slug or its id', async () => {
  const { data } = await discoveryClient.listEvents({ limit: 1, platform: ['polymarket'] });
  const slug = data[0]?.slug ?? '';
  const reads = jest.spyOn(discoveryClient, 'getEvent');
  const { result } = await renderAppHook(usePrefetchPredictionDetail);
  // The hook is called with the bare slug, but the record must be stored under the id with its
  // platform.
  const key = unifiedEventQueryKey(`polymarket:${slug}`);
  act(() => result.current(slug));
  await waitFor(() => expect(queryClient.getQueryData(key)).toMatchObject({ slug }));
  // The prefixed form leads to the same, still fresh entry and the empty text is ignored, so the
  // count of reads stays at one.
  act(() => {
    result.current(`polymarket:${slug}`);
    result.current('');
  });
  expect(reads).toHaveBeenCalledTimes(1);
});
