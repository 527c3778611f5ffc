import { venueCashOf } from '@sandbox/world/venue/venueAccount.ts';
import { act, waitFor } from '@testing-library/react';
import { useLiveOddsStore } from '@/core/realtime/liveOdds/liveOddsStore';
import { startComboReview } from './execution/combo.fixture';
import { startSale } from './sell/sale.fixture';

jest.mock('expo-router', () => ({ usePathname: () => '/prediction', router: {} }));

afterEach(() => jest.restoreAllMocks());

/** What the feed says of these tokens. */
const trade = (tokenIds: readonly string[], price: number) =>
  act(() =>
    useLiveOddsStore
      .getState()
      .updatePrices(
        new Map(tokenIds.map((tokenId) => [tokenId, { tokenId, bestBid: price, bestAsk: price }])),
      ),
  );

test.each([
  ['a goal', [0.9]],
  ['a lost pick', [0]],
])('after %s nobody signs the old quote of a combo: another one comes by itself', async (_, [price = 0]) => {
  const { review, draft, press, getQuote, writes, look, held, app, sandbox } = await startComboReview();
  const tokenIds = draft().picks.map(({ normalOrderTokenId }) => normalOrderTokenId);
  trade(tokenIds, 0.5);
  await getQuote();
  const first = draft().pendingExecutionId;
  // Prices never rest.
  trade(tokenIds, 0.51);
  expect(review().currentQuote).toBeDefined();
  const before = venueCashOf(sandbox, app.person.id).total;

  trade(tokenIds, price);
  expect(review()).toMatchObject({ executionStatus: 'quote_expired', currentQuote: undefined });
  await waitFor(() => expect(writes()).toEqual([2, 0, 1]));
  await waitFor(() => expect(review().currentQuote).toBeDefined());
  expect(draft().pendingExecutionId).not.toBe(first);
  expect(venueCashOf(sandbox, app.person.id).total).toBe(before);
  await press();
  await look();
  await waitFor(() => expect(held()).toHaveLength(1));
  expect(writes()).toEqual([2, 1, 1]);
});

test('a combo that has become dear is not sold at the quote from before', async () => {
  const { combo, sale, sold, getQuote, writes, press, look, onSold, reopenSheet } = await startSale({
    legs: [],
  });
  const tokenIds = combo.legs.map(({ market, outcome }) => market.tokenIds[outcome]);
  Object.assign(sold, {
    legs: combo.legs.map(({ market, outcome }) => ({
      conditionId: market.conditionId,
      outcome: market.outcomes[outcome],
    })),
  });
  await reopenSheet();
  trade(tokenIds, 0.3);
  // The venue is asked which tokens they are.
  await waitFor(() => expect(sale().price).toBeCloseTo(0.027));
  await getQuote();
  trade(tokenIds, 0.8);
  expect(sale()).toMatchObject({ status: 'quote_expired', proceeds: undefined });
  await waitFor(() => expect(writes()).toEqual([2, 0, 1]));
  await waitFor(() => expect(sale().proceeds).toBeDefined());
  await press();
  await look();
  await waitFor(() => expect(onSold).toHaveBeenCalledTimes(1));
  expect(writes()).toEqual([2, 1, 1]);
});
