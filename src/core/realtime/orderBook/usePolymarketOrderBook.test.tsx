import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook } from '@testing-library/react';
import { type ReactNode, useLayoutEffect } from 'react';
import { connectLatest, latestSocket, withFakeSockets } from '../fakeSocket.fixture';
import { usePolymarketOrderBook } from './usePolymarketOrderBook';

/** The backend stays silent: every book here comes from the market feed. */
jest.mock('@/core/predictions/predictionsClient', () => ({
  getPredictionsClient: () => ({ request: () => new Promise(() => {}) }),
}));

withFakeSockets();

const cache = new QueryClient();
const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={cache}>{children}</QueryClientProvider>
);

const tellBook = (tokenId: string, price: string) =>
  latestSocket().receive({
    type: 'POLYMARKET_BOOK',
    data: { asset_id: tokenId, bids: [{ price, size: '5' }], asks: [], timestamp: String(Date.now()) },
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
  expect(result.current.bids).toEqual([]);
  act(() => tellBook('no', '0.1'));
  expect(result.current.bids).toEqual([{ price: 0.1, size: 5 }]);
  unmount();
});
