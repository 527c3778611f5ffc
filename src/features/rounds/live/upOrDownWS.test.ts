import { inBackground } from '@test/background';
import {
  connectLatest,
  type FakeSocket,
  latestSocket,
  withFakeSockets,
} from '@/core/realtime/fakeSocket.fixture';
import { nuvraTransport } from '@/core/realtime/NuvraTransport';
import { roundOf } from '@/core/rounds/round.fixture';
import { upOrDownWS } from './upOrDownWS';

withFakeSockets();
const heard: [string, Record<string, unknown>][] = [];
const events = ['up_or_down_update', 'market_price_update', 'mark_price_update', 'market_resolved'] as const;
const releases: (() => void)[] = [];
beforeEach(() => {
  jest.spyOn(Math, 'random').mockReturnValue(0);
  heard.length = 0;
  for (const event of events) {
    releases.push(upOrDownWS.on(event, (payload) => heard.push([event, { ...payload }])));
  }
});
afterEach(() => {
  jest.restoreAllMocks();
  for (const release of releases.splice(0)) release();
  upOrDownWS.disconnectAll();
});

const wanted = (socket: FakeSocket) => socket.messages('SUBSCRIBE_UP_OR_DOWN').map(({ assets }) => assets);
/** The rounds told since the last look, each with one of its fields. */
const told = (field = 'currentPrice') =>
  heard
    .splice(0)
    .flatMap<unknown>(([event, { markets }]) =>
      event === 'up_or_down_update'
        ? (markets as Record<string, unknown>[]).map((round) => [round.slug, round[field]])
        : [event],
    );

function startStream() {
  upOrDownWS.subscribeToMarkets(['BTC']);
  const socket = connectLatest();
  socket.receive({ type: 'UPDOWN_SNAPSHOT', sequence: 1, timestamp: 1, markets: [roundOf('a')] });
  heard.length = 0;
  const send = (type: string, sequence: number, fields: unknown, more: object = {}) =>
    socket.receive({ type: `UPDOWN_${type}`, sequence, timestamp: 5, slug: 'a', fields, ...more });
  return { socket, send };
}

test('one subscription covers what everybody wants', () => {
  upOrDownWS.subscribeToMarkets(['ETH', ' btc ', 'BTC', '']);
  upOrDownWS.subscribeToMarkets(['btc', 'eth']);
  expect(latestSocket().sent).toEqual([]);
  const socket = connectLatest();
  expect(socket.sent).toEqual([{ type: 'SUBSCRIBE_UP_OR_DOWN', assets: ['BTC', 'ETH'], protocolVersion: 2 }]);

  upOrDownWS.subscribeToMarkets(['SOL']);
  upOrDownWS.unsubscribeFromMarkets(['DOGE']);
  upOrDownWS.unsubscribeFromMarkets(['BTC', 'ETH']);
  upOrDownWS.subscribeToMarkets([' ']);
  upOrDownWS.unsubscribeFromMarkets();
  upOrDownWS.unsubscribeFromMarkets(['SOL']);
  expect(wanted(socket).slice(1)).toEqual([
    ['BTC', 'ETH', 'SOL'],
    undefined,
    ['BTC', 'ETH', 'SOL'],
    ['BTC', 'ETH'],
  ]);

  // A screen that takes another's place finds the subscription as it was.
  upOrDownWS.unsubscribeFromMarkets(['BTC', 'ETH']);
  jest.advanceTimersByTime(50);
  upOrDownWS.subscribeToMarkets(['BTC']);
  jest.advanceTimersByTime(200);
  expect(socket.messages('UNSUBSCRIBE_UP_OR_DOWN')).toHaveLength(0);
  upOrDownWS.unsubscribeFromMarkets(['BTC']);
  jest.advanceTimersByTime(100);
  expect(socket.messages('UNSUBSCRIBE_UP_OR_DOWN')).toHaveLength(1);
  expect(nuvraTransport.getState()).toBe('disconnected');
});

test('rounds that nobody wants in the background end at once: phones stop timers there', async () => {
  const { socket } = startStream();
  await inBackground(() => {
    upOrDownWS.unsubscribeFromMarkets(['BTC']);
    expect(socket.messages('UNSUBSCRIBE_UP_OR_DOWN')).toHaveLength(1);
  });
});

test('live bets end with the slug that they were asked for with', () => {
  upOrDownWS.subscribeToLiveBets();
  const socket = connectLatest();
  expect(socket.sent).toEqual([]);
  upOrDownWS.subscribeToLiveBets('a');
  upOrDownWS.unsubscribeFromLiveBets();
  upOrDownWS.unsubscribeFromLiveBets();
  jest.advanceTimersByTime(100);
  expect(socket.sent).toEqual([
    { type: 'SUBSCRIBE_LIVE_BETS', marketSlug: 'a' },
    { type: 'UNSUBSCRIBE_LIVE_BETS', marketSlug: 'a' },
  ]);
});

test('changes apply in the order of one sequence, which also counts for what is dropped', () => {
  const { send } = startStream();
  send('PRICE', 9, { currentPrice: 101 });
  send('QUOTE', 7, { currentPrice: 7 });
  send('ROUND_TRANSITION', 9, { currentPrice: 109 });
  // Unusable, but newer than what follows.
  send('PRICE', 12, { markPrice: 'none' }, { slug: undefined, pair: 'BTCUSDT' });
  send('QUOTE', 11, { currentPrice: 11 });
  send('QUOTE', 13, 'nothing');
  send('QUOTE', 12, { currentPrice: 12 });
  expect(told()).toEqual([['a', 101], 'market_price_update', ['a', 109]]);
});

test('null takes a field away, other values replace it whole, and the best ask is the price', () => {
  const { send } = startStream();
  send('QUOTE', 2, { quotes: { up: { bestAsk: 0.55, bestBid: 0.5 }, down: { bestAsk: 1 } } });
  expect(heard.splice(0)[0]?.[1]).toMatchObject({ markets: [{ upPrice: 0.55, downPrice: 0.4 }] });
  send('QUOTE', 3, { quotes: { up: { bestAsk: 0 } }, slug: 'b' });
  expect(told('quotes')).toEqual([['a', { up: { bestAsk: 0 }, down: {} }]]);
  send('ROUND_TRANSITION', 4, { quotes: null, lifecycle: 'LOCKED' });
  expect(heard[0]?.[1]).toMatchObject({ markets: [{ upPrice: 0.55, lifecycle: 'LOCKED' }] });
  expect(told('quotes')).toEqual([['a', undefined]]);
});

test('a round’s price says what it is averaged over', () => {
  const { send } = startStream();
  send('PRICE', 2, { currentPrice: 0 });
  send('ROUND_TRANSITION', 3, { resolverWindowSeconds: 45 });
  send('PRICE', 4, { currentPrice: 101 }, { sourceTimestamp: 4 });
  send('ROUND_TRANSITION', 5, { resolverWindowSeconds: 30 });
  send('PRICE', 6, { currentPrice: 102 });
  const prices = heard.filter(([event]) => event === 'market_price_update').map(([, price]) => price);
  expect(prices).toEqual([
    expect.objectContaining({ slug: 'a', asset: 'BTC', currentPrice: 101, sourceTimestamp: 4 }),
    expect.objectContaining({ currentPrice: 102, sourceTimestamp: 5, resolverWindowSeconds: 30 }),
  ]);
  expect(prices[0]).not.toHaveProperty('resolverWindowSeconds');
});

test('a change of an unknown round asks for all rounds again, once a second', () => {
  const { socket, send } = startStream();
  const asked = () => wanted(socket).length;
  send('QUOTE', 2, {}, { slug: 'new' });
  expect(asked()).toBe(2);
  jest.advanceTimersByTime(400);
  send('QUOTE', 3, {}, { slug: 'new' });
  expect(asked()).toBe(2);
  jest.advanceTimersByTime(600);
  send('QUOTE', 4, {}, { slug: 'new' });
  expect(asked()).toBe(3);
  expect(heard).toEqual([]);
});

test('a new connection starts from the rounds that screens have read, and from any sequence', () => {
  upOrDownWS.seedMarkets([roundOf('a', { currentPrice: 1 }), roundOf('seeded', { currentPrice: 1 })]);
  const { socket, send } = startStream();
  send('PRICE', 50, { currentPrice: 2 });
  upOrDownWS.seedMarkets([roundOf('a', { currentPrice: 3 })]);
  send('QUOTE', 51, { tickSize: 0.01 });
  expect(told()).toEqual([['a', 2], 'market_price_update', ['a', 2]]);
  socket.drop();
  jest.advanceTimersByTime(3000);
  const next = connectLatest();
  expect(wanted(next)).toEqual([['BTC']]);
  next.receive({ type: 'UPDOWN_QUOTE', sequence: 1, slug: 'a', fields: {} });
  next.receive({ type: 'UPDOWN_QUOTE', sequence: 2, slug: 'seeded', fields: {} });
  expect(told()).toEqual([
    ['a', 3],
    ['seeded', 1],
  ]);
});

test('the older messages have an order for each round', () => {
  const { socket } = startStream();
  const update = (timestamp: number | undefined, ...slugs: string[]) =>
    socket.receive({ type: 'UP_OR_DOWN_UPDATE', timestamp, markets: slugs.map((slug) => roundOf(slug)) });
  update(10, 'a');
  update(9, 'a', 'b');
  update(8, 'a', 'b');
  update(undefined, 'a');
  expect(told('slug')).toEqual([
    ['a', 'a'],
    ['b', 'b'],
    ['a', 'a'],
  ]);
});

test('while the socket stays away, rounds are read from time to time', async () => {
  const answer = { data: [{ asset: 'BTC', timeframes: { '5m': { current: roundOf('polled') } } }] };
  const read = jest.spyOn(globalThis, 'fetch').mockImplementation(async () => Response.json(answer));
  upOrDownWS.subscribeToMarkets(['BTC', 'ETH']);
  for (let attempt = 0; attempt < 6; attempt += 1) {
    latestSocket().drop();
    await jest.advanceTimersByTimeAsync(3000 * 2 ** attempt);
  }
  const addresses = read.mock.calls.map(([address]) => String(address));
  expect(addresses.slice(0, 2)).toEqual([
    expect.stringMatching(/\/api\/up-or-down\/markets\?asset=BTC$/),
    expect.stringMatching(/\/api\/up-or-down\/markets\?asset=ETH$/),
  ]);
  expect(told('slug')).toContainEqual(['polled', 'polled']);

  connectLatest();
  read.mockClear();
  await jest.advanceTimersByTimeAsync(60_000);
  expect(read).not.toHaveBeenCalled();
});
