/*
 * Plays the rewards through from the venue's terms to what a person reads. The first render
 * supplies the sandbox and the person; an order is then placed in that person's venue account, and
 * a second render reads status and preview for it. The other test makes sure that nothing is
 * requested without a user or a market.
 */
import { findMarket, quoteOf } from '@sandbox/world/markets/world.ts';
import { venueAccountOf } from '@sandbox/world/venue/venueAccount.ts';
import { renderAppHook } from '@test/renderAppHook';
import { waitFor } from '@testing-library/react';
import { usePolymarketRewardPreview } from './rewardPreview';
import { checkPolymarketOrderScoring, usePolymarketRewards } from './rewardQueries';
import { usePolymarketUserRewardStatus } from './userRewardStatus';

test('an order that rests near the middle of a paying market earns, and the person sees it', async () => {
  // A fixed clock keeps the order's age and the day's earnings independent of when the test runs.
  const now = () => Date.parse('2026-03-02T12:00:00Z');
  const { result: terms, sandbox, person } = await renderAppHook(() => usePolymarketRewards(), { now });
  await waitFor(() => expect(terms.current.data?.length).toBeGreaterThan(0));
  const { conditionId = '' } = terms.current.data?.[0] ?? {};
  const market = findMarket(sandbox, conditionId);
  if (!market) throw new Error('No market pays');
  const { price } = quoteOf(sandbox, market);
  // Put in place before the second render, so the status hook's first read can already see it. It
  // is an hour old and unfilled.
  venueAccountOf(sandbox, person.id).orders.push({
    id: 'resting',
    tokenId: market.tokenIds[0],
    side: 'BUY',
    price,
    shares: 500,
    filled: 0,
    status: 'LIVE',
    createdAt: sandbox.now() - 3_600_000,
  });
  // The upper-case id checks that the status is matched regardless of case.
  const { result } = await renderAppHook(() => ({
    status: usePolymarketUserRewardStatus(conditionId.toUpperCase()),
    preview: usePolymarketRewardPreview(conditionId, { side: 'BUY', price, size: 500 }),
  }));
  // The amount may vary within four decimals, but the share must be exactly 10%.
  await waitFor(() => expect(result.current.status.label).toMatch(/^\$0\.\d{4} today - 10% share$/));
  expect(result.current.preview).toMatchObject({ isRewardMarket: true, isPotentiallyScoring: true });
  expect(await checkPolymarketOrderScoring('resting')).toEqual({ scoring: true });
});

test('nobody signed in, no market named: nothing is asked for', async () => {
  const { firstResult } = await renderAppHook(
    () => ({ terms: usePolymarketRewards(), status: usePolymarketUserRewardStatus(undefined) }),
    { user: 'signed-out' },
  );
  // The first render is inspected, before any request could have finished.
  expect(firstResult.terms.fetchStatus).toBe('idle');
  expect(firstResult.status).toMatchObject({ conditionId: '', isLoading: false, tone: 'info' });
});
