import { act, renderHook } from '@testing-library/react';
import { connectLatest, latestSocket, withFakeSockets } from '../fakeSocket.fixture';
import { usePolymarketMarketWebSocket } from './usePolymarketMarketWebSocket';

withFakeSockets();

function follow() {
  const events = {
    onBookUpdate: jest.fn(),
    onPriceChange: jest.fn(),
    onTrade: jest.fn(),
    onNewMarket: jest.fn(),
  };
  const hook = renderHook(
    ({ assetIds, enabled }: { assetIds: string[]; enabled?: boolean }) =>
      usePolymarketMarketWebSocket({ assetIds, enabled, ...events }),
    { initialProps: { assetIds: ['1', '2'] } as { assetIds: string[]; enabled?: boolean } },
  );
  act(() => void connectLatest());
  return { ...hook, events };
}

const tell = (type: string, ...news: object[]) =>
  act(() => {
    for (const data of news) latestSocket().receive({ type: `POLYMARKET_${type}`, data });
  });
const nextFrame = () => act(() => jest.advanceTimersByTime(20));

test('books come as they are, and an unchanged one redraws nothing', () => {
  const { result, events } = follow();
  expect(result.current.isConnected).toBe(true);
  const bids = ['0.41', '0.45', '0.430'].map((price) => ({ price, size: '1' }));
  const book = { asset_id: '1', bids, timestamp: 7, hash: 'a' };
  tell('BOOK', book);
  const { orderBooks } = result.current;
  expect(orderBooks.get('1')).toEqual({ bids, asks: [], timestamp: 7, hash: 'a' });
  tell('BOOK', { ...book, timestamp: 8 });
  expect(result.current.orderBooks).toBe(orderBooks);
  expect(events.onBookUpdate).toHaveBeenCalledTimes(2);
  expect(result.current.priceData.size).toBe(0);
  nextFrame();
  expect(result.current.priceData.get('1')).toEqual({ assetId: '1', bestBid: '0.45', bestAsk: '0' });
  // Without a hash nothing says that two books are the same.
  tell('BOOK', { ...book, hash: null }, { ...book, hash: null, timestamp: 9 });
  expect(result.current.orderBooks.get('1')?.timestamp).toBe(9);
});

test('prices are published once per frame, when they differ', () => {
  const { result, events } = follow();
  const changes = Array.from({ length: 10 }, (_, count) => ({
    price_changes: [{ asset_id: '2', best_bid: `0.3${count}`, best_ask: '0.4' }, { asset_id: '3' }],
  }));
  tell('PRICE_CHANGE', ...changes);
  nextFrame();
  const trade = { asset_id: '2', price: '0.35', side: 'BUY', size: '5', timestamp: 9 };
  tell('LAST_TRADE', trade);
  nextFrame();
  expect(events.onPriceChange.mock.calls).toMatchObject([
    [{ assetId: '2', bestBid: '0.39', bestAsk: '0.4' }],
    [{ assetId: '2', bestBid: '0.39', lastTradePrice: '0.35', lastTradeSide: 'BUY' }],
  ]);
  const { priceData } = result.current;
  tell('LAST_TRADE', { ...trade, size: '6' });
  tell('NEW_MARKET', { market: '0x9' });
  nextFrame();
  expect(result.current.priceData).toBe(priceData);
  expect(events.onPriceChange).toHaveBeenCalledTimes(2);
  expect(events.onTrade).toHaveBeenCalledTimes(2);
  expect(events.onNewMarket).toHaveBeenCalledTimes(1);
});

test('the same tokens in another order are the same subscription', () => {
  const { result, rerender } = follow();
  const socket = latestSocket();
  const { length } = socket.sent;
  rerender({ assetIds: ['2', '1'] });
  expect(socket.sent).toHaveLength(length);
  act(() => result.current.reconnect());
  expect(socket.sent).toHaveLength(length + 2);
  rerender({ assetIds: ['2', '1'], enabled: false });
  expect(socket.readyState).toBe(3);
});
