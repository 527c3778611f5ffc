import { waitFor } from '@testing-library/react';
import { type ConnectedSandbox, connectLiveSandbox } from '../../../jest/sandbox.ts';
import type { Json } from '../../api.ts';
import { allEvents } from '../../world/markets/world.ts';
import { issueAccessToken, personByEmail } from '../../world/people/people.ts';
import { endMembership, foundClan, joinClan } from '../../world/social/clans.ts';
import { countsOf } from '../../world/social/postCounts.ts';
import { findPost, postsOf } from '../../world/social/posts.ts';
import { banFromChat } from './chatLevers.ts';
import { STAFF_EMAIL } from './rooms.ts';
import { type ChatMishap, chatSteering } from './steering.ts';

const ADA = 'ada@example.com';
const BEN = 'ben@example.com';

let sandbox: ConnectedSandbox;
const sockets: WebSocket[] = [];
beforeEach(async () => {
  sandbox = await connectLiveSandbox();
  chatSteering(sandbox).isCrowdSilent = true;
});
afterEach(async () => {
  for (const socket of sockets.splice(0)) socket.close();
  await sandbox.disconnect();
});

const tokenOf = (email: string) => issueAccessToken(sandbox, personByEmail(sandbox, email).person);
const idOf = (email: string) => personByEmail(sandbox, email).person.id;

async function ask(path: string, email?: string, body?: Json, method = body ? 'POST' : 'GET') {
  const response = await sandbox.fetch(`http://localhost/api/v1/chat${path}`, {
    method,
    headers: email ? { authorization: `Bearer ${tokenOf(email)}` } : {},
    body: body && JSON.stringify(body),
  });
  const answer = await response.json();
  return { status: response.status, code: answer.code, data: answer.data };
}

const roomPath = (room: string, family = '') => `${family}/rooms/${encodeURIComponent(room)}/messages`;

interface Frame extends Json {
  type: string;
  roomId?: string;
  message?: Json;
}

/** An open chat socket and all that it has heard. */
async function connect(email: string, token = tokenOf(email)) {
  const socket = new WebSocket(`ws://localhost:8787/api/v1/chat/ws?token=${encodeURIComponent(token)}`);
  sockets.push(socket);
  const heard: Frame[] = [];
  let closed: number | undefined;
  socket.addEventListener('message', ({ data }) => heard.push(JSON.parse(data)));
  socket.addEventListener('close', ({ code }) => {
    closed = code;
  });
  await waitFor(() => expect(closed ?? heard.length).toBeGreaterThan(0));
  const of = (type: string) => heard.filter((frame) => frame.type === type);
  return {
    heard,
    of,
    closedWith: () => closed,
    close: () => socket.close(),
    say: (frame: Json) => socket.send(JSON.stringify(frame)),
    /** Everything that was said before has been answered by then. */
    async settle() {
      const before = of('pong').length;
      socket.send('{"type":"ping"}');
      await waitFor(() => expect(of('pong').length).toBeGreaterThan(before));
    },
  };
}

const aMarket = () => {
  const market = allEvents(sandbox).find(({ odds }) => odds.kind === 'single')?.markets[0];
  if (!market) throw new Error('There is no such market.');
  return market;
};

test('who may read what', async () => {
  const clan = foundClan(sandbox, idOf(ADA), {
    name: 'Night Desk',
    tag: 'NIGHT',
    icon: 'moon',
    color: 'blue',
  });
  const [post] = postsOf(sandbox);
  const own = `support:user:${idOf(ADA)}`;
  const table: [path: string, guest: number, ada: number, ben: number, staff: number][] = [
    [roomPath('global'), 200, 200, 200, 200],
    [roomPath(`market:polymarket:${aMarket().slug}`), 200, 200, 200, 200],
    [roomPath(`market:hyperliquid:${aMarket().slug}`), 404, 404, 404, 404],
    [roomPath(`social-post:${post?.id}`), 200, 200, 200, 200],
    [roomPath(`guild:${clan.id}`, '/guild'), 401, 200, 403, 403],
    [roomPath(`guild:${clan.id}`), 404, 404, 404, 404],
    [roomPath(own, '/support'), 401, 200, 403, 200],
    ['/support/inbox', 401, 403, 403, 200],
  ];
  for (const [path, ...expected] of table) {
    const answers = [];
    for (const email of [undefined, ADA, BEN, STAFF_EMAIL]) answers.push((await ask(path, email)).status);
    expect([path, ...answers]).toEqual([path, ...expected]);
  }
  if (post) post.visibility = 'private';
  expect(await ask(roomPath(`social-post:${post?.id}`), BEN)).toMatchObject({ status: 403 });

  const stranger = await connect(BEN);
  stranger.say({ type: 'subscribe', roomId: `guild:${clan.id}`, guildProtocol: 1 });
  stranger.say({ type: 'subscribe', roomId: own });
  await stranger.settle();
  expect(stranger.of('access-revoked')).toHaveLength(2);
  expect(stranger.of('subscribed')).toEqual([]);

  expect((await connect(ADA, 'forged.token.here')).closedWith()).toBe(4001);
  banFromChat(sandbox, idOf(BEN));
  await waitFor(() => expect(stranger.closedWith()).toBe(4002));
  expect((await connect(BEN)).closedWith()).toBe(4002);
  expect(await ask(roomPath('global'), BEN, { body: 'Hi', clientMsgId: '1' })).toMatchObject({
    code: 'banned',
  });
  const help = { body: 'Why?', clientMsgId: '2' };
  expect(await ask(roomPath(`support:user:${idOf(BEN)}`), BEN, help)).toMatchObject({ status: 201 });
});

test('all names of a market lead to one room, and each message is taken once', async () => {
  const { slug, id, conditionId } = aMarket();
  const [bySlug, byId, byCondition] = [slug, id, conditionId].map((name) => `market:polymarket:${name}`);
  const [ada, ben] = [await connect(ADA), await connect(BEN)];
  expect(ada.heard[0]).toMatchObject({ type: 'welcome', userId: idOf(ADA), isSupport: false });
  ada.say({ type: 'subscribe', roomId: bySlug });
  ben.say({ type: 'subscribe', roomId: byId });
  await Promise.all([ada.settle(), ben.settle()]);

  const sent = { body: '  Too cheap. ', clientMsgId: 'once', mentions: [idOf(BEN), 'nobody'] };
  ada.say({ type: 'publish', roomId: bySlug, ...sent });
  ada.say({ type: 'publish', roomId: bySlug, ...sent });
  await waitFor(() => expect(ben.of('message')).toHaveLength(1));
  await ada.settle();
  const message = { body: 'Too cheap.', clientMsgId: 'once', authorId: idOf(ADA), mentions: [idOf(BEN)] };
  expect(ben.of('message')).toMatchObject([{ roomId: byId, message: { ...message, roomId: byId } }]);
  expect(ada.of('publish-ack')).toMatchObject([{ clientMsgId: 'once', message: { roomId: bySlug } }]);
  expect(ada.of('publish-reject')).toMatchObject([{ clientMsgId: 'once', code: 'idempotency_conflict' }]);
  expect(await ask(roomPath('global'), ADA, sent)).toMatchObject({
    status: 409,
    code: 'idempotency_conflict',
  });

  // The id is its author's own: the same one of somebody else is another message.
  expect(await ask(roomPath(byCondition ?? ''), BEN, sent)).toMatchObject({ status: 201 });
  const { data } = await ask(roomPath(byCondition ?? ''));
  expect(data.messages.filter((one: Json) => one.clientMsgId === 'once')).toHaveLength(2);
  const preview = await ask(`/trader-talk/preview?kind=market&providerId=${conditionId}&limit=3`);
  expect(preview.data).toMatchObject({ state: 'ready', roomId: byCondition, status: 'open' });
  expect(preview.data.messages[0]).toMatchObject({
    excerpt: 'Too cheap.',
    author: { username: expect.any(String) },
  });
});

test.each<[string, Json, string]>([
  ['blank text', { body: '  ' }, 'invalid_message'],
  ['a long text', { body: 'x'.repeat(1001) }, 'body_too_long'],
  ['an answer to nothing', { body: 'Yes', replyTo: { messageId: 'gone' } }, 'invalid_message'],
  [
    'a position that the author does not hold',
    { body: 'Mine', positionRef: { tokenId: '1' } },
    'invalid_message',
  ],
  ['an image that was never uploaded', { body: 'Look', attachmentIds: ['other'] }, 'invalid_image'],
])('refuses %s', async (_, draft, code) => {
  expect(await ask(roomPath('global'), ADA, { clientMsgId: 'a', ...draft })).toMatchObject({
    status: 400,
    code,
  });
  // What was refused does not use up its id.
  expect(await ask(roomPath('global'), ADA, { clientMsgId: 'a', body: 'Fine' })).toMatchObject({
    status: 201,
  });
});

test('leaving a clan ends its room at once', async () => {
  const clan = foundClan(sandbox, idOf(ADA), {
    name: 'Night Desk',
    tag: 'NIGHT',
    icon: 'moon',
    color: 'blue',
  });
  joinClan(sandbox, clan, idOf(BEN));
  const roomId = `guild:${clan.id}`;
  const ben = await connect(BEN);
  ben.say({ type: 'subscribe', roomId, guildProtocol: 1 });
  await ben.settle();
  expect(ben.of('subscribed')).toHaveLength(1);

  endMembership(sandbox, clan, idOf(BEN));
  await ask(roomPath(roomId), ADA, { body: 'Just us now', clientMsgId: 'secret' });
  await ben.settle();
  expect(ben.of('access-revoked')).toEqual([{ type: 'access-revoked', roomId }]);
  expect(ben.of('message')).toEqual([]);
  expect(await ask(roomPath(roomId, '/guild'), BEN)).toMatchObject({ status: 403 });
});

test('a socket that comes back hears what it missed, in full or cut short', async () => {
  const write = (clientMsgId: string) => ask(roomPath('global'), ADA, { body: clientMsgId, clientMsgId });
  const seen = (await write('seen')).data;
  for (const name of ['one', 'two', 'three']) await write(name);
  const resume = async (sinceId: unknown) => {
    const ben = await connect(BEN);
    ben.say({ type: 'resume', subs: [{ roomId: 'global', sinceId }], guildProtocol: 1 });
    await ben.settle();
    return ben
      .of('resumed')
      .flatMap(({ messages, truncated }) => [(messages as Json[]).map(({ body }) => body), truncated]);
  };
  expect(await resume(seen.id)).toEqual([['one', 'two', 'three'], false]);
  chatSteering(sandbox).mishaps.push('truncated-resume');
  expect(await resume(seen.id)).toEqual([['three'], true]);
  expect((await resume('unknown'))[1]).toBe(true);
});

test('history has more than two pages, without a gap or a repeat', async () => {
  const seen: Json[] = [];
  for (let pages = 0; pages < 3; pages++) {
    const before = seen[0] ? `&before=${seen[0].id}` : '';
    const { data } = await ask(`${roomPath('global')}?limit=50${before}`);
    seen.unshift(...data.messages);
  }
  expect(seen.length).toBeGreaterThan(100);
  expect(new Set(seen.map(({ id }) => id)).size).toBe(seen.length);
  const times = seen.map(({ createdAt }) => String(createdAt));
  expect(times).toEqual([...times].sort());
});

test('each mishap strikes once', async () => {
  const ada = await connect(ADA);
  ada.say({ type: 'subscribe', roomId: 'global' });
  const publish = async (clientMsgId: string, mishap?: ChatMishap) => {
    if (mishap) chatSteering(sandbox).mishaps.push(mishap);
    ada.heard.length = 0;
    ada.say({ type: 'publish', roomId: 'global', body: 'Hello', clientMsgId });
    await ada.settle();
    const { data } = await ask(roomPath('global'));
    const isStored = data.messages.some((one: Json) => one.clientMsgId === clientMsgId);
    return [isStored, ada.heard.map(({ type }) => type).filter((type) => /publish|message/.test(type))];
  };
  await ada.settle();
  expect(await publish('a', 'dropped-publish')).toEqual([false, []]);
  expect(await publish('b', 'dropped-acknowledgement')).toEqual([true, []]);
  expect(await publish('c', 'rejection')).toEqual([false, ['publish-reject']]);
  expect(await publish('d')).toEqual([true, ['message', 'publish-ack']]);
});

test('replies raise the count of the post; one stance for each person; only authors delete', async () => {
  const post = findPost(sandbox, postsOf(sandbox)[0]?.id ?? '');
  if (!post) throw new Error('There is no post.');
  const room = `social-post:${post.id}`;
  const { data: question } = await ask(roomPath(room), ADA, { body: 'Why now?', clientMsgId: 'q' });
  const replyTo = { messageId: question.id };
  await ask(roomPath(room), BEN, { body: 'Look at the rules.', clientMsgId: 'r', replyTo });
  expect(countsOf(sandbox, post.id).replies).toBe(2);

  const react = (reaction: string, op: string) =>
    ask(`/messages/${question.id}/reactions`, BEN, { reaction, op }).then(({ data }) => data);
  const reactions = async (reaction: string, op: string) => {
    const { reactions: counts, viewerReaction } = await react(reaction, op);
    return { counts, viewerReaction };
  };
  expect(await reactions('helpful', 'add')).toEqual({ counts: { helpful: 1 }, viewerReaction: 'helpful' });
  const challenged = { counts: { challenge: 1 }, viewerReaction: 'challenge' };
  expect(await reactions('challenge', 'add')).toEqual(challenged);
  expect(await reactions('challenge', 'remove')).toEqual({ counts: {}, viewerReaction: null });

  const remove = (email: string) => ask(`/messages/${question.id}`, email, undefined, 'DELETE');
  expect(await remove(BEN)).toMatchObject({ status: 403 });
  expect(await remove(ADA)).toMatchObject({ status: 200 });
  const { data } = await ask(roomPath(room));
  expect(data.messages).toMatchObject([
    { state: 'deleted', body: '' },
    { body: 'Look at the rules.', replyTo: { messageId: question.id, bodyExcerpt: '' } },
  ]);
});

/** The head of a JPEG of 640 by 480, which is all that is read of it. */
const JPEG_HEAD = Buffer.from('ffd8ffe000044a46ffc000110801e0028003', 'hex');
const asImage = (bytes: Buffer, type = 'jpeg') => `data:image/${type};base64,${bytes.toString('base64')}`;

test('a screenshot reaches support and nobody else', async () => {
  const room = `support:user:${idOf(ADA)}`;
  const path = `/support/rooms/${encodeURIComponent(room)}`;
  const upload = (imageData: string) => ask(`${path}/attachments`, ADA, { imageData, clientMsgId: 'shot' });
  const tooLarge = Buffer.concat([JPEG_HEAD, Buffer.alloc(4 * 1024 * 1024)]);
  expect(await upload(asImage(Buffer.from('89504e470d0a1a0a', 'hex')))).toMatchObject({ status: 400 });
  expect(await upload(asImage(tooLarge))).toMatchObject({ status: 413 });
  const { data: image } = await upload(asImage(JPEG_HEAD));
  expect(image).toMatchObject({ width: 640, height: 480 });

  const question = { body: '', clientMsgId: 'shot', attachmentIds: [image.id] };
  expect((await ask(roomPath(room), ADA, question)).data).toMatchObject({ attachments: [image] });
  const look = async (email?: string) => {
    const headers: HeadersInit = email ? { authorization: `Bearer ${tokenOf(email)}` } : {};
    return (await sandbox.fetch(`http://localhost${image.contentPath}`, { headers })).status;
  };
  expect([await look(), await look(BEN), await look(ADA), await look(STAFF_EMAIL)]).toEqual([
    401, 404, 200, 200,
  ]);

  const owner = await connect(ADA);
  owner.say({ type: 'subscribe', roomId: room });
  await owner.settle();
  const entry = async () => (await ask('/support/inbox', STAFF_EMAIL)).data.rooms[0];
  expect(await entry()).toMatchObject({ roomId: room, ownerUserId: idOf(ADA), messageCount: 1 });
  await ask(roomPath(room), STAFF_EMAIL, { body: 'All sorted.', clientMsgId: 'answer' });
  expect(await ask(`${path}/resolve`, ADA, {})).toMatchObject({ status: 403 });
  await ask(`${path}/resolve`, STAFF_EMAIL, {});
  expect(await entry()).toMatchObject({ resolvedAt: expect.any(String), messageCount: 2 });
  await ask(roomPath(room), ADA, { body: 'Not quite.', clientMsgId: 'again' });
  expect((await entry()).resolvedAt).toBeUndefined();
  await owner.settle();
  expect(owner.of('subscribed').map(({ status }) => status)).toEqual(['open', 'resolved', 'open']);
});
