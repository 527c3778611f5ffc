import { renderAppHook } from '@test/renderAppHook';
import { waitFor } from '@testing-library/react';
import { upOrDownClient } from '@/core/predictions/predictionsClient';
import type { ShareCardUpOrDown } from '../../cards/shareCard';
import { useShareCardUpOrDownRound } from './useShareCardUpOrDownRound';

const guest = { user: 'guest' } as const;
const upOrDown = { asset: 'Bitcoin', direction: 'Up', roundLabel: 'June 5' } as const;
const history = { startTimeMs: 0, endTimeMs: 300_000, targetPrice: 100, points: [] };

afterEach(() => jest.restoreAllMocks());

test('the round is read by its slug, unless the card has it already', async () => {
  const read = jest.spyOn(upOrDownClient, 'getMarketPriceHistory').mockResolvedValue(history);
  const round = { startTimeMs: 0, endTimeMs: 1, points: [], sourceLabel: 'Binance' };
  const { result, rerender } = await renderAppHook(
    (changes: Partial<ShareCardUpOrDown>) =>
      useShareCardUpOrDownRound({ upOrDown: { ...upOrDown, ...changes } }),
    { ...guest, initialProps: { slug: 'btc', round } as Partial<ShareCardUpOrDown> },
  );
  expect(result.current).toEqual({ round, isLoading: false });
  rerender({});
  expect(result.current).toEqual({ round: undefined, isLoading: false });
  expect(read).not.toHaveBeenCalled();
  rerender({ slug: 'btc' });
  await waitFor(() => expect(result.current.round).toMatchObject({ endTimeMs: 300_000, targetPrice: 100 }));
  expect(read).toHaveBeenCalledWith('btc', { maxPoints: 160 });
});

test('a card does without a round that cannot be read', async () => {
  const read = jest.spyOn(upOrDownClient, 'getMarketPriceHistory').mockRejectedValue(new TypeError('lost'));
  const { result } = await renderAppHook(
    () => useShareCardUpOrDownRound({ upOrDown: { ...upOrDown, slug: 'eth' } }),
    guest,
  );
  await waitFor(() => expect(result.current).toEqual({ round: undefined, isLoading: false }));
  expect(read).toHaveBeenCalledTimes(1);
});
