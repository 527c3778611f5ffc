import { clearAfterSignOut } from '@/core/signOut';
import { connectLatest, type FakeSocket, latestSocket, withFakeSockets } from './fakeSocket.fixture';
import { holdPrivateSubscription } from './privateSubscription';

let mockTokens = 0;
jest.mock('@/core/session', () => ({
  getAccessToken: async () => `token ${mockTokens}`,
  onUnauthorized: async (refused: string) => `renewed ${refused}`,
}));

withFakeSockets();

const settle = () => jest.advanceTimersByTimeAsync(0);
const sent = (socket: FakeSocket) =>
  socket.sent.map((message) => (typeof message === 'object' ? (message.token ?? message.type) : message));

test('everybody shares one subscription, and the last one to leave ends it', async () => {
  const [first, second] = [holdPrivateSubscription(), holdPrivateSubscription()];
  await settle();
  const socket = connectLatest();
  await settle();
  expect(sent(socket)).toEqual(['token 0']);
  first();
  first();
  expect(sent(socket)).toEqual(['token 0']);
  await clearAfterSignOut();
  second();
  expect(sent(socket).slice(1)).toEqual([
    'UNSUBSCRIBE_PREDICTION_PURCHASES',
    'UNSUBSCRIBE_PREDICTION_PURCHASES',
  ]);
  expect(socket.readyState).toBe(3);
});

test('a refused token is renewed, but not again and again', async () => {
  const release = holdPrivateSubscription();
  await settle();
  const socket = connectLatest();
  await settle();
  const refuse = async () => {
    socket.receive({ type: 'PREDICTION_PURCHASE_AUTH_REQUIRED' });
    await settle();
  };
  await refuse();
  await refuse();
  await refuse();
  expect(sent(socket)).toEqual(['token 0', 'renewed token 0']);
  socket.receive({ type: 'PREDICTION_PURCHASE_SUBSCRIBED' });
  await refuse();
  expect(sent(socket)).toHaveLength(3);
  mockTokens = 1;
  socket.drop();
  jest.advanceTimersByTime(4000);
  connectLatest();
  await settle();
  expect(sent(latestSocket())).toEqual(['token 1']);
  release();
});
