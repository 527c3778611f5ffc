/*
 * Runs useUnifiedOrderBook on its two backend reads, the token's own book and the market's, beside
 * a fake socket. One group lets a quiet market run for ninety seconds, the other mixes the order
 * in which answers and feed news arrive. The cases of a group reuse one token id, so each clears
 * the shared cache at its end.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { connectLatest, latestSocket, withFakeSockets } from '../fakeSocket.fixture';
import { getOrderBookAge, ORDER_BOOK_FRESHNESS } from './orderBookFreshness';
import { predictionOrderBookQueryKey } from './usePolymarketOrderBook';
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
  // An age taken from this time would be an hour from the start.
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
      // The feed tells no book here, so only backend reads can renew the time of the one on
      // screen.
      latestSocket().receive('PONG');
    });
    ages.push(getOrderBookAge(result.current.orderBook?.timestamp));
  }
  // While connected, the market is polled every 20 seconds. An answer with outcomes renews the
  // token's book directly; one without makes the token's own book be read again if it is stale. A
  // missing age becomes NaN, which makes the maximum NaN and fails the check.
  expect(Math.max(...ages.map((age) => age ?? Number.NaN))).toBeLessThan(
    ORDER_BOOK_FRESHNESS.STALE_WARNING_MS,
  );
  expect(result.current.orderBook?.bids).toEqual([{ price: 0.4, size: 5 }]);
  unmount();
  cache.clear();
});

const BEFORE = [0.32, 0.34];
const AFTER = [0.81, 0.83];
const toBook = ([bid, ask]: number[], timestamp: number) => ({
  bids: [{ price: String(bid), size: '5' }],
  asks: [{ price: String(ask), size: '5' }],
  timestamp,
});

test.each([
  ['before the first answer', ['jump', 'answer']],
  ['after it', ['answer', 'jump']],
  ['while the book is asked for again', ['answer', 'ask', 'jump', 'answer']],
] as const)('a jump that the feed tells %s moves both best prices at once', async (_, order) => {
  const answers: ((book: object) => void)[] = [];
  mockOwnBook.mockImplementation(() => new Promise((resolve) => answers.push(resolve)));
  // This read stays open, so the prices on screen come from the token's book and the feed alone.
  mockMarketBook.mockImplementation(() => new Promise(() => {}));
  const seen = new Set<string>();
  const { result, unmount } = renderHook(
    () => {
      const book = useUnifiedOrderBook({ marketId: '0xjump', tokenId: 'jump' });
      // Notes the pair at each render, so that a wrong one is caught even if the next render
      // replaces it.
      if (book.orderBook) seen.add(String([book.bestBid, book.bestAsk]));
      return book;
    },
    { wrapper },
  );
  act(() => void connectLatest());
  const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));
  const answer = (prices = BEFORE) => answers.shift()?.(toBook(prices, Date.now()));
  const news = {
    answer,
    // The request stays open until the next answer, so in the third case it was asked for before
    // the jump and brings the old prices.
    ask: () => void cache.refetchQueries({ queryKey: predictionOrderBookQueryKey('jump') }),
    jump() {
      const [best_bid, best_ask] = AFTER.map(String);
      const data = { price_changes: [{ asset_id: 'jump', best_bid, best_ask }], timestamp: Date.now() };
      latestSocket().receive({ type: 'POLYMARKET_PRICE_CHANGE', data });
    },
  };
  for (const name of order) {
    news[name]();
    // A frame.
    await pass(16);
  }
  expect([result.current.bestBid, result.current.bestAsk]).toEqual(AFTER);
  await pass(6000);
  answer(AFTER);
  await pass(1);
  expect(result.current.orderBook?.bids).toEqual([{ price: 0.81, size: 5 }]);
  // The jump drops the ask of 0.34, below 0.83, but keeps the bid of 0.32. From the levels alone
  // the pair would be 0.32 and no ask, which is neither of the two allowed.
  expect([...seen].filter((prices) => ![BEFORE, AFTER].map(String).includes(prices))).toEqual([]);
  unmount();
  cache.clear();
});
