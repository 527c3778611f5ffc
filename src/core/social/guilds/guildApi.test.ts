import { firstSteps } from '@sandbox/world/people/firstSteps.ts';
import { connectSandbox } from '@test/sandbox';
import { guildApi, isGuildsDisabledError } from './guildApi';
import { formatGuildPnl, type Guild, type GuildFields } from './guildRecords';

const LOOK: GuildFields = { name: 'Night Shift', tag: 'NIGHT', icon: 'wolf', color: 'blue' };
const WEEK_MS = 7 * 86_400_000;

let sandbox: ReturnType<typeof connectSandbox>;
let passedMs = 0;
beforeEach(() => {
  passedMs = 0;
  sandbox = connectSandbox({ now: () => Date.now() + passedMs });
  firstSteps(sandbox).areDue = false;
});
afterEach(() => sandbox.disconnect());

const signIn = (name: string) => sandbox.signIn(`${name}@example.com`);

/** Ada's clan, with an invitation for Ben on its way. */
async function inviteBen() {
  const ada = signIn('ada');
  const ben = signIn('ben');
  const guild = await guildApi.create(ada.token, LOOK, 'key');
  await guildApi.invite(ada.token, guild.id, '@Ben');
  const { invites } = await guildApi.me(ben.token);
  return { ada, ben, guild, inviteId: invites[0]?.id ?? '' };
}

test.each<[string | null, string, string]>([
  ['1234.5', 'available', '+$1,234.50'],
  ['-12', 'available', '−$12.00'],
  ['0', 'available', '$0.00'],
  ['0.004', 'available', '$0.00'],
  ['12', 'unavailable', '—'],
  [' ', 'available', '—'],
  ['much', 'available', '—'],
  [null, 'available', '—'],
])('a total of %s, %s, reads %s', (totalUsd, status, text) => {
  expect(formatGuildPnl({ totalUsd, status })).toBe(text);
});

test('everybody can read the directory to its end, and each clan without its members’ shares', async () => {
  const first = await guildApi.browse();
  const second = await guildApi.browse(first.nextCursor);
  const ids = [...first.guilds, ...second.guilds].map(({ id }) => id);
  expect([first.guilds.length, new Set(ids).size, second.nextCursor]).toEqual([10, 12, null]);
  const detail = await guildApi.publicGuild(ids[0]?.toUpperCase() ?? '', '7d');
  expect(detail.members).toHaveLength(Number(detail.memberCount));
  expect(detail.members.every(({ pnl }) => pnl.totalUsd === null)).toBe(true);
  const { posts } = await guildApi.feed(null, ids[0] ?? '');
  expect(posts.every(({ author }) => detail.members.some(({ profileId }) => profileId === author.id))).toBe(
    true,
  );
});

test('nothing is sent for somebody without a token, and an id never leads to another address', async () => {
  const send = jest.spyOn(globalThis, 'fetch');
  await expect(guildApi.me('')).rejects.toThrow('Sign in to use your clan');
  await expect(guildApi.leave(null, 'a')).rejects.toThrow('Sign in to use your clan');
  expect(send).not.toHaveBeenCalled();
  await guildApi.publicGuild('../me?a=b', 'all').catch(() => undefined);
  await guildApi.browse('a&b=c').catch(() => undefined);
  expect(send.mock.calls.map(([url]) => String(url).split('/social/')[1])).toEqual([
    'public/guilds/..%2Fme%3Fa%3Db?period=all',
    'public/guilds?limit=10&cursor=a%26b%3Dc',
  ]);
  send.mockRestore();
});

test('one key founds one clan, and a refusal does not spend it', async () => {
  const { token } = signIn('ada');
  const taken = (await guildApi.browse()).guilds[0] as Guild;
  await expect(guildApi.create(token, { ...LOOK, tag: taken.tag }, 'key')).rejects.toThrow('tag');
  const founded = await guildApi.create(token, LOOK, 'key');
  expect((await guildApi.create(token, LOOK, 'key')).id).toBe(founded.id);
  await expect(guildApi.create(token, { ...LOOK, tag: 'OTHER', name: 'Other' }, 'other')).rejects.toThrow(
    'already belong',
  );
  expect((await guildApi.me(token)).viewerRole).toBe('owner');
});

test('whoever is invited joins with their consent, and shares what they make with the members', async () => {
  const { ada, ben, guild, inviteId } = await inviteBen();
  const cleo = signIn('cleo');
  await expect(guildApi.getInvite(cleo.token, inviteId)).rejects.toThrow('not found');
  expect(await guildApi.getInvite(ben.token, inviteId)).toMatchObject({
    guild: { id: guild.id },
    inviter: { username: 'ada' },
    canRespond: true,
  });
  await expect(
    fetch(`http://localhost:8787/api/v1/social/guild-invites/${inviteId}/respond`, {
      method: 'POST',
      headers: { authorization: `Bearer ${ben.token}` },
      body: '{"response":"accept"}',
    }),
  ).resolves.toMatchObject({ status: 400 });
  expect(await guildApi.respond(ben.token, inviteId, 'accept')).toEqual({ guildId: guild.id });
  const { members } = await guildApi.memberGuild(ben.token, guild.id, 'all');
  expect(members.map(({ username, role }) => [username, role])).toEqual([
    ['ada', 'owner'],
    ['ben', 'member'],
  ]);

  // Only the owner runs the clan, and can't just walk away from it.
  await expect(guildApi.edit(ben.token, guild.id, { tag: 'BEN' })).rejects.toThrow('owner');
  await expect(guildApi.leave(ada.token, guild.id)).rejects.toThrow('owner');
  await guildApi.transfer(ada.token, guild.id, ben.person.id);
  await guildApi.remove(ben.token, guild.id, ada.person.id);
  expect((await guildApi.me(ada.token)).guild).toBeNull();
  await expect(guildApi.memberGuild(ada.token, guild.id, 'all')).rejects.toMatchObject({ status: 403 });
  await guildApi.archive(ben.token, guild.id);
  await expect(guildApi.publicGuild(guild.id, 'all')).rejects.toMatchObject({ status: 404 });
});

test('an invitation lapses after a week, or when it is taken back', async () => {
  const { ada, ben, guild, inviteId } = await inviteBen();
  await expect(guildApi.invite(ada.token, guild.id, 'ben')).rejects.toThrow('already invited');
  await guildApi.revoke(ada.token, inviteId);
  await expect(guildApi.respond(ben.token, inviteId, 'accept')).rejects.toThrow('taken back');
  await guildApi.invite(ada.token, guild.id, 'ben');
  const [next] = (await guildApi.me(ben.token)).invites;
  passedMs = WEEK_MS;
  const { token } = signIn('ben');
  expect(await guildApi.getInvite(token, next?.id ?? '')).toMatchObject({
    canRespond: false,
    status: 'expired',
  });
  await expect(guildApi.respond(token, next?.id ?? '', 'accept')).rejects.toThrow('expired');
});

test('only the backend’s own word means that clans are off', async () => {
  await sandbox.app.request('/sandbox/guilds/switch', { method: 'POST', body: '{"on":false}' });
  const refusal = await guildApi.browse().catch((error: unknown) => error);
  expect([refusal, new Error('Not GUILDS_DISABLED'), 'GUILDS_DISABLED'].map(isGuildsDisabledError)).toEqual([
    true,
    false,
    false,
  ]);
});
