/** What depends on the exact moment of a message or a confirmation. The sandbox's socket is in `live.test.tsx`. */
import { SubscriptionClient, type TransportError } from '@nktkas/hyperliquid';
import { QueryClient, QueryObserver } from '@tanstack/react-query';
import { retainAllMidsRealtime, watchMids } from '../marketData/allMids';
import { useHyperliquidStore } from '../marketData/marketStore';
import { hyperliquidKeys } from '../queryKeys';
import {
  retainUserPerpsStateRealtime,
  retainUserSpotStateRealtime,
  retainUserTwapStatesRealtime,
} from '../userState/sessions';
import { followPerpsChannels, type PerpsChannels } from './perpsChannels';
import { followSpotChannels } from './useSpotRealtime';

/**
 * Jest lifts `jest.mock` above the imports and lets its factory use outer variables only if their
 * names begin with `mock`.
 */
const mockReports: string[] = [];
jest.mock('../errors', () => ({
  captureHyperliquidError: (_error: unknown, { operation }: { operation: string }) =>
    mockReports.push(operation),
}));

const userAddress = `0x${'ab'.repeat(20)}`;
/**
 * The async variant also lets pending promises run, so `pass()` settles awaited steps without
 * moving the clock.
 */
const pass = (ms = 0) => jest.advanceTimersByTimeAsync(ms);

/** The library's client over a transport whose moments the test chooses. */
function createSocket() {
  // Holds confirmed subscriptions only: an entry is added after `confirm` resolves and leaves on
  // `unsubscribe` or `loseAll`.
  const open = new Set<{
    channel: string;
    listener(event: never): void;
    onError?(error: TransportError): void;
  }>();
  // The lever of the tests: made to reject once, it refuses a channel or breaks the connection;
  // made to wait, it delays the confirmation.
  const confirm = jest.fn(async (_channel: string) => {});
  const transport = {
    ready: async () => {},
    async subscribe(channel: string, _payload: unknown, listener: (event: never) => void, options = {}) {
      await confirm(channel);
      // The spread options bring `onError` along, which `loseAll` calls later.
      const subscription = { channel, listener, ...options };
      open.add(subscription);
      return { unsubscribe: async () => void open.delete(subscription) };
    },
  };
  return {
    client: new SubscriptionClient({ transport }),
    confirm,
    channels: () => [...open].map(({ channel }) => channel),
    push(channel: string, detail: unknown) {
      // Matches by channel name and ignores the payload, so two sessions on the same channel both
      // hear a message.
      for (const subscription of open)
        if (subscription.channel === channel) subscription.listener({ detail } as never);
    },
    loseAll() {
      // Plays a failed renewal: the owner is told through `onError`, then the entry disappears
      // without an `unsubscribe`.
      for (const { onError } of open) onError?.(new Error('Request timed out'));
      open.clear();
    },
  };
}

let socket: ReturnType<typeof createSocket>;
let queryClient: QueryClient;
const session = () => ({ client: socket.client, queryClient, userAddress });
/**
 * Everything is off unless a test turns it on. The coin is in lower case on purpose: the tests
 * read the cache under `BTC`, so normalizing is covered too.
 */
const follow = (channels: Partial<PerpsChannels>) =>
  followPerpsChannels(
    queryClient,
    {
      coin: 'btc',
      tradesCoin: 'btc',
      subscribeOrderBook: false,
      subscribeBbo: false,
      subscribeTrades: false,
      subscribeAssetContext: false,
      subscribeAllDexsAssetCtxs: false,
      candleThrottleMs: 0,
      bboThrottleMs: 250,
      ...channels,
    },
    socket.client,
  );

beforeEach(() => {
  jest.useFakeTimers();
  socket = createSocket();
  queryClient = new QueryClient();
  // Gives the coin look-up a market list with BTC in it. The mid price test watches the same entry
  // for invalidation.
  queryClient.setQueryData(hyperliquidKeys.allMarkets([]), [[{ universe: [{ name: 'BTC' }] }, []]]);
  // Emptied in place, because the mocked module keeps pushing to this very array.
  mockReports.length = 0;
  // The store is shared by the whole module, so prices of one test would otherwise show up in the
  // next.
  useHyperliquidStore.setState(useHyperliquidStore.getInitialState());
});
afterEach(() => jest.useRealTimers());

describe('a shared session', () => {
  test('serves every holder with one subscription, until the last one leaves', async () => {
    const onSpotBalances = jest.fn();
    const first = retainUserSpotStateRealtime({ ...session(), onSpotBalances });
    // The same address in capitals must join the first session; the third holder below has another
    // query client and gets its own. Hence two subscriptions for three holders.
    const second = retainUserSpotStateRealtime({
      ...session(),
      onSpotBalances,
      userAddress: `0x${'AB'.repeat(20)}`,
    });
    const otherCache = retainUserSpotStateRealtime({ ...session(), queryClient: new QueryClient() });
    await pass();
    expect(socket.channels()).toEqual(['spotState', 'spotState']);

    // The double release is deliberate: it must not count as the second holder leaving, which
    // would close the stream under it.
    await Promise.all([otherCache.release(), first.release(), first.release()]);
    socket.push('spotState', {
      user: userAddress,
      spotState: { balances: [{ coin: 'USDC', total: '5', hold: '1' }] },
    });
    // One call, although two holders passed this listener: the first has left. Amounts arrive as
    // strings and become numbers, and the missing `entryNtl` becomes NaN.
    expect(onSpotBalances.mock.calls).toEqual([
      [[{ coin: 'USDC', total: 5, hold: 1, entryNtl: Number.NaN }]],
    ]);

    await second.release();
    expect(socket.channels()).toEqual([]);
  });

  test('released during its start, ends the subscription that is confirmed afterwards', async () => {
    // The confirmation comes at 100 ms, after the release at 0 ms. By then the attempt is aborted,
    // so the stream has to unsubscribe what it has just been given.
    socket.confirm.mockImplementationOnce(() => new Promise((resolve) => setTimeout(resolve, 100)));
    const handle = retainUserSpotStateRealtime(session());
    await pass();
    await handle.release();
    await pass(100);
    expect([socket.confirm.mock.calls.length, socket.channels(), mockReports]).toEqual([1, [], []]);
  });

  test('that failed is started anew by the next holder, whom the first one cannot release', async () => {
    socket.confirm.mockRejectedValueOnce(new Error('Invalid subscription'));
    const failed = retainUserTwapStatesRealtime(session());
    await failed.ready;
    const next = retainUserTwapStatesRealtime(session());
    // The failed session has lost its key to `next`. Releasing it must leave that newer session
    // registered, or `joining` would open a second stream.
    await failed.release();
    const joining = retainUserTwapStatesRealtime(session());
    await pass();
    // The same `ready` promise shows that both holders share one session.
    expect([joining.ready === next.ready, socket.channels()]).toEqual([true, ['twapStates']]);
    expect(mockReports).toEqual(['twap_states_realtime_subscribe']);

    socket.push('twapStates', { user: userAddress, dex: '', states: [[1, { coin: 'BTC', sz: '1' }]] });
    expect(queryClient.getQueryData(hyperliquidKeys.twapStates(userAddress))).toMatchObject([
      { id: 'main:BTC:1' },
    ]);
  });

  test.each([
    ['closed', new Error('WebSocket connection closed')],
    // As the library words it, when nothing has come in time from a connection that is dead without a word.
    [
      'silent',
      new Error('Request timed out', { cause: new DOMException('Signal timed out.', 'TimeoutError') }),
    ],
  ])('takes a %s connection for no refusal, and also returns when a renewal is lost', async (_, loss) => {
    socket.confirm.mockRejectedValueOnce(loss);
    // `ready` settles although this start failed; the retry is still to come.
    await retainUserPerpsStateRealtime(session()).ready;
    // 4999 ms and then 1 ms pin the retry to exactly five seconds after the loss.
    await pass(4999);
    expect(socket.channels()).toEqual([]);
    await pass(1);
    expect(socket.channels()).toEqual(['allDexsClearinghouseState']);

    // Now the loss hits a confirmed subscription, and `onError` starts the same five-second wait.
    // No report is expected, since a lost connection is not a failed start.
    socket.loseAll();
    await pass(5000);
    expect([socket.channels(), mockReports]).toEqual([['allDexsClearinghouseState'], []]);
  });
});

describe('market channels', () => {
  test('a retried start subscribes to nothing twice, and none is made after the screen has gone', async () => {
    // The first confirmation succeeds and the second fails, which lets the book through and breaks
    // the connection at the trades.
    const closeAtTrades = () =>
      socket.confirm.mockResolvedValueOnce().mockRejectedValueOnce(new Error('WebSocket connection closed'));
    // Book and best prices are both requested, yet `bbo` must not appear below, as the book takes
    // precedence.
    const channels = { subscribeOrderBook: true, subscribeBbo: true, subscribeTrades: true };
    closeAtTrades();
    const stop = follow(channels);
    await pass(5000);
    // A single `l2Book` proves that the book of the broken attempt was ended before the retry made
    // its own.
    expect(socket.channels()).toEqual(['l2Book', 'trades']);
    stop();

    closeAtTrades();
    const stopEarly = follow(channels);
    await pass(1000);
    // Stopped at 1000 ms, while the retry is due at 5000 ms: closing has to clear that timer, or
    // channels would open for a screen that is gone.
    stopEarly();
    await pass(10_000);
    expect([socket.channels(), mockReports]).toEqual([[], []]);
  });

  test('after a refusal the earlier channels stay, and the later ones are not asked for', async () => {
    socket.confirm.mockResolvedValueOnce().mockRejectedValueOnce(new Error('Invalid subscription'));
    follow({ subscribeBbo: true, subscribeTrades: true, interval: '1m' });
    // Twice the retry delay, to show that a refusal is reported once and not tried again.
    await pass(10_000);
    expect([socket.channels(), mockReports]).toEqual([['bbo'], ['realtime_subscribe']]);

    const bid = { px: '1', sz: '5' };
    // The channel accepted before the refusal must still deliver; the missing ask becomes an empty
    // side.
    socket.push('bbo', { coin: 'BTC', time: 7, bbo: [bid, null] });
    expect(queryClient.getQueryData(hyperliquidKeys.orderBook('BTC'))).toEqual({
      levels: [[bid], []],
      time: 7,
      source: 'bbo',
    });
  });

  test.each([
    ['perps', 500, () => follow({ subscribeOrderBook: true }), hyperliquidKeys.orderBook('BTC')],
    [
      'spot',
      250,
      () => followSpotChannels(queryClient, { coin: 'BTC' }, socket.client),
      [...hyperliquidKeys.spotOrderBook('BTC'), 'mainnet'] as const,
    ],
  ])('a %s book within %i ms of the last one is dropped', async (_market, windowMs, start, key) => {
    start();
    const written = [];
    // Waits add up: for a window of 500 ms the books come at 0, 499 and 500 ms. The second is
    // dropped, and the third is written because the window runs from the last book written, not
    // the last received.
    for (const [waitMs, px] of [
      [0, '1'],
      [windowMs - 1, '2'],
      [1, '3'],
    ] as const) {
      await pass(waitMs);
      socket.push('l2Book', { coin: 'BTC', levels: [[{ px, sz: '5' }], []] });
      written.push(queryClient.getQueryData(key));
    }
    expect(written).toEqual(['1', '1', '3'].map((px) => ({ levels: [[{ px, sz: '5' }], []] })));
  });

  test('of a burst of candles the first and the last are written; an unchanged one signals nothing', async () => {
    const written: unknown[] = [];
    // Seeded before the cache listener is attached, so this write is not recorded. Without a
    // history the pushed candles would trigger a read instead of a write.
    queryClient.setQueryData(hyperliquidKeys.ohlcv('BTC', '1m'), []);
    queryClient.getQueryCache().subscribe((event) => {
      if (event.type === 'updated') written.push([Date.now() - began, event.query.state.data[0].c]);
    });
    const began = Date.now();
    const stop = follow({ interval: '1m', candleThrottleMs: 1000 });
    // At 0 ms `1` is written. `2` at 200 ms is replaced by `3` at 700 ms, which is written at 1000
    // ms. The same `3` at 2700 ms passes the throttle but changes nothing, and `4` at 2800 ms
    // waits for 3700 ms.
    for (const [waitMs, c] of [
      [0, '1'],
      [200, '2'],
      [500, '3'],
      [2000, '3'],
      [100, '4'],
    ] as const) {
      await pass(waitMs);
      socket.push('candle', { s: 'BTC', i: '1m', t: 1, c });
    }
    // Cancels the `4` that is still waiting; the two seconds after it would otherwise bring it
    // into the list.
    stop();
    await pass(2000);
    expect(written).toEqual([
      [0, '1'],
      [1000, '3'],
    ]);
  });

  test.each([
    ['perps', () => follow({ interval: '1m' }), hyperliquidKeys.ohlcv('BTC', '1m')],
    [
      'spot',
      () => followSpotChannels(queryClient, { coin: 'BTC', interval: '1m' }, socket.client),
      [...hyperliquidKeys.spotCandles('BTC', '1m'), 'mainnet'] as const,
    ],
  ])(
    'pushed %s candles go on from a history that was read; without one, or after a gap, it is read',
    async (_, start, queryKey) => {
      const MINUTE = 60_000;
      const candle = (minute: number, c = '1') => ({ s: 'BTC', i: '1m', t: minute * MINUTE, c });
      // The first read fails, so the candles start with no history in the cache.
      const read = jest.fn<Promise<unknown>, []>().mockRejectedValueOnce(new Error('503'));
      const minutes = () => queryClient.getQueryData<{ t: number }[]>(queryKey)?.map(({ t }) => t / MINUTE);
      const observer = new QueryObserver(queryClient, {
        queryKey,
        queryFn: read,
        retry: false,
        staleTime: MINUTE,
      });
      const stopReading = observer.subscribe(() => undefined);
      await pass();
      const stop = start();
      await pass();

      // One candle is no history.
      read.mockResolvedValueOnce([candle(1), candle(2)]);
      socket.push('candle', candle(3));
      await pass();
      // The push caused the second read, and the cache holds its answer alone: candle 3 was not
      // added.
      expect([minutes(), read.mock.calls.length]).toEqual([[1, 2], 2]);

      const readAt = queryClient.getQueryState(queryKey)?.dataUpdatedAt;
      await pass(MINUTE);
      // Minute 3 follows directly on minute 2, so it is appended without a read.
      socket.push('candle', candle(3));
      expect([minutes(), read.mock.calls.length]).toEqual([[1, 2, 3], 2]);
      // A push must not make the history look freshly read. The minute that passed before it would
      // show in the timestamp if it did.
      expect(queryClient.getQueryState(queryKey)?.dataUpdatedAt).toBe(readAt);

      // Ten minutes under another screen, or without the socket.
      read.mockResolvedValueOnce([3, 4, 5, 6].map((minute) => candle(minute)));
      // The cache ends at minute 3, so minutes 4 and 5 are missing. Appending 6 would hide that
      // hole; a third read fills it.
      socket.push('candle', candle(6));
      await pass();
      expect([minutes(), read.mock.calls.length]).toEqual([[3, 4, 5, 6], 3]);
      stop();
      stopReading();
    },
  );
});

test('mid prices are throttled, and a stalled feed has the market lists read again', async () => {
  const isStale = () => queryClient.getQueryState(hyperliquidKeys.allMarkets([]))?.isInvalidated;
  const mids = retainAllMidsRealtime({ client: socket.client });
  const stopWatching = watchMids(queryClient);
  await pass();
  // A message without a usable price does not start the watch for stalls: 45 seconds later the
  // lists are still valid.
  socket.push('allMids', { mids: { BTC: 'n/a' } });
  await pass(45_000);
  expect(isStale()).toBe(false);

  socket.push('allMids', { mids: { BTC: '1', ETH: 'n/a' } });
  await pass(60);
  socket.push('allMids', { mids: { BTC: '2' } });
  await pass(60);
  socket.push('allMids', { mids: { SOL: '3' } });
  // BTC stays at 1 because its second price came 60 ms after the first and was dropped. The
  // message at 120 ms passes and is merged, so SOL joins BTC rather than replacing it.
  expect(useHyperliquidStore.getState().midPrices).toEqual({ BTC: 1, SOL: 3 });

  // This time real prices came before the silence, so the same 45 seconds do invalidate the market
  // lists.
  await pass(45_000);
  expect(isStale()).toBe(true);
  stopWatching();
  await mids.release();
});
