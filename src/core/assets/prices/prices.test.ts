import { act, renderHook } from '@testing-library/react';
import { connectLatest, FakeSocket, withFakeSockets } from '@/core/realtime/fakeSocket.fixture';
import { usePriceHelpers, useTokenPrice, useTokenPriceChangeMaybe, useTokenPriceMaybe } from './priceHooks';
import { type PriceEntry, priceStoreApi } from './priceStore';
import { priceV2Transport } from './priceV2Transport';
import { resolveTokenItemPrice, resolveTokenItemPriceChange } from './tokenItemPrice';
import { usePriceAssetSubscription } from './usePriceSubscription';

const EVM = '0x833589fCD6eDb6E08f4c7C32D4f71b54bdA02913';
const MINT = 'DezXAZ8z7PnrnRJjz3wXBoRgixCa6xjnB7YaB1pPB263';
const NOON = Date.UTC(2026, 5, 1, 12);

const store = () => priceStoreApi.getState();
const entry = (value: number, more: object = {}): PriceEntry => ({
  value,
  updateUnixTime: NOON,
  updateHumanTime: '',
  ...more,
});
const listsSentOn = (socket: FakeSocket) =>
  socket.messages('SUBSCRIBE_PRICES').map(({ assetIds }) => assetIds);

withFakeSockets();
beforeEach(() => store().reset());

describe('the subscription', () => {
  test('goes out at once on connecting, after 80 ms of quiet on a change, and ends without an empty list', () => {
    priceV2Transport.subscribe([' ', '']);
    expect(FakeSocket.all).toHaveLength(0);

    const first = priceV2Transport.subscribe([MINT, EVM, EVM.toLowerCase()]);
    jest.advanceTimersByTime(80);
    const socket = connectLatest();
    expect(socket.sent).toEqual([
      { type: 'SUBSCRIBE_PRICES', version: 2, replace: true, assetIds: [EVM.toLowerCase(), MINT] },
    ]);

    const second = priceV2Transport.subscribe(['a']);
    jest.advanceTimersByTime(79);
    const third = priceV2Transport.subscribe(['a', 'b']);
    jest.advanceTimersByTime(79);
    expect(listsSentOn(socket)).toHaveLength(1);
    jest.advanceTimersByTime(1);
    expect(listsSentOn(socket)[1]).toEqual([EVM.toLowerCase(), MINT, 'a', 'b']);

    second();
    second();
    jest.advanceTimersByTime(80);
    first();
    third();
    jest.advanceTimersByTime(80);
    expect(socket.sent.slice(2)).toEqual([{ type: 'UNSUBSCRIBE_PRICES', version: 2 }]);
    expect(socket.readyState).toBe(3);
    expect(store().isConnected).toBe(false);
  });

  test("a screen's changed list keeps the socket open", () => {
    const { rerender, unmount } = renderHook((ids) => usePriceAssetSubscription(ids), {
      initialProps: ['b', 'a'],
    });
    jest.advanceTimersByTime(80);
    const socket = connectLatest();
    for (const ids of [['a', 'b', 'a'], ['c']]) {
      rerender(ids);
      jest.advanceTimersByTime(80);
    }
    expect(listsSentOn(socket)).toEqual([['a', 'b'], ['c']]);
    expect(FakeSocket.all).toHaveLength(1);
    unmount();
    expect(socket.readyState).toBe(3);
  });
});

describe('ticks', () => {
  let tick: (...updates: unknown[]) => void;
  let release: () => void;
  beforeEach(() => {
    release = priceV2Transport.subscribe(['a']);
    const socket = connectLatest();
    tick = (...updates) => socket.receive({ type: 'PRICE_TICK_BATCH', updates });
  });
  afterEach(() => release());

  test('an older one is skipped id by id, also against a REST price dated in seconds and under a bare mint', () => {
    store().updatePrices({ [MINT]: entry(1, { updateUnixTime: NOON / 1000, priceChange24h: 3 }) });
    tick({ assetId: `solana:token:${MINT}`, aliases: [MINT], value: 2, timestamp: NOON - 1 });
    expect(store().getTokenPrice(MINT)).toBe(1);
    expect(store().getTokenPrice(MINT, 'solana')).toBe(2);
    // It brought no change of its own, and takes the alias's.
    expect(store().getTokenPriceChange(MINT, 'solana')).toBe(3);
    tick({ assetId: MINT, value: 4, timestamp: NOON });
    expect(store().getTokenPrice(MINT)).toBe(4);
  });

  test('a message is one update of the store, and unusable parts of it are passed over', () => {
    const changed = jest.fn();
    const stop = priceStoreApi.subscribe(changed);
    tick({ assetId: 'a', value: 'unknown' }, null);
    expect(changed).not.toHaveBeenCalled();
    tick(
      {
        assetId: 'a',
        value: '1.00',
        timestamp: NOON / 1000,
        data: { value: 9, source: 'x', priceChangePct24h: '-2.5' },
      },
      { assetId: 'b', value: 2, timestamp: 1e30, priceChange24h: 'much', data: { priceChange24h: 7 } },
    );
    stop();
    expect(changed).toHaveBeenCalledTimes(1);
    expect(store().prices).toEqual({
      a: {
        value: 1,
        source: 'x',
        priceChangePct24h: '-2.5',
        priceChange24h: -2.5,
        updateUnixTime: NOON,
        updateHumanTime: '2026-06-01T12:00:00.000Z',
      },
      b: { value: 2, updateUnixTime: Date.now(), updateHumanTime: new Date().toISOString() },
    });
  });
});

test('hooks find a price in any letter case that means the same asset', () => {
  store().updatePrices({ [EVM]: entry(1), [`solana:token:${MINT}`]: entry(2) });
  const { result } = renderHook(() => [
    useTokenPrice(EVM.toUpperCase()),
    useTokenPriceChangeMaybe(EVM),
    useTokenPriceMaybe(`solana:token:${MINT}`),
    useTokenPriceMaybe(`solana:token:${MINT.toLowerCase()}`),
    useTokenPrice(undefined),
  ]);
  expect(result.current).toEqual([1, undefined, 2, undefined, 0]);
});

test('the helpers value a holding only with the portfolio, and stay the same when prices move', () => {
  const portfolioGateway = { getTokenBalance: () => 3 };
  const { result, rerender } = renderHook(
    (portfolioEnabled) => usePriceHelpers({ includePortfolio: true, portfolioEnabled, portfolioGateway }),
    { initialProps: true },
  );
  const helpers = result.current;
  act(() => store().updatePrices({ a: entry(2) }));
  rerender(true);
  expect(result.current).toBe(helpers);
  expect(helpers.getTokenValue('a')).toBe(6);
  rerender(false);
  expect(result.current.getTokenValue('a')).toBe(0);
});

test('a row takes the first live price above zero, then its own', () => {
  const token = { chainID: 'bsc', is_native: true, priceAssetId: 'bnb', price: '0', priceUsd: '7' };
  const prices = { bnb: entry(0, { priceChange24h: null }), 'bsc:native': entry(5, { priceChange24h: 4 }) };
  expect([prices, {}].map((known) => resolveTokenItemPrice(token, known))).toEqual([5, 7]);
  expect([prices, {}].map((known) => resolveTokenItemPriceChange(token, known))).toEqual([0, undefined]);
  expect(resolveTokenItemPriceChange({ ...token, priceChange24h: '1.5' }, {})).toBe(1.5);
});
