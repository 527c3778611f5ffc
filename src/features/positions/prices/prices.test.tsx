import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { createLinkedPredictionPositionAccountScope } from '@/core/positions/accountScope';
import type { PolymarketPositionRecord } from '@/core/positions/positionRecords';
import type { PredictionPosition } from '@/core/positions/predictionPosition';
import { queryClient } from '@/core/query';
import { connectLatest, latestSocket, withFakeSockets } from '@/core/realtime/fakeSocket.fixture';
import { usePositionLivePrice, usePositionsPriceStore } from './positionPrices';
import { useLivePredictionPosition } from './useLivePredictionPosition';
import { usePositionsPriceSync } from './usePositionsPriceSync';

withFakeSockets();
const cache = new QueryClient();
beforeEach(() => {
  jest.spyOn(Math, 'random').mockReturnValue(0);
  cache.clear();
});
afterEach(() => jest.restoreAllMocks());

const wrapper = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={cache}>{children}</QueryClientProvider>
);
const show = (tokenIds: string[]) =>
  renderHook((ids: string[]) => usePositionsPriceSync(ids), { wrapper, initialProps: tokenIds });
const priceOf = (tokenId: string) => renderHook(() => usePositionLivePrice(tokenId)).result;

const nextFrame = () => act(() => jest.advanceTimersByTime(20));
const tell = async (type: string, data: object) => {
  act(() => latestSocket().receive({ type: `POLYMARKET_${type}`, data }));
  await nextFrame();
};
const connect = () => act(() => void connectLatest());
const levels = (...prices: string[]) => prices.map((price) => ({ price, size: '1' }));

test('a position counts at the best bid, else at the last trade, and never at the ask', async () => {
  show(['1']);
  connect();
  const price = priceOf('1');
  await tell('BOOK', { asset_id: '1', bids: [], asks: levels('0.5') });
  expect(price.current).toBeNull();
  await tell('LAST_TRADE', { asset_id: '1', price: '0.42' });
  expect(price.current).toBe(0.42);
  await tell('BOOK', { asset_id: '1', bids: levels('0.40', '0.45'), asks: [] });
  expect(price.current).toBe(0.45);
  await tell('BEST_BID_ASK', { asset_id: '1', best_ask: '0.6' });
  expect(price.current).toBe(0.45);
  await tell('PRICE_CHANGE', {
    price_changes: [
      { asset_id: '2', best_bid: '0.9' },
      { asset_id: '1', best_bid: 0 },
    ],
  });
  // However the feed says that nobody buys, it is the same.
  expect(price.current).toBe(0.42);
  await tell('BEST_BID_ASK', { asset_id: '1', best_bid: '0.3' });
  expect(price.current).toBe(0.3);
  await tell('BEST_BID_ASK', { asset_id: '1', best_bid: '', best_ask: '0.001' });
  expect(price.current).toBe(0.42);
  await tell('BEST_BID_ASK', { asset_id: '1', best_bid: '1.2' });
  expect(price.current).toBe(0.42);
  expect(usePositionsPriceStore.getState().prices.has('2')).toBe(false);
});

test('a burst of messages changes the store once, and one without another price not at all', async () => {
  show(['1', '2']);
  connect();
  const changes = jest.fn();
  const end = usePositionsPriceStore.subscribe(changes);
  const burst = { price_changes: ['1', '2', '1'].map((asset_id) => ({ asset_id, best_bid: '0.3' })) };
  await tell('PRICE_CHANGE', burst);
  await tell('PRICE_CHANGE', burst);
  await tell('LAST_TRADE', { asset_id: '1', side: 'BUY', size: '7' });
  end();
  expect(changes).toHaveBeenCalledTimes(1);
});

test('the prices of many positions come together once a second', async () => {
  show(Array.from({ length: 101 }, (_, index) => String(index)));
  connect();
  const changes = jest.fn();
  const end = usePositionsPriceStore.subscribe(changes);
  for (let cents = 10; cents < 60; cents += 1) {
    await tell('PRICE_CHANGE', { price_changes: [{ asset_id: '1', best_bid: `0.${cents}` }] });
  }
  await act(async () => void jest.advanceTimersByTime(1000));
  end();
  expect(changes.mock.calls.length).toBeLessThan(5);
  expect(priceOf('1').current).toBe(0.59);
});

test('once nobody follows a price, it stays the last one known until positions are read anew', async () => {
  const one = show(['1', '2']);
  const other = show(['1']);
  connect();
  const prices = [priceOf('1'), priceOf('2')];
  const current = () => prices.map((price) => price.current);
  const read = (records: PolymarketPositionRecord[]) =>
    act(async () => {
      jest.advanceTimersByTime(10);
      queryClient.setQueryData(['prediction-positions', 'polymarket', 'v1', '0xabc'], records);
    });
  const records = [
    { tokenId: '1', currentPrice: 0.5 },
    { tokenId: '2', currentPrice: 0.5 },
  ];
  const changes = ['1', '2'].map((asset_id) => ({ asset_id, best_bid: '0.3', best_ask: '0.34' }));
  await tell('PRICE_CHANGE', { price_changes: changes });
  await act(async () => one.unmount());
  expect(current()).toEqual([0.3, 0.3]);
  // The middle has moved to 50 cents, so the bid is at 48. What is still followed is newer than any read.
  await read(records);
  expect(current()).toEqual([0.3, 0.48]);
  await act(async () => other.unmount());
  await read([{ tokenId: '1' }, { tokenId: '2' }]);
  expect(current()).toEqual([0.3, 0.48]);
  await read(records.map((record) => ({ ...record, closed: true })));
  expect(current()).toEqual([null, null]);
  queryClient.clear();
});

test('the bid of a book without sellers ends with the next read, and is then asked for anew', async () => {
  const { unmount } = show(['1']);
  connect();
  const price = priceOf('1');
  await tell('BOOK', { asset_id: '1', bids: levels('0.9'), asks: [] });
  await act(async () => unmount());
  expect(price.current).toBe(0.9);
  await act(async () => {
    jest.advanceTimersByTime(10);
    queryClient.setQueryData(['prediction-positions', '0xabc'], [{ tokenId: '1', currentPrice: 0.1 }]);
  });
  expect(price.current).toBeNull();
  expect(usePositionsPriceStore.getState().prices.has('1')).toBe(false);
  queryClient.clear();
});

test('a verdict settles every snapshot that holds the market, and outlasts the connection', async () => {
  const record = { tokenId: '1', size: 10, value: 6, currentPrice: 0.6, redeemable: false };
  const own = ['prediction-positions', 'polymarket', 'v1', '0xabc'] as const;
  const linked = ['prediction-positions', 'polymarket', 'linked', 'ada', 'account', '0xdef'] as const;
  const orders = ['polymarket-orders', 'ada', '0xdef'] as const;
  cache.setQueryData(own, [record, { tokenId: '9', value: 1 }]);
  cache.setQueryData(linked, [{ tokenId: '2', value: 4 }]);
  cache.setQueryData(orders, []);
  show(['1', '3']);
  connect();
  const prices = [priceOf('1'), priceOf('3')];
  const verdict = { assets_ids: ['1', '2'], winning_asset_id: '2' };

  await tell('MARKET_RESOLVED', { ...verdict, winning_asset_id: '4' });
  expect(cache.getQueryData(own)).toMatchObject([record, {}]);

  await tell('PRICE_CHANGE', {
    price_changes: ['1', '3'].map((asset_id) => ({ asset_id, best_bid: '0.7' })),
  });
  await tell('MARKET_RESOLVED', verdict);
  expect(cache.getQueryData(own)).toEqual([
    { ...record, closed: true, currentPrice: 0, value: 0 },
    { tokenId: '9', value: 1 },
  ]);
  // Without a size nobody knows what it pays.
  expect(cache.getQueryData(linked)).toEqual([{ tokenId: '2', closed: true, currentPrice: 1, value: 4 }]);
  expect(cache.getQueryState(orders)?.isInvalidated).toBe(true);

  await tell('MARKET_RESOLVED', { ...verdict, winning_asset_id: '1' });
  expect(prices.map((price) => price.current)).toEqual([0, 0.7]);
  act(() => latestSocket().drop());
  expect(prices.map((price) => price.current)).toEqual([0, 0.7]);
});

test('a position on screen follows the newest snapshot of its own account, and says when it has gone', async () => {
  const account = {
    accountId: 'a',
    label: 'A',
    accountAddress: '0xABC',
    funderAddress: '0xABC',
    canSign: true,
  };
  const predictionAccount = createLinkedPredictionPositionAccountScope(account);
  const position = {
    id: 'a:1',
    platform: 'polymarket',
    tokenId: '1',
    question: 'Will it rain?',
    icon: 'rain.png',
    size: 10,
    predictionAccount,
  } as PredictionPosition;
  const { result, rerender } = renderHook(useLivePredictionPosition<PredictionPosition>, {
    wrapper,
    initialProps: position,
  });
  const store = (records: PolymarketPositionRecord[], address = '0xabc') =>
    act(async () => {
      jest.advanceTimersByTime(10);
      cache.setQueryData(['prediction-positions', 'polymarket', address], records);
      await jest.advanceTimersByTimeAsync(10);
    });

  await store([], '0xother');
  expect(result.current).toEqual({ position, removed: false });
  await store([{ tokenId: '1', size: 4, slug: 'rain' }]);
  expect(result.current).toMatchObject({
    position: { id: 'a:1', question: 'Will it rain?', icon: 'rain.png', size: 4, predictionAccount },
    removed: false,
  });
  await store([{ tokenId: '2' }]);
  expect(result.current).toEqual({ position, removed: true });

  const others = [{ isCombo: true }, { platform: 'hyperliquid' }, { predictionAccount: undefined }] as const;
  for (const other of others) {
    rerender({ ...position, ...other });
    expect(result.current.removed).toBe(false);
  }
});
