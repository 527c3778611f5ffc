import { setShareOfForms } from '@sandbox/world/forms.ts';
import { breakVenueFeed } from '@sandbox/world/markets/venueFeed.ts';
import { allEvents, isTrading, quoteOf, settleMarket } from '@sandbox/world/markets/world.ts';
import { steerHabits } from '@sandbox/world/money/habits.ts';
import { credit, predictionCash } from '@sandbox/world/money/holdings.ts';
import { tellMoney } from '@sandbox/world/money/steering.ts';
import { takeOrder } from '@sandbox/world/venue/restingOrders.ts';
import { placeOrder } from '@sandbox/world/venue/venueAccount.ts';
import { startFastClock } from '@test/clock';
import { renderAppHook } from '@test/renderAppHook';
import { startTestApp, type TestApp } from '@test/testApp';
import { waitFor } from '@testing-library/react';
import { followLiveOdds } from './liveOdds/liveOddsFeed';
import { useLiveOddsStore } from './liveOdds/liveOddsStore';
import { nuvraTransport } from './NuvraTransport';
import { isOrderBookFresh } from './orderBook/orderBookFreshness';
import { usePolymarketOrderBook } from './orderBook/usePolymarketOrderBook';
import { holdPrivateSubscription } from './privateSubscription';
import { readOwnPart } from './userChannel/ownPart';
import { usePolymarketUserWebSocket } from './userChannel/usePolymarketUserWebSocket';

/** The app's live channels against the sandbox's, over real sockets. */

let world: TestApp;
let clock: ReturnType<typeof startFastClock>;
beforeEach(async () => {
  clock = startFastClock();
  world = await startTestApp({ user: 'guest', sockets: true });
});
afterEach(() => jest.restoreAllMocks());

/** Waits while the sandbox's time, which brings its news, passes five times faster. */
const soon = (check: () => void) =>
  waitFor(() => {
    clock.skip(200);
    check();
  });

function openMarket() {
  const { sandbox } = world;
  const found = allEvents(sandbox)
    .filter(({ platform, odds }) => platform === 'polymarket' && odds.kind === 'single')
    .flatMap(({ markets }) => markets)
    .find((market) => isTrading(sandbox, market) && market.event.endsAt > sandbox.now() + 86_400_000);
  if (!found) throw new Error('No market is open');
  return found;
}

test('prices follow the market, survive a cut socket, and end in the verdict', async () => {
  jest.spyOn(Math, 'random').mockReturnValue(0);
  const { sandbox } = world;
  const market = openMarket();
  const [yes, no] = market.tokenIds;
  const store = useLiveOddsStore.getState;
  const end = followLiveOdds([yes, no]);
  const { bid, ask } = quoteOf(sandbox, market);
  await soon(() => expect(store().prices.get(yes)?.bestBid).toBeDefined());
  expect(store().isConnected).toBe(true);
  expect(Math.abs((store().prices.get(yes)?.bestBid ?? 0) - (bid ?? 0))).toBeLessThan(0.05);
  expect(store().prices.get(no)?.bestBid).toBeCloseTo(1 - (ask ?? 0), 1);

  // The socket is back sooner than a look could see that it was gone.
  const whileCut = new Promise<number>((resolve) => {
    const stop = useLiveOddsStore.subscribe(({ isConnected }) => {
      if (isConnected) return;
      stop();
      queueMicrotask(() => resolve(store().liveTokens.size));
    });
  });
  sandbox.cutSockets();
  expect(await whileCut).toBe(0);
  await soon(() => expect(store().liveTokens.has(yes)).toBe(true));
  expect(store().isConnected).toBe(true);

  settleMarket(sandbox, market, 1);
  await soon(() => expect(store().resolutions.get(yes)?.winningAssetId).toBe(no));
  end();
  expect(nuvraTransport.getState()).toBe('disconnected');
});

test('prices stop while the backend has lost the venue, and are live again after it', async () => {
  const { sandbox } = world;
  const [tokenId] = openMarket().tokenIds;
  const store = useLiveOddsStore.getState;
  const end = followLiveOdds([tokenId]);
  await soon(() => expect(store().liveTokens.has(tokenId)).toBe(true));
  breakVenueFeed(sandbox);
  await soon(() => expect(store()).toMatchObject({ isConnected: false, liveTokens: new Set() }));
  expect(nuvraTransport.isConnected()).toBe(true);
  breakVenueFeed(sandbox, 0);
  await soon(() => expect(store()).toMatchObject({ isConnected: true, liveTokens: new Set([tokenId]) }));
  end();
});

test('an order book is fetched, stays live, and can be missing', async () => {
  const [tokenId] = openMarket().tokenIds;
  const { result, firstResult, unmount } = await renderAppHook(() => usePolymarketOrderBook(tokenId));
  expect(firstResult).toMatchObject({ isLoading: true, bids: [] });
  await soon(() => expect(result.current.bids.length).toBeGreaterThan(3));
  expect(typeof result.current.asks[0]?.price).toBe('number');
  expect(isOrderBookFresh(result.current.timestamp)).toBe(true);
  const fetched = result.current.timestamp;
  await soon(() => expect(result.current.timestamp).not.toBe(fetched));
  unmount();

  const missing = await renderAppHook(() => usePolymarketOrderBook('404'));
  await soon(() => expect(missing.result.current.isMissing).toBe(true));
  missing.unmount();
});

test('a person hears of their own orders, trades and purchases, and only of theirs', async () => {
  setShareOfForms(0);
  const { sandbox } = world;
  const person = await world.signIn();
  credit(sandbox, person.id, predictionCash(), 1_000_000_000n);
  steerHabits(sandbox, []);

  const onAccountSync = jest.fn();
  const onTradeConfirmed = jest.fn();
  const { result, unmount } = await renderAppHook(() =>
    usePolymarketUserWebSocket({ conditionIds: [], onAccountSync, onTradeConfirmed }),
  );
  const changes: unknown[] = [];
  const release = nuvraTransport.onMessage(
    ['PREDICTION_PURCHASE_CHANGED', 'PREDICTION_PURCHASE_SUBSCRIBED'],
    (message) => changes.push(message),
  );
  const [first, second] = [holdPrivateSubscription(), holdPrivateSubscription()];
  await soon(() => expect(result.current.isConnected).toBe(true));
  expect(onAccountSync).toHaveBeenCalledTimes(1);

  const { tokenIds } = openMarket();
  const buy = { tokenId: tokenIds[0], side: 'BUY', shares: 5 } as const;
  placeOrder(sandbox, person.id, { ...buy, price: 0.99 }, false);
  const resting = placeOrder(sandbox, person.id, { ...buy, price: 0.01 }, true);
  await soon(() => expect(onTradeConfirmed).toHaveBeenCalledTimes(1));
  // The screen hears of it a moment after the callback.
  await waitFor(() =>
    expect(result.current.recentTrades.map(({ status }) => status)).toEqual(['CONFIRMED', 'MATCHED']),
  );
  expect(result.current.recentOrders).toMatchObject([{ type: 'PLACEMENT', side: 'BUY', price: '0.01' }]);

  // Somebody sells far more than the resting order wanted.
  const sale = { outcome: 0, side: 'SELL', price: 0.005, shares: 900 } as const;
  takeOrder(sandbox, person.id, resting, { ...sale, id: 'sale', at: sandbox.now(), trader: 1 });
  await soon(() => expect(onTradeConfirmed).toHaveBeenCalledTimes(2));
  const [sold] = onTradeConfirmed.mock.lastCall ?? [];
  expect(sold).toMatchObject({ side: 'SELL', size: '900', price: '0.005' });
  expect(readOwnPart(sold, (id) => id === resting.id, '')).toEqual({
    orderId: resting.id,
    side: 'BUY',
    size: '5',
    price: '0.01',
  });

  // One holder leaving does not silence the other.
  first();
  await soon(() => expect(changes.length).toBeGreaterThan(0));
  changes.length = 0;
  const change = { kind: 'purchase', id: 'p', revision: 2 } as const;
  tellMoney(sandbox, { ...change, personId: 'somebody else' });
  tellMoney(sandbox, { ...change, personId: person.id });
  await soon(() => expect(changes).toHaveLength(1));
  second();
  release();
  unmount();
  expect(nuvraTransport.getState()).toBe('disconnected');
});
