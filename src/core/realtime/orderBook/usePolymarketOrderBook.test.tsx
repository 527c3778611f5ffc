/*
 * Mounts usePolymarketOrderBook against a fake socket and a mocked backend request, and checks
 * which of the two sources decides what is shown as they overtake each other. The hook writes both
 * into one query cache, which all tests here share, so each test has token ids of its own. The
 * last test also depends on that cache: its second mount starts from the book that the first one
 * left.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook } from '@testing-library/react';
import { type ReactNode, useLayoutEffect } from 'react';
import { PredictionsApiError } from '@/core/predictions/transport/errors';
import { connectLatest, latestSocket, withFakeSockets } from '../fakeSocket.fixture';
import { isOrderBookFresh } from './orderBookFreshness';
import { usePolymarketOrderBook } from './usePolymarketOrderBook';

/** The backend stays silent unless a test says otherwise: every other book comes from the market feed. */
const mockRequest = jest.fn<Promise<unknown>, []>(() => new Promise(() => {}));
// Jest lifts this call above the imports, so mockRequest is reached through a function that runs
// only when a request is made.
jest.mock('@/core/predictions/predictionsClient', () => ({
  getPredictionsClient: () => ({ request: () => mockRequest() }),
}));

withFakeSockets();

const cache = new QueryClient();
const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={cache}>{children}</QueryClientProvider>
);

const tellBook = (tokenId: string, price: string, at = Date.now()) =>
  latestSocket().receive({
    type: 'POLYMARKET_BOOK',
    data: { asset_id: tokenId, bids: [{ price, size: '5' }], asks: [], timestamp: String(at) },
  });

test('a late book of the other outcome never stands in for the one that is shown', () => {
  const { result, rerender, unmount } = renderHook(
    ({ tokenId }) => {
      // The screen shows the other outcome already; its subscription follows a moment later.
      useLayoutEffect(() => {
        if (tokenId === 'no') tellBook('yes', '0.9');
      }, [tokenId]);
      return usePolymarketOrderBook(tokenId);
    },
    { wrapper, initialProps: { tokenId: 'yes' } },
  );
  act(() => void connectLatest());
  act(() => tellBook('yes', '0.8'));
  expect(result.current.bids).toEqual([{ price: 0.8, size: 5 }]);
  rerender({ tokenId: 'no' });
  // The late book is stored under the id it came with, so 0.9 goes to the entry of yes while the
  // hook already reads that of no.
  expect(result.current.bids).toEqual([]);
  act(() => tellBook('no', '0.1'));
  expect(result.current.bids).toEqual([{ price: 0.1, size: 5 }]);
  unmount();
});

test('a book that the backend no longer has offers nothing', async () => {
  const { result, unmount } = renderHook(() => usePolymarketOrderBook('gone'), { wrapper });
  act(() => void connectLatest());
  act(() => tellBook('gone', '0.8'));
  expect(result.current.bids).toHaveLength(1);
  const status = { status: 404, statusText: '', code: 'NOT_FOUND', message: '', responseObserved: true };
  mockRequest.mockRejectedValueOnce(new PredictionsApiError(status));
  await act(async () => {
    await result.current.refetch();
    // React Query tells its observers through a timer of no delay, which fake timers hold back
    // until they are moved on.
    jest.advanceTimersByTime(1);
  });
  // A failed refetch leaves the earlier data in the query, so the 0.8 is hidden by the hook
  // itself, on account of the 404.
  expect(result.current).toMatchObject({ isMissing: true, bids: [], timestamp: undefined });
  unmount();
});

test('on a phone whose clock is slow a book grows old all the same', () => {
  const { result, unmount } = renderHook(() => usePolymarketOrderBook('slow'), { wrapper });
  act(() => void connectLatest());
  act(() => tellBook('slow', '0.8', Date.now() + 3_600_000));
  expect(isOrderBookFresh(result.current.timestamp)).toBe(true);
  // The age counts from the arrival of the book. Taken from the book's own stamp, an hour ahead,
  // it would stay negative for that hour and the book would look fresh throughout.
  act(() => jest.advanceTimersByTime(10_000));
  expect(isOrderBookFresh(result.current.timestamp)).toBe(false);
  unmount();
});

const FRAME_MS = 16;

test('a book is told once; what changes after it is taken out in the next frame and read anew, but not all the time', async () => {
  const answers: ((book: object) => void)[] = [];
  // Forgets the calls of the earlier tests, since the counts below are totals.
  mockRequest.mockClear();
  mockRequest.mockImplementation(() => new Promise((resolve) => answers.push(resolve)));
  const { result, unmount } = renderHook(() => usePolymarketOrderBook('moving', 'traded'), { wrapper });
  act(() => void connectLatest());
  const prices = () =>
    [result.current.bids, result.current.asks].map((side) => side.map(({ price }) => price));
  const level = (price: number) => ({ price: String(price), size: '5' });
  const answer = (bids: number[], asks: number[], timestamp = Date.now()) =>
    act(async () => {
      // Takes the newest open request off the list, so an empty list means that nothing is being
      // asked for.
      answers.pop()?.({ bids: bids.map(level), asks: asks.map(level), timestamp });
      await jest.advanceTimersByTimeAsync(1);
    });
  const change = (best_bid: string, best_ask: string) =>
    act(() => {
      const data = { price_changes: [{ asset_id: 'moving', best_bid, best_ask }], timestamp: Date.now() };
      latestSocket().receive({ type: 'POLYMARKET_PRICE_CHANGE', data });
      jest.advanceTimersByTime(FRAME_MS);
    });
  const pass = (ms: number) => act(() => jest.advanceTimersByTime(ms));

  await answer([0.4, 0.39], [0.42, 0.43], Date.now() - 3_600_000);
  // Nobody has changed an order for an hour: this is how the market stands now.
  expect(isOrderBookFresh(result.current.timestamp)).toBe(true);
  change('0.39', '0.41');
  // A best bid of 0.39 rules out the 0.4 above it. A best ask of 0.41 rules out neither ask, as
  // both lie higher.
  expect(prices()).toEqual([[0.39], [0.42, 0.43]]);
  pass(1000);
  change('0.39', '1');
  expect(prices()).toEqual([[0.39], []]);
  expect(answers).toHaveLength(0);
  // The second change does not restart the timer: 1000, a frame of 16 and another 1000 ms add up
  // to 2016, past the 2000 ms pause of a traded book.
  pass(1000);
  expect(answers).toHaveLength(1);

  // An answer that was on its way when the price moved does not bring back what is gone.
  pass(10);
  change('0.38', '0.41');
  await answer([0.4, 0.39], [0.41]);
  // The move is later than the moment this answer was asked for, so the answer is filtered too:
  // 0.4 and 0.39 are above the best bid of 0.38, and 0.41 stays.
  expect(prices()).toEqual([[], [0.41]]);
  pass(2000);
  await answer([0.38], [0.41]);
  expect(prices()).toEqual([[0.38], [0.41]]);
  pass(9000);
  // The first read and two after changes. The last answer was asked for after the last move, so it
  // clears newerTop and the timer stops.
  expect(mockRequest).toHaveBeenCalledTimes(3);
  unmount();

  // Who only looks at it does not need it as soon.
  const page = renderHook(() => usePolymarketOrderBook('moving'), { wrapper });
  change('0.37', '0.41');
  pass(5000);
  // Mounting asked for nothing, because the cached book was about 9 seconds old and counts as
  // stale only from 10. The change then starts the pause of 6000 ms for a book that is only shown.
  expect(mockRequest).toHaveBeenCalledTimes(3);
  pass(1000);
  expect(mockRequest).toHaveBeenCalledTimes(4);
  page.unmount();
  mockRequest.mockImplementation(() => new Promise(() => {}));
});
