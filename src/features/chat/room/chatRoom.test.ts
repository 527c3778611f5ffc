import { banFromChat } from '@sandbox/services/chat/chatLevers.ts';
import { tellMessage } from '@sandbox/services/chat/listeners.ts';
import { post } from '@sandbox/services/chat/posting.ts';
import { findRoom } from '@sandbox/services/chat/rooms.ts';
import { type ChatMishap, chatSteering } from '@sandbox/services/chat/steering.ts';
import { talkIn } from '@sandbox/services/chat/talk.ts';
import { allClans, endMembership, joinClan } from '@sandbox/world/social/clans.ts';
import { startFastClock } from '@test/clock';
import { renderAppHook } from '@test/renderAppHook';
import { startTestApp, type TestApp } from '@test/testApp';
import { act, waitFor } from '@testing-library/react';
import { useSession } from '@/core/session';
import { chatApi } from '../chatApi';
import { useChatClient } from '../chatClient';
import { useChatStore } from '../chatStore';
import { showChatSurface } from '../useChatSurfaceOpen';
import { useChatRoom } from './useChatRoom';

/** A room as a screen has it, against the sandbox's sockets. */

type Sandbox = TestApp['sandbox'];
afterEach(() => {
  jest.useRealTimers();
  jest.restoreAllMocks();
});

const talk = (sandbox: Sandbox, name: string) => {
  const room = findRoom(sandbox, name);
  if (!room) throw new Error(`There is no room ${name}`);
  return talkIn(sandbox, room);
};
const stored = (sandbox: Sandbox, name: string, body: string) =>
  talk(sandbox, name).messages.filter((message) => message.body === body);

let said = 0;
function say(sandbox: Sandbox, email: string, name: string, body: string) {
  said += 1;
  const { room } = talk(sandbox, name);
  const message = post(sandbox, sandbox.signIn(email).person, room, { body, clientMsgId: `said-${said}` });
  tellMessage(sandbox, message);
  return message;
}

async function startChat(): Promise<TestApp> {
  const app = await startTestApp({ sockets: true });
  chatSteering(app.sandbox).isCrowdSilent = true;
  return app;
}

/** The room on screen, in an app with sockets: start that first. */
async function openRoom(roomId: string) {
  const view = await renderAppHook(
    (id: string) => {
      useChatClient(useSession().isSignedIn);
      return useChatRoom(id);
    },
    { initialProps: roomId },
  );
  const room = () => view.result.current;
  const count = (body: string) => room().messages.filter((message) => message.body === body);
  await waitFor(() => expect(useChatStore.getState().userId).not.toBeNull());
  await waitFor(() => expect(room().loading).toBe(false));
  return { ...view, room, count };
}

const HISTORY = '/api/v1/chat/rooms/global/messages';

function loseAnswer(sandbox: Sandbox) {
  sandbox.faults.add({ kind: 'unreachable', path: '/api/v1/chat/ws', times: Number.POSITIVE_INFINITY });
  sandbox.cutSockets();
  act(() => useChatStore.getState().setConnection(false));
  sandbox.faults.add({ kind: 'lose-answer', path: HISTORY, method: 'POST' });
}

const disturb: [string, (sandbox: Sandbox) => void][] = [
  ...(['dropped-publish', 'dropped-acknowledgement'] as const).map(
    (mishap: ChatMishap): [string, (sandbox: Sandbox) => void] => [
      `a ${mishap}`,
      (sandbox) => chatSteering(sandbox).mishaps.push(mishap),
    ],
  ),
  ['a socket that is cut', (sandbox) => sandbox.cutSockets()],
  ['a lost answer without a socket', loseAnswer],
  [
    'a lost answer, a look that fails and an attempt too many',
    (sandbox) => {
      loseAnswer(sandbox);
      sandbox.faults.add({ kind: 'unreachable', path: HISTORY, method: 'GET' });
    },
  ],
];

test.each(disturb)(
  'after %s a message stands once, there and here, and never reads failed',
  async (_case, strike) => {
    startFastClock();
    const { sandbox } = await startChat();
    const { room, count } = await openRoom('global');
    const statuses = new Set<string | undefined>();
    const stop = useChatStore.subscribe(() => statuses.add(count('Hello')[0]?.localStatus));
    strike(sandbox);
    await act(() => room().send({ body: '  Hello ' }));
    expect(count('Hello')).toHaveLength(1);
    await waitFor(
      () => expect(count('Hello')).toMatchObject([{ id: expect.not.stringMatching(/^pending-/) }]),
      {
        timeout: 8000,
      },
    );
    stop();
    expect(stored(sandbox, 'global', 'Hello')).toHaveLength(1);
    expect(statuses).not.toContain('failed');
    expect(await room().send({ body: ' \n ' })).toBe(false);
  },
  30_000,
);

test('a message that is written offline reads failed, and leaves once when the network is back', async () => {
  startFastClock();
  const { sandbox } = await startChat();
  const { room, count } = await openRoom('global');
  sandbox.faults.add({ kind: 'unreachable', path: '/api/v1/chat', times: Number.POSITIVE_INFINITY });
  sandbox.cutSockets();
  await act(() => room().send({ body: 'Hello?' }));
  await waitFor(() => expect(count('Hello?')).toMatchObject([{ localStatus: 'failed' }]), { timeout: 8000 });
  sandbox.faults.clear();
  await waitFor(
    () => expect(count('Hello?')).toMatchObject([{ id: expect.not.stringMatching(/^pending-/) }]),
    { timeout: 8000 },
  );
  expect(count('Hello?')[0]?.localStatus).toBeUndefined();
  expect(stored(sandbox, 'global', 'Hello?')).toHaveLength(1);
}, 30_000);

test.each(['socket', 'request'])(
  'a message that is refused by %s reads failed, and why',
  async (way) => {
    startFastClock();
    const { sandbox } = await startChat();
    const { room, count } = await openRoom('global');
    if (way === 'request') act(() => useChatStore.getState().setConnection(false));
    chatSteering(sandbox).mishaps.push('rejection');
    await act(() => room().send({ body: 'Spam' }));
    await waitFor(() =>
      expect(count('Spam')).toMatchObject([
        { localStatus: 'failed', localError: expect.stringMatching(/rules/) },
      ]),
    );
    expect(stored(sandbox, 'global', 'Spam')).toHaveLength(0);
    await act(() => room().remove(count('Spam')[0]?.id ?? ''));
    expect(count('Spam')).toEqual([]);
  },
  30_000,
);

test('an own message that was deleted says so, also where no socket connects', async () => {
  startFastClock();
  const { sandbox } = await startChat();
  const { room, count } = await openRoom('global');
  sandbox.faults.add({ kind: 'unreachable', path: '/api/v1/chat/ws', times: Number.POSITIVE_INFINITY });
  sandbox.cutSockets();
  await act(() => room().send({ body: 'Oops' }));
  await waitFor(() => expect(count('Oops')).toMatchObject([{ id: expect.not.stringMatching(/^pending-/) }]));
  const { id = '' } = count('Oops')[0] ?? {};
  await act(() => room().remove(id));
  expect(room().messages.find((message) => message.id === id)).toMatchObject({ body: '', state: 'deleted' });
  expect(stored(sandbox, 'global', 'Oops')).toMatchObject([{ isDeleted: true }]);
}, 30_000);

test('others are heard live; after a long absence the newest page takes the place of what was there', async () => {
  startFastClock();
  const { sandbox } = await startChat();
  const { room } = await openRoom('global');
  act(() => void say(sandbox, 'grace@example.com', 'global', 'Live'));
  await waitFor(() => expect(room().messages.at(-1)?.body).toBe('Live'));
  sandbox.cutSockets();
  for (let index = 0; index < 60; index += 1) say(sandbox, 'grace@example.com', 'global', `Missed ${index}`);
  await waitFor(() => expect(room().messages.at(-1)?.body).toBe('Missed 59'), { timeout: 8000 });
  await waitFor(() => expect(room().messages.some(({ body }) => body === 'Live')).toBe(false));
  // Older pages then fill what lies between, without a hole or a repeat.
  await act(async () => {
    await Promise.all([room().loadOlder(), room().loadOlder()]);
  });
  const inSandbox = talk(sandbox, 'global').messages.map(({ id }) => id);
  expect(room().messages).toHaveLength(100);
  expect(room().messages.map(({ id }) => id)).toEqual(inSandbox.slice(-100));
}, 30_000);

test('an image goes with its message, and shows from the device; one that is refused sends nothing', async () => {
  startFastClock();
  const { sandbox } = await startChat();
  const { person } = sandbox.signIn();
  const roomId = `support:user:${person.id}`;
  const { room, count } = await openRoom(roomId);
  const jpeg = Buffer.from([0xff, 0xd8, 0xff, 0xc0, 0, 17, 8, 0, 30, 0, 40, 3, 0, 0, 0, 0]).toString(
    'base64',
  );
  const image = { dataUrl: `data:image/jpeg;base64,${jpeg}`, previewUri: 'file:///shot.jpg' };
  await act(() => room().send({ body: '', image }));
  await waitFor(() =>
    expect(count('')).toMatchObject([
      { authorId: person.id, attachments: [{ width: 40, height: 30, localUri: image.previewUri }] },
    ]),
  );
  expect(count('')[0]?.localStatus).toBeUndefined();
  const before = room().messages.length;
  await expect(
    room().send({ body: 'Look', image: { ...image, dataUrl: 'data:image/png;base64,AAAA' } }),
  ).rejects.toThrow('Only JPEG');
  expect(room().messages).toHaveLength(before);
}, 30_000);

test('who has the room in front counts as present, and their stance stays with the message', async () => {
  startFastClock();
  const { sandbox } = await startChat();
  const { room, count } = await openRoom('global');
  const { person } = sandbox.signIn();
  const { present } = talk(sandbox, 'global');
  act(() => useChatStore.getState().setActiveRoom('global'));
  expect(present.has(person.id)).toBe(false);
  act(() => useChatStore.getState().setPanelOpen(true));
  await waitFor(() => expect(present.has(person.id)).toBe(true));

  const { id } = say(sandbox, 'grace@example.com', 'global', 'Yes is cheap');
  await waitFor(() => expect(count('Yes is cheap')).toHaveLength(1));
  await act(() => room().react(id, 'helpful', 'add'));
  expect(count('Yes is cheap')).toMatchObject([{ viewerReaction: 'helpful', reactions: { helpful: 1 } }]);
  expect(await room().react('unknown', 'helpful', 'add')).toBeNull();
}, 30_000);

test('guests read over HTTP', async () => {
  startFastClock();
  const { sandbox } = await startTestApp({ user: 'guest' });
  const newest = talk(sandbox, 'global').messages.at(-1)?.id;
  const { result } = await renderAppHook(() => useChatRoom('global'));
  await waitFor(() => expect(result.current.messages.at(-1)?.id).toBe(newest));
  expect(result.current.connected).toBe(false);
});

test('without a greeting, support’s answers are looked for only while the conversation is in front', async () => {
  const { sandbox, person } = await startChat();
  banFromChat(sandbox, person.id);
  jest.useFakeTimers({ advanceTimers: true });
  const roomId = `support:user:${person.id}`;
  const { result } = await renderAppHook(() => useChatRoom(roomId));
  await waitFor(() => expect(result.current.loading).toBe(false));
  const read = jest.spyOn(chatApi, 'listMessages');
  const lookTwice = () => act(() => jest.advanceTimersByTimeAsync(25_000));
  await lookTwice();
  expect(read).not.toHaveBeenCalled();
  let leave = () => {};
  act(() => {
    leave = showChatSurface(roomId);
  });
  await lookTwice();
  expect(read).toHaveBeenCalledTimes(2);
  act(leave);
  await lookTwice();
  expect(read).toHaveBeenCalledTimes(2);
});

test('who leaves a clan loses its room at once, and finds nothing on coming back', async () => {
  startFastClock();
  const { sandbox } = await startChat();
  const [clan] = allClans(sandbox);
  if (!clan) throw new Error('There is no clan');
  const { person } = sandbox.signIn();
  joinClan(sandbox, clan, person.id);
  const roomId = `guild:${clan.id}`;
  const { room, count, rerender } = await openRoom(roomId);
  await act(() => room().send({ body: 'Among us' }));
  await waitFor(() => expect(stored(sandbox, roomId, 'Among us')).toHaveLength(1));
  act(() => endMembership(sandbox, clan, person.id));
  await waitFor(() => expect(room().room).toMatchObject({ accessDenied: true, messages: [] }));
  expect(await room().send({ body: 'Still here' })).toBe(false);
  rerender('global');
  await waitFor(() => expect(room().messages.length).toBeGreaterThan(0));
  rerender(roomId);
  await waitFor(() => expect(room().room?.accessEpoch).toBe(2));
  expect(count('Among us')).toEqual([]);

  // Without a socket, the refused history says so.
  rerender('global');
  sandbox.faults.add({ kind: 'unreachable', path: '/api/v1/chat/ws', times: Number.POSITIVE_INFINITY });
  sandbox.cutSockets();
  await waitFor(() => expect(room().connected).toBe(false));
  rerender(roomId);
  await waitFor(() => expect(room().room?.accessEpoch).toBe(3));
}, 30_000);

test('whoever comes next finds nothing of the first, and writes in their own name', async () => {
  startFastClock();
  const { sandbox } = await startChat();
  const { room, count, ...view } = await openRoom('global');
  chatSteering(sandbox).mishaps.push('dropped-publish');
  await act(() => room().send({ body: 'From Ada' }));
  const sendAsAda = room().send;
  await view.signOut();
  expect(await sendAsAda({ body: 'Too late' })).toBe(false);
  await view.signIn('grace@example.com');
  const grace = sandbox.signIn('grace@example.com').person.id;
  await waitFor(() => expect(useChatStore.getState().userId).toBe(grace));
  await waitFor(() => expect(room().messages.length).toBeGreaterThan(0));
  expect(await sendAsAda({ body: 'Too late' })).toBe(false);
  await act(() => room().send({ body: 'From Grace' }));
  await waitFor(() => expect(stored(sandbox, 'global', 'From Grace')).toMatchObject([{ authorId: grace }]));
  // Longer than the first one's message would have waited for its confirmation.
  await new Promise((resolve) => setTimeout(resolve, 4000));
  await new Promise((resolve) => setTimeout(resolve, 4000));
  expect(count('From Ada')).toEqual([]);
  expect(stored(sandbox, 'global', 'From Ada')).toEqual([]);
  expect(stored(sandbox, 'global', 'Too late')).toEqual([]);
}, 30_000);

test('earlier messages that could not be read are told as such until they come', async () => {
  const { sandbox } = await startChat();
  const { room } = await openRoom('global');
  const { length } = room().messages;
  sandbox.faults.add({ kind: 'error', path: HISTORY, method: 'GET', status: 503 });
  await act(() => room().loadOlder());
  expect(room().room).toMatchObject({ hasOlder: true, hasOlderFailed: true });
  await act(() => room().loadOlder());
  expect(room().room?.hasOlderFailed).toBe(false);
  expect(room().messages.length).toBeGreaterThan(length);
});
