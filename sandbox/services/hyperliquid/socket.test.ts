/*
 * Drives the exchange's WebSocket with a real client library against a live sandbox, to check what
 * a subscriber gets from the first snapshot to recovery after an outage. Every test starts with
 * its own sandbox, trader and connection, and sets up its situation directly in the sandbox's
 * world. Deliveries follow the sandbox's ticks, so expectations on them poll until they hold
 * instead of assuming a moment.
 */
import { SubscriptionClient, WebSocketTransport } from '@nktkas/hyperliquid';
import { waitFor } from '@testing-library/react';
import { type ConnectedSandbox, connectLiveSandbox } from '../../../jest/sandbox.ts';
import { type ExchangeTrader, exchangeTrader, limitOrder, ORIGIN } from '../../testing/exchangeTrader.ts';
import { arrangeAccount, tradingOutcome } from '../../world/hyperliquid/arrange.ts';
import { openSubscriptions, refuse, seenInfo } from '../../world/hyperliquid/traffic.ts';

let sandbox: ConnectedSandbox;
let trader: ExchangeTrader;
let transport: WebSocketTransport;
let live: SubscriptionClient;
beforeEach(async () => {
  sandbox = await connectLiveSandbox();
  trader = exchangeTrader(sandbox);
  // Reconnects after 20 ms and never gives up, so the client comes back by itself once the outage
  // test ends its outage.
  transport = new WebSocketTransport({
    url: 'ws://localhost:8787/hyperliquid/ws',
    reconnect: { reconnectionDelay: 20, maxRetries: Number.POSITIVE_INFINITY },
  });
  live = new SubscriptionClient({ transport });
});
// The client closes first; otherwise its endless retries would go on against a sandbox that is
// gone.
afterEach(async () => {
  await transport.close();
  await sandbox.disconnect();
});

const eventually = (check: () => void) => waitFor(check, { timeout: 5000 });

test('every channel confirms, sends a snapshot and can be ended', async () => {
  const { user } = trader;
  // Wrapping each subscription in a function gives them one shape, whatever parameters they take.
  const channels: ((listener: () => void) => ReturnType<typeof live.allMids>)[] = [
    (listener) => live.allDexsClearinghouseState({ user }, listener),
    (listener) => live.clearinghouseState({ user }, listener),
    (listener) => live.spotState({ user }, listener),
    (listener) => live.openOrders({ user, dex: 'xyz' }, listener),
    (listener) => live.userFills({ user }, listener),
    (listener) => live.twapStates({ user }, listener),
    (listener) => live.allMids(listener),
    (listener) => live.allMids({ dex: 'xyz' }, listener),
    (listener) => live.allDexsAssetCtxs(listener),
    (listener) => live.spotAssetCtxs(listener),
    (listener) => live.l2Book({ coin: '#3010' }, listener),
    (listener) => live.bbo({ coin: 'kPEPE' }, listener),
    (listener) => live.trades({ coin: '#3011' }, listener),
    (listener) => live.activeAssetCtx({ coin: 'xyz:GOLD' }, listener),
    (listener) => live.activeSpotAssetCtx({ coin: '@1' }, listener),
    (listener) => live.candle({ coin: 'BTC', interval: '1m' }, listener),
  ];
  // Each listener removes its own entry at its first message. What remains is printed as source
  // text, so a failure shows which channels stayed silent.
  const silent = new Set(channels);
  const handles = await Promise.all(channels.map((subscribe) => subscribe(() => silent.delete(subscribe))));
  await eventually(() => expect([...silent].map(String)).toEqual([]));
  await Promise.all(handles.map((handle) => handle.unsubscribe()));
  // Ending a subscription must also remove it from the sandbox's record, not just stop the
  // messages.
  expect(openSubscriptions(sandbox)).toEqual([]);
});

test('a ping is answered; an unlisted coin and a refused channel are turned down', async () => {
  refuse(sandbox, 'subscription', 'spotState');
  // Coin names are case-sensitive: "kPEPE" is accepted in the test above, "KPEPE" is not.
  await expect(live.l2Book({ coin: 'KPEPE' }, () => {})).rejects.toThrow(/Invalid subscription/);
  await expect(live.spotState({ user: trader.user }, () => {})).rejects.toThrow(/Invalid subscription/);
  // The listener is attached before the ping goes out, so the answer can't be missed. Both
  // subscriptions were turned down, so no feed can send a message ahead of the pong.
  const answer = new Promise((resolve) =>
    transport.socket.addEventListener('message', ({ data }) => resolve(data)),
  );
  transport.socket.send('{"method":"ping"}');
  expect(await answer).toBe('{"channel":"pong"}');
});

test('fills are pushed once each', async () => {
  const pushes: unknown[] = [];
  await live.userFills({ user: trader.user }, (push) => pushes.push(push));
  for (const [index, size] of ['3', '4'].entries()) {
    await trader.agent.order({
      orders: [limitOrder(tradingOutcome(sandbox).asset, 'buy', size, '0.999', 'Ioc')],
    });
    // The snapshot is already the first push, so the first order must bring the count to 2 and the
    // second to 3. Waiting in between keeps both fills from arriving in one push.
    await eventually(() => expect(pushes).toHaveLength(index + 2));
  }
  expect(pushes).toMatchObject([
    { isSnapshot: true, fills: [] },
    { fills: [{ sz: '3' }] },
    { fills: [{ sz: '4' }] },
  ]);
});

test('during an outage nothing arrives, and after it the snapshot tells what was missed', async () => {
  const { user } = trader;
  const totals: unknown[] = [];
  await live.spotState({ user }, ({ spotState }) => totals.push(spotState.balances[0]?.total));
  await eventually(() => expect(totals).toEqual(['40']));

  await fetch(`${ORIGIN}/sandbox/hyperliquid/outage`, { method: 'POST' });
  // Changes the balance in the world itself, since a request to the exchange would fail now.
  arrangeAccount(sandbox, user, { spot: '12.5' });
  await expect(trader.info.allMids()).rejects.toThrow();
  // Gives the client time for several attempts at 20 ms, so the empty lists below show that none
  // got through.
  await new Promise((resolve) => setTimeout(resolve, 200));
  expect([seenInfo(sandbox), openSubscriptions(sandbox), totals]).toEqual([[], [], ['40']]);

  sandbox.faults.clear();
  // The missed balance arrives once, as the snapshot of the renewed subscription; the old total
  // isn't repeated.
  await eventually(() => expect(totals).toEqual(['40', '12.5']));
});
