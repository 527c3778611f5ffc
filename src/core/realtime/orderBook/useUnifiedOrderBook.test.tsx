import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { connectLatest, latestSocket, withFakeSockets } from '../fakeSocket.fixture';
import { getOrderBookAge, ORDER_BOOK_FRESHNESS } from './orderBookFreshness';
import { useUnifiedOrderBook } from './useUnifiedOrderBook';

const mockOwnBook = jest.fn();
const mockMarketBook = jest.fn();
jest.mock('@/core/predictions/predictionsClient', () => ({
  getPredictionsClient: () => ({ request: () => mockOwnBook() }),
  discoveryClient: { getMarketOrderbook: () => mockMarketBook() },
}));

withFakeSockets();

const cache = new QueryClient();
const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={cache}>{children}</QueryClientProvider>
);

test.each([
  ['a book for each outcome', { outcomes: [{ tokenId: 'quiet', bids: [[0.4, 5]], asks: [] }] }],
  ['one book only, which may be that of another outcome', { bids: [[0.9, 5]], asks: [] }],
])('a quiet market does not grow old where the backend tells %s', async (_, answer) => {
  const changedAt = Date.now() - 3_600_000;
  mockOwnBook.mockResolvedValue({ bids: [{ price: '0.4', size: '5' }], asks: [], timestamp: changedAt });
  mockMarketBook.mockResolvedValue({ ...answer, timestamp: changedAt });
  const { result, unmount } = renderHook(
    () => useUnifiedOrderBook({ marketId: '0xquiet', tokenId: 'quiet', isTraded: true }),
    { wrapper },
  );
  act(() => void connectLatest());
  const ages: (number | undefined)[] = [];
  for (let second = 0; second < 90; second += 1) {
    await act(async () => {
      await jest.advanceTimersByTimeAsync(1000);
      latestSocket().receive('PONG');
    });
    ages.push(getOrderBookAge(result.current.orderBook?.timestamp));
  }
  expect(Math.max(...ages.map((age) => age ?? Number.NaN))).toBeLessThan(
    ORDER_BOOK_FRESHNESS.STALE_WARNING_MS,
  );
  expect(result.current.orderBook?.bids).toEqual([{ price: 0.4, size: 5 }]);
  unmount();
  cache.clear();
});
