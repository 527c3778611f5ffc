/*
 * Checks when a share card reads its prices and when it makes do with what it has. The tests start
 * the app, replace getPriceHistory on the predictions client and render the two hooks, which use
 * the same query for the same token. The calls of that spy show whether the cache answered.
 */
import { renderAppHook } from '@test/renderAppHook';
import { startTestApp } from '@test/testApp';
import { waitFor } from '@testing-library/react';
import { predictionPriceHistoryQueryKey } from '@/core/markets/priceHistory';
import { getPredictionsClient } from '@/core/predictions/predictionsClient';
import { queryClient } from '@/core/query';
import type { ShareCardEvent, ShareCardMarketSignal, ShareCardModel } from '../cards/shareCard';
import { useShareCardEventHistory, useShareCardMarketHistory } from './useShareCardHistory';

const PRICES = [{ t: 1, p: 0.5 }];
const event = { tokenId: 'token' } as ShareCardEvent;
const NOTHING = { history: undefined, isLoading: false };
type Card = Pick<ShareCardModel, 'event' | 'route' | 'marketSignal'>;

/**
 * The read is stubbed before rendering, because an enabled query starts as soon as the hook
 * mounts. Further hooks of a test are rendered directly and not through here, so that the app and
 * the spy's count stay as they are.
 */
async function ask(card: Card | undefined, enabled = true) {
  await startTestApp();
  const read = jest.spyOn(getPredictionsClient(), 'getPriceHistory').mockResolvedValue({ history: PRICES });
  return { read, ...(await renderAppHook(() => useShareCardEventHistory(card, enabled))) };
}

// Each row switches the query off in its own way: a hip4 route drops the token, own prices make
// the read needless, `enabled` is false, or there is no card and so no token.
test.each<[string, Card | undefined, boolean, object]>([
  ['a card of Hyperliquid', { event, route: { type: 'hip4', eventId: 'question-21' } }, true, NOTHING],
  [
    'a card with its own prices',
    { event: { ...event, history: PRICES } },
    true,
    { ...NOTHING, history: PRICES },
  ],
  ['a card that shows no chart', { event }, false, NOTHING],
  ['no card', undefined, true, NOTHING],
])('%s asks for nothing', async (_, card, enabled, expected) => {
  const { read, result } = await ask(card, enabled);
  expect(result.current).toEqual(expected);
  expect(read).not.toHaveBeenCalled();
});

test('the prices are read once for all cards of a token, and shared with its market’s page', async () => {
  const { read, result, firstResult } = await ask({ event });
  expect(firstResult.isLoading).toBe(true);
  await waitFor(() => expect(result.current).toEqual({ history: PRICES, isLoading: false }));
  const marketSignal = { leadTokenId: 'token' } as ShareCardMarketSignal;
  const other = await renderAppHook(() => useShareCardMarketHistory({ marketSignal }, true));
  // The prices are there on the first render: leadTokenId 'token' makes the same query key, and
  // data younger than 60 seconds is not read again.
  expect(other.firstResult).toEqual({ history: PRICES, isLoading: false });
  expect(queryClient.getQueryData(predictionPriceHistoryQueryKey('token', 'max'))).toBeDefined();
  expect(read).toHaveBeenCalledTimes(1);
  // The cache holds this token's prices by now, and a disabled query still returns cached data.
  // The hook itself has to hold them back when no chart is wanted.
  const unwanted = await renderAppHook(() => useShareCardEventHistory({ event }, false));
  expect(unwanted.result.current).toEqual(NOTHING);
});

test('a failed read is not repeated, and leaves the card without a chart', async () => {
  await startTestApp();
  const read = jest.spyOn(getPredictionsClient(), 'getPriceHistory').mockRejectedValue(new Error('gone'));
  const { result } = await renderAppHook(() => useShareCardEventHistory({ event }, true));
  // isLoading is true until the read fails, so this cannot pass before the failure.
  await waitFor(() => expect(result.current).toEqual(NOTHING));
  expect(read).toHaveBeenCalledTimes(1);
});
