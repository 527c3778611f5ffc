/*
 * Checks the routes of both price services against a sandbox backend, then the life of the price
 * socket against a played one. PlayedSocket replaces the global WebSocket and records each
 * instance, so a test can open, drop or feed the connection by hand. Fake timers make the retry
 * delays exact, and advancing them by 0 lets pending promises run.
 */
import { connectSdk } from '@sandbox/testing/connectedSdk';
import { PriceService } from './PriceService';

test('every operation reaches its route', async () => {
  const { sdk, expectRequests } = await connectSdk();
  const { prices, priceAlerts } = sdk;
  const alert = { tokenAddress: 'mint', chain: 'solana' };
  // An alert has to exist first, since the toggle and delete requests below need a real id.
  const { alert: created } = (await priceAlerts.createPriceAlertAbove('mint', 'solana', 5)) as {
    alert: { id: string };
  };
  const path = `/price-alerts/${created.id}`;
  await expectRequests([
    [() => prices.fetchPrices(), 'GET /price-service'],
    [() => prices.fetchPrices([]), 'GET /price-service'],
    [() => prices.fetchPrices(['a', 'b']), 'GET /price-service?addresses=a%2Cb'],
    [() => priceAlerts.getPriceAlerts(), 'GET /price-alerts'],
    [() => priceAlerts.getPriceAlertStats(), 'GET /price-alerts/stats'],
    [
      () => priceAlerts.getTokenPriceAlerts('mint'),
      'GET /price-alerts?tokenAddress=mint&isActive=true&limit=100',
    ],
    [
      () => priceAlerts.createPriceAlertAbove('mint', 'solana', 5),
      'POST /price-alerts',
      { ...alert, alertType: 'above', targetPrice: 5 },
    ],
    [
      () => priceAlerts.createPriceAlertBelow('mint', 'solana', 5, 'buy'),
      'POST /price-alerts',
      { ...alert, alertType: 'below', targetPrice: 5, message: 'buy' },
    ],
    [
      () => priceAlerts.createPercentageChangeAlert('mint', 'solana', 10),
      'POST /price-alerts',
      { ...alert, alertType: 'percentage_change', percentageChange: 10, timeframe: '24h' },
    ],
    [() => priceAlerts.togglePriceAlert(created.id, false), `PUT ${path}`, { isActive: false }],
    [() => priceAlerts.deletePriceAlert(created.id), `DELETE ${path}`, {}],
  ]);
});

/** A socket whose other side the test plays. */
class PlayedSocket {
  /**
   * Shared by all instances and emptied before each test; its length tells how many connections
   * were tried.
   */
  static opened: PlayedSocket[] = [];
  readonly url: string;
  readyState = 0;
  closedWith?: number;
  onopen?: (event: object) => void;
  onmessage?: (event: { data: string }) => void;
  onclose?: (event: { code: number }) => void;
  onerror?: (event: object) => void;

  constructor(url: string) {
    this.url = url;
    PlayedSocket.opened.push(this);
  }
  close(code?: number) {
    // Records the code and fires no close event, so a test decides with drop whether and when one
    // arrives.
    this.closedWith = code;
  }
  open() {
    this.readyState = 1;
    this.onopen?.({});
  }
  drop(code: number) {
    // 3 is the closed state of a WebSocket.
    this.readyState = 3;
    this.onclose?.({ code });
  }
  push(frame: unknown) {
    // Strings go out as they are, which lets a test send text that is not JSON.
    this.onmessage?.({ data: typeof frame === 'string' ? frame : JSON.stringify(frame) });
  }
}

describe('the price socket', () => {
  let token: string | null;
  // Kept so that afterEach can put it back for other tests.
  const realSocket = globalThis.WebSocket;
  const sockets = () => PlayedSocket.opened;
  const last = () => {
    const socket = sockets().at(-1);
    if (!socket) throw new Error('No socket was opened');
    return socket;
  };
  const createService = () =>
    new PriceService({
      getConfig: () => ({ baseUrl: 'https://backend.example/api' }),
      // Reads the variable at each call, so a test can take the token away from a service that
      // already exists.
      getAccessToken: async () => token,
    });
  const openService = async () => {
    const service = createService();
    const opening = service.initializeWebSocket();
    // Lets the awaited token arrive; before that no socket exists that last could return.
    await jest.advanceTimersByTimeAsync(0);
    last().open();
    await opening;
    return service;
  };

  beforeEach(() => {
    // The slash shows that the token is encoded for the query, as to%2Fken.
    token = 'to/ken';
    PlayedSocket.opened = [];
    jest.useFakeTimers();
    globalThis.WebSocket = PlayedSocket as unknown as typeof WebSocket;
  });
  afterEach(() => {
    jest.useRealTimers();
    globalThis.WebSocket = realSocket;
  });

  test('two callers open one socket, signed in', async () => {
    const service = createService();
    // Both calls pass the first check while no socket exists and wait for the token; the second
    // must notice the socket that the first has opened meanwhile.
    const both = Promise.all([service.initializeWebSocket(), service.initializeWebSocket()]);
    await jest.advanceTimersByTimeAsync(0);
    expect(sockets().map(({ url }) => url)).toEqual([
      'wss://backend.example/api/price-service-ws?token=to%2Fken',
    ]);
    last().open();
    await both;
    expect(service.isSocketConnected()).toBe(true);
  });

  test('frames reach cache and listeners; the rest is ignored', async () => {
    const service = await openService();
    const heard: unknown[] = [];
    service.subscribeToPriceUpdates((prices) => heard.push(prices));
    // An empty record, unreadable text, an array and a bare number are dropped; only the last
    // frame holds a price.
    for (const frame of [{}, 'no json', [1], '5', { AbC: 1.5 }]) last().push(frame);
    expect(heard).toEqual([{ AbC: 1.5 }]);
    expect([service.getTokenPrice('abc'), service.getTokenPrice('ABC'), service.getTokenPrice('x')]).toEqual([
      1.5,
      1.5,
      null,
    ]);
    service.cleanup();
    expect(last().closedWith).toBe(1000);
    // The socket was forgotten by cleanup, so this late frame must not change the price from 1.5
    // to 2.
    last().push({ abc: 2 });
    expect(service.getTokenPrice('abc')).toBe(1.5);
  });

  test('a lost connection comes back, later each time, and five times at most', async () => {
    await openService();
    last().drop(1006);
    // Seconds before each retry, 5 times the number of the attempt. None of the new sockets opens,
    // so the count is never reset in between.
    const waits = [5, 10, 15, 20, 25];
    for (const [index, seconds] of waits.entries()) {
      // Stops one millisecond short to prove that the retry does not come early.
      await jest.advanceTimersByTimeAsync(seconds * 1000 - 1);
      expect(sockets()).toHaveLength(index + 1);
      await jest.advanceTimersByTimeAsync(1);
      expect(sockets()).toHaveLength(index + 2);
      // An error is followed by a close; both together are one failure.
      last().onerror?.({});
      last().drop(1006);
      // A second timer would mean that the error and the close had each scheduled a retry.
      expect(jest.getTimerCount()).toBe(1);
    }
    // Long enough for the last 25 second timer, which gives up instead of opening another socket.
    await jest.advanceTimersByTimeAsync(100_000);
    // The first socket and five retries.
    expect(sockets()).toHaveLength(6);
  });

  test('nothing comes back after a normal close, a refused token, a disconnect or without a token', async () => {
    await openService();
    last().drop(1000);
    await openService();
    last().push({ type: 'AUTH_ERROR' });
    // An unexpected close after the refusal; it comes from a forgotten socket and must not start a
    // retry.
    last().drop(1006);
    const service = await openService();
    service.disconnect();
    last().drop(1006);
    // A disconnect while the token is still awaited counts, too.
    const late = service.initializeWebSocket();
    service.disconnect();
    await late;
    token = null;
    await service.initializeWebSocket();
    // With no token to read, reconnect stops after its disconnect.
    await service.reconnect();
    await jest.advanceTimersByTimeAsync(100_000);
    // One socket for each openService call and none besides.
    expect(sockets()).toHaveLength(3);
  });
});
