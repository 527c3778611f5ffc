import { chatApi } from './chatApi';
import { chatMessage } from './chatMessage.fixture';
import { CHAT_REQUEST_TIMEOUT_MS } from './chatRequest';
import {
  getChatWsUrl,
  invalidateChatSession,
  primeChatAccessToken,
  setChatTokenProvider,
} from './chatSession';

const realFetch = globalThis.fetch;
const fetched = jest.fn<Promise<Response>, [string, RequestInit]>();
const answer = (body: unknown, status = 200) =>
  fetched.mockImplementation(
    async () => new Response(typeof body === 'string' ? body : JSON.stringify(body), { status }),
  );
const asked = () => {
  const [url, { method, headers }] = fetched.mock.lastCall ?? ['', {}];
  const authorization = new Headers(headers).get('Authorization');
  return [method ?? 'GET', url.replace(/^https?:\/\/[^/]+/, ''), authorization];
};

beforeEach(() => {
  globalThis.fetch = fetched as unknown as typeof fetch;
  fetched.mockReset();
  setChatTokenProvider(async () => 'token-a');
});
afterEach(() => {
  globalThis.fetch = realFetch;
  jest.useRealTimers();
});

test('rooms are asked for by their kind, with the whole id as one part of the path', async () => {
  answer({ success: true, data: { messages: [chatMessage(), { id: 'damaged' }] } });
  expect(await chatApi.listMessages('guild:9', { before: 'm1', limit: 50 })).toHaveLength(1);
  expect(asked()).toEqual([
    'GET',
    '/api/v1/chat/guild/rooms/guild%3A9/messages?before=m1&limit=50',
    'Bearer token-a',
  ]);
  await chatApi.listMessages('support:user:7');
  expect(asked()[1]).toBe('/api/v1/chat/support/rooms/support%3Auser%3A7/messages');
  await chatApi.listMessages('market:polymarket:../x?');
  expect(asked()[1]).toBe('/api/v1/chat/rooms/market%3Apolymarket%3A..%2Fx%3F/messages');
  answer({ data: { state: 'unready', messages: [] } });
  await chatApi.getTraderTalkPreview({ kind: 'market', providerId: '0x1', slug: '' });
  expect(asked()[1]).toBe('/api/v1/chat/trader-talk/preview?kind=market&providerId=0x1&limit=3');
});

test.each<[string, unknown, number, object]>([
  [
    'a refusal',
    { error: 'Too long', code: 'body_too_long' },
    400,
    { message: 'Too long', code: 'body_too_long', isRefusal: true },
  ],
  ['a failure with a good status', { success: false, error: 'No' }, 200, { message: 'No', isRefusal: true }],
  [
    'a gateway’s page',
    '<html>',
    502,
    { message: 'chat request failed: 502', code: undefined, isRefusal: false },
  ],
  [
    'the login page of a public network',
    '<html>',
    200,
    { message: 'chat request failed: 200', isRefusal: false },
  ],
  ['a message that is there', { code: 'idempotency_conflict' }, 409, { status: 409, isRefusal: false }],
])('%s fails as what it is', async (_case, body, status, error) => {
  answer(body, status);
  await expect(chatApi.deleteMessage('m')).rejects.toMatchObject(error);
});

test('an answer without a message is no delivered message', async () => {
  for (const body of ['', {}, { success: true }]) {
    answer(body);
    await expect(chatApi.sendMessage('global', { body: 'Hi', clientMsgId: 'a' })).rejects.toThrow();
  }
});

test('nothing goes out, is kept or comes back once somebody else is chatting', async () => {
  let provide = (_token: string) => {};
  setChatTokenProvider(() => new Promise((resolve) => (provide = resolve)));
  const waiting = chatApi.sendMessage('global', { body: 'Hi', clientMsgId: 'a' });
  invalidateChatSession();
  provide('token-a');
  await expect(waiting).rejects.toThrow('Chat session changed');
  expect(fetched).not.toHaveBeenCalled();
  expect(getChatWsUrl()).toBeNull();

  setChatTokenProvider(async () => 'token-b');
  fetched.mockImplementation(async () => {
    invalidateChatSession();
    return Response.json({ data: chatMessage() });
  });
  await expect(chatApi.react('m', 'helpful', 'add')).rejects.toThrow('Chat session changed');
});

test('a request without an answer ends in time', async () => {
  jest.useFakeTimers();
  fetched.mockImplementation(
    (_url, { signal }) =>
      new Promise((_, reject) => signal?.addEventListener('abort', () => reject(signal.reason))),
  );
  const result = expect(chatApi.getMyState()).rejects.toThrow('chat request timed out');
  await jest.advanceTimersByTimeAsync(CHAT_REQUEST_TIMEOUT_MS);
  await result;
});

test('the socket and images use the last token, and without one there is no address', async () => {
  expect(getChatWsUrl()).toBeNull();
  setChatTokenProvider(async () => 'a/b');
  await primeChatAccessToken();
  expect(getChatWsUrl()).toMatch(/^wss?:\/\/[^/]+\/api\/v1\/chat\/ws\?token=a%2Fb$/);
  const image = { id: 'i', contentPath: '/api/v1/chat/attachments/i', width: 1, height: 1 };
  expect(chatApi.getAttachmentImageSource(image)).toEqual({
    uri: expect.stringMatching(/^https?:\/\/[^/]+\/api\/v1\/chat\/attachments\/i$/),
    headers: { Authorization: 'Bearer a/b' },
  });
  expect(chatApi.getAttachmentImageSource({ ...image, localUri: 'file:///i' })).toEqual({ uri: 'file:///i' });
});
