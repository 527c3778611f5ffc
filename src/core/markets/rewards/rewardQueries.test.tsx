import { QueryClientProvider } from '@tanstack/react-query';
import { renderHook, waitFor } from '@testing-library/react';
import type { ReactNode } from 'react';
import { connectTrader, type Trader } from '@/core/predictions/trader.fixture';
import { queryClient } from '@/core/query';
import { venueAccountOf } from '../../../../sandbox/backend/predictions/venueAccount.ts';
import { findMarket, quoteOf } from '../../../../sandbox/markets/world/world.ts';
import { usePolymarketRewardPreview } from './rewardPreview';
import { checkPolymarketOrderScoring, usePolymarketRewards } from './rewardQueries';
import { usePolymarketUserRewardStatus } from './userRewardStatus';

let mockTrader: Trader;
let mockIsAuthenticated = true;
jest.mock('@/core/predictions/predictionsClient', () => ({ getPredictionsClient: () => mockTrader.client }));
jest.mock('@/core/auth/AuthProvider', () => ({
  useAuth: () => ({ isAuthenticated: mockIsAuthenticated }),
}));

beforeEach(() => {
  mockTrader = connectTrader();
  mockIsAuthenticated = true;
  queryClient.clear();
});
afterEach(() => mockTrader.sandbox.disconnect());

const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={queryClient}>{children}</QueryClientProvider>
);

test('an order that rests near the middle of a paying market earns, and the person sees it', async () => {
  const { result: terms } = renderHook(() => usePolymarketRewards(), { wrapper });
  await waitFor(() => expect(terms.current.data?.length).toBeGreaterThan(0));
  const { conditionId = '' } = terms.current.data?.[0] ?? {};
  const market = findMarket(mockTrader.sandbox, conditionId);
  if (!market) throw new Error('No market pays');
  const { price } = quoteOf(mockTrader.sandbox, market);
  venueAccountOf(mockTrader.sandbox, mockTrader.personId).orders.push({
    id: 'resting',
    tokenId: market.tokenIds[0],
    side: 'BUY',
    price,
    shares: 500,
    filled: 0,
    status: 'LIVE',
    createdAt: mockTrader.sandbox.now() - 3_600_000,
  });
  const { result } = renderHook(
    () => ({
      status: usePolymarketUserRewardStatus(conditionId.toUpperCase()),
      preview: usePolymarketRewardPreview(conditionId, { side: 'BUY', price, size: 500 }),
    }),
    { wrapper },
  );
  await waitFor(() => expect(result.current.status.label).toMatch(/^\$0\.\d{4} today - 10% share$/));
  expect(result.current.preview).toMatchObject({ isRewardMarket: true, isPotentiallyScoring: true });
  expect(await checkPolymarketOrderScoring('resting')).toEqual({ scoring: true });
});

test('nobody signed in, no market named: nothing is asked for', () => {
  mockIsAuthenticated = false;
  const { result } = renderHook(
    () => ({ terms: usePolymarketRewards(), status: usePolymarketUserRewardStatus(undefined) }),
    { wrapper },
  );
  expect(result.current.terms.fetchStatus).toBe('idle');
  expect(result.current.status).toMatchObject({ conditionId: '', isLoading: false, tone: 'info' });
});
