import { connectLatest, type FakeSocket, latestSocket, withFakeSockets } from '../fakeSocket.fixture';
import { startUserChannel } from './userChannelRun';

let mockGiveToken = async (): Promise<string | null> => 'token';
jest.mock('@/core/session', () => ({ getAccessToken: () => mockGiveToken() }));
let mockPerson = 'ada';
jest.mock('@/core/session/owner', () => ({
  noteOwner() {
    const noted = mockPerson;
    return { isCurrent: () => mockPerson === noted };
  },
}));

withFakeSockets();
beforeEach(() => {
  mockPerson = 'ada';
  mockGiveToken = async () => 'token';
  jest.spyOn(Math, 'random').mockReturnValue(0);
});
afterEach(() => jest.restoreAllMocks());

function start() {
  const heard: string[] = [];
  const run = startUserChannel(
    { accountAddress: '0xabc', accountId: '7', conditionIds: ['a', 'b'] },
    {
      onConnectionChange: (isConnected) => heard.push(isConnected ? 'connected' : 'not connected'),
      onTrade: ({ id, assetId }) => heard.push(`trade ${id} ${assetId}`),
      onOrder: ({ id, sizeMatched }) => heard.push(`order ${id} ${sizeMatched}`),
      onAccountSync: () => heard.push('sync'),
    },
  );
  return { run, heard };
}

const settle = () => jest.advanceTimersByTimeAsync(0);
const subscriptions = (socket: FakeSocket) => socket.messages('SUBSCRIBE_POLYMARKET_USER');
const confirm = () =>
  latestSocket().receive({ type: 'POLYMARKET_SUBSCRIPTION_CONFIRMED', channel: 'USER', userId: '0xABC' });

test('the account is subscribed on every connection and every minute, until the run ends', async () => {
  const { run, heard } = start();
  const socket = connectLatest();
  await settle();
  expect(subscriptions(socket)).toEqual([
    {
      type: 'SUBSCRIBE_POLYMARKET_USER',
      token: 'token',
      userId: '0xabc',
      accountId: '7',
      conditionIds: ['a', 'b'],
    },
  ]);
  confirm();
  expect(heard).toEqual(['not connected', 'sync']);
  for (let seconds = 0; seconds < 60; seconds += 10) {
    await jest.advanceTimersByTimeAsync(10_000);
    socket.receive('PONG');
  }
  expect(subscriptions(socket)).toHaveLength(2);
  run.end();
  run.subscribe();
  await settle();
  expect(socket.sent.at(-1)).toEqual({ type: 'UNSUBSCRIBE_POLYMARKET_USER', userId: '0xabc' });
  expect(socket.readyState).toBe(3);
});

test('the account is read again after a gap, but not more often than every half minute', async () => {
  const { run, heard } = start();
  connectLatest();
  confirm();
  confirm();
  const syncs = () => heard.filter((event) => event === 'sync').length;
  expect(syncs()).toBe(1);
  latestSocket().drop();
  jest.advanceTimersByTime(3000);
  connectLatest();
  confirm();
  expect(syncs()).toBe(1);
  jest.advanceTimersByTime(14_000);
  latestSocket().receive('PONG');
  jest.advanceTimersByTime(14_000);
  latestSocket().receive({ type: 'POLYMARKET_USER_STATUS', connected: true, userId: '0xabc' });
  expect(syncs()).toBe(2);
  expect(heard.slice(-2)).toEqual(['connected', 'sync']);
  latestSocket().receive({ type: 'POLYMARKET_SUBSCRIPTION_ERROR', userId: '0xabc' });
  expect(heard.at(-1)).toBe('not connected');
  run.end();
});

test('a clock that is put back does not keep the account from being read again', () => {
  const { run, heard } = start();
  connectLatest();
  confirm();
  jest.setSystemTime(Date.now() - 3_600_000);
  latestSocket().drop();
  jest.advanceTimersByTime(3000);
  connectLatest();
  confirm();
  expect(heard.filter((event) => event === 'sync')).toHaveLength(2);
  run.end();
});

test('only whole news of this account counts, and only for the person who followed it', () => {
  const { run, heard } = start();
  const socket = connectLatest();
  heard.length = 0;
  const trade = { id: 't', asset_id: '1' };
  for (const [type, account, data] of [
    ['TRADE', { accountAddress: '0xABC' }, trade],
    ['TRADE', { accountAddress: '0xdef', userId: '0xabc' }, trade],
    ['TRADE', { userId: '0xabc' }, { id: 't' }],
    ['TRADE', {}, trade],
    ['ORDER', { userId: '0xabc' }, { id: 'o', size_matched: '3' }],
    ['ORDER', { userId: '0xabc' }, undefined],
  ] as const) {
    socket.receive({ type: `POLYMARKET_USER_${type}`, ...account, data });
  }
  mockPerson = 'ben';
  socket.receive({ type: 'POLYMARKET_USER_TRADE', userId: '0xabc', data: trade });
  expect(heard).toEqual(['trade t 1', 'order o 3']);
  run.end();
});

test('a token that comes too late, or for somebody else, is not sent', async () => {
  const { run, heard } = start();
  const socket = connectLatest();
  await settle();
  socket.sent = [];
  let give = (_token: string) => {};
  mockGiveToken = () =>
    new Promise((resolve) => {
      give = resolve;
    });
  run.subscribe();
  run.subscribe();
  mockPerson = 'ben';
  give('token of ben');
  await settle();
  mockPerson = 'ada';
  mockGiveToken = async () => null;
  run.subscribe();
  await settle();
  mockGiveToken = () => Promise.reject(new Error('offline'));
  heard.length = 0;
  run.subscribe();
  await settle();
  expect(heard).toEqual(['not connected']);
  mockGiveToken = () =>
    new Promise((resolve) => {
      give = resolve;
    });
  run.subscribe();
  run.end();
  give('token');
  await settle();
  expect(socket.sent).toEqual([{ type: 'UNSUBSCRIBE_POLYMARKET_USER', userId: '0xabc' }]);
});
