import { credit, predictionCash } from '@sandbox/backend/chains/holdings.ts';
import { placeOrder } from '@sandbox/backend/predictions/venueAccount.ts';
import { profileOf } from '@sandbox/identity/profiles.ts';
import { tellMoney } from '@sandbox/markets/money/steering.ts';
import { allEvents, isTrading, quoteOf, settleMarket } from '@sandbox/markets/world/world.ts';
import { personByEmail } from '@sandbox/people.ts';
import { QueryClientProvider } from '@tanstack/react-query';
import { act, renderHook, waitFor } from '@testing-library/react';
import type { ReactNode } from 'react';
import { AuthProvider } from '@/core/auth/AuthProvider';
import { queryClient } from '@/core/query';
import { restore, signInWithOtp, signOut } from '@/core/session';
import { requestOTP } from '@/core/session/authService';
import { followLiveOdds } from './liveOdds/liveOddsFeed';
import { useLiveOddsStore } from './liveOdds/liveOddsStore';
import { startLiveSandbox } from './liveSandbox.fixture';
import { nuvraTransport } from './NuvraTransport';
import { isOrderBookFresh } from './orderBook/orderBookFreshness';
import { usePolymarketOrderBook } from './orderBook/usePolymarketOrderBook';
import { holdPrivateSubscription } from './privateSubscription';
import { usePolymarketUserWebSocket } from './userChannel/usePolymarketUserWebSocket';

/** The app's live channels against the sandbox's, over real sockets. */

let world: Awaited<ReturnType<typeof startLiveSandbox>>;
beforeAll(async () => {
  world = await startLiveSandbox();
  await restore();
});
afterAll(async () => {
  await act(() => signOut());
  await world.stop();
});

afterEach(() => jest.restoreAllMocks());

const soon = { timeout: 5000 };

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
  await waitFor(() => expect(store().prices.get(yes)?.bestBid).toBeDefined(), soon);
  expect(store().isConnected).toBe(true);
  expect(Math.abs((store().prices.get(yes)?.bestBid ?? 0) - (bid ?? 0))).toBeLessThan(0.05);
  expect(store().prices.get(no)?.bestBid).toBeCloseTo(1 - (ask ?? 0), 1);

  sandbox.cutSockets();
  await waitFor(() => expect(store().isConnected).toBe(false), soon);
  expect(store().liveTokens.size).toBe(0);
  await waitFor(() => expect(store().liveTokens.has(yes)).toBe(true), soon);
  expect(store().isConnected).toBe(true);

  settleMarket(sandbox, market, 1);
  await waitFor(() => expect(store().resolutions.get(yes)?.winningAssetId).toBe(no), soon);
  end();
  expect(nuvraTransport.getState()).toBe('disconnected');
}, 20_000);

function App({ children }: { children: ReactNode }) {
  return (
    <QueryClientProvider client={queryClient}>
      <AuthProvider>{children}</AuthProvider>
    </QueryClientProvider>
  );
}

test('an order book is fetched, stays live, and can be missing', async () => {
  const [tokenId] = openMarket().tokenIds;
  const { result, unmount } = renderHook(() => usePolymarketOrderBook(tokenId), { wrapper: App });
  expect(result.current).toMatchObject({ isLoading: true, bids: [] });
  await waitFor(() => expect(result.current.bids.length).toBeGreaterThan(3), soon);
  expect(typeof result.current.asks[0]?.price).toBe('number');
  expect(isOrderBookFresh(result.current.timestamp)).toBe(true);
  const fetched = result.current.timestamp;
  await waitFor(() => expect(result.current.timestamp).not.toBe(fetched), soon);
  unmount();

  const missing = renderHook(() => usePolymarketOrderBook('404'), { wrapper: App });
  await waitFor(() => expect(missing.result.current.isMissing).toBe(true), soon);
  missing.unmount();
}, 20_000);

test('a person hears of their own orders, trades and purchases, and only of theirs', async () => {
  const { sandbox } = world;
  await requestOTP('ada@example.com');
  await signInWithOtp('ada@example.com', sandbox.told.at(-1)?.slice(-6) ?? '');
  const { person } = personByEmail(sandbox, 'ada@example.com');
  profileOf(sandbox, person).polymarketProxyAddress = `0x${'Ab'.repeat(20)}`;
  credit(sandbox, person.id, predictionCash(), 1_000_000_000n);

  const onAccountSync = jest.fn();
  const onTradeConfirmed = jest.fn();
  const { result, unmount } = renderHook(
    () => usePolymarketUserWebSocket({ conditionIds: [], onAccountSync, onTradeConfirmed }),
    { wrapper: App },
  );
  const changes: unknown[] = [];
  const release = nuvraTransport.onMessage(
    ['PREDICTION_PURCHASE_CHANGED', 'PREDICTION_PURCHASE_SUBSCRIBED'],
    (message) => changes.push(message),
  );
  const [first, second] = [holdPrivateSubscription(), holdPrivateSubscription()];
  await waitFor(() => expect(result.current.isConnected).toBe(true), soon);
  expect(onAccountSync).toHaveBeenCalledTimes(1);

  const { tokenIds } = openMarket();
  const buy = { tokenId: tokenIds[0], side: 'BUY', shares: 5 } as const;
  placeOrder(sandbox, person.id, { ...buy, price: 0.99 }, false);
  placeOrder(sandbox, person.id, { ...buy, price: 0.01 }, true);
  await waitFor(() => expect(onTradeConfirmed).toHaveBeenCalledTimes(1), soon);
  // The screen hears of it a moment after the callback.
  await waitFor(() =>
    expect(result.current.recentTrades.map(({ status }) => status)).toEqual([
      'CONFIRMED',
      'MINED',
      'MATCHED',
    ]),
  );
  expect(result.current.recentOrders).toMatchObject([{ type: 'PLACEMENT', side: 'BUY', price: '0.01' }]);

  // One holder leaving does not silence the other.
  first();
  await waitFor(() => expect(changes.length).toBeGreaterThan(0), soon);
  changes.length = 0;
  const change = { kind: 'purchase', id: 'p', revision: 2 } as const;
  tellMoney(sandbox, { ...change, personId: 'somebody else' });
  tellMoney(sandbox, { ...change, personId: person.id });
  await waitFor(() => expect(changes).toHaveLength(1), soon);
  second();
  release();
  unmount();
  expect(nuvraTransport.getState()).toBe('disconnected');
}, 20_000);
