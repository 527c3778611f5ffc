import { appVersion } from '@sandbox/services/app/appVersions.ts';
import { allClans, changeLook, clanMembers, endMembership } from '@sandbox/world/social/clans.ts';
import { crowdMembers } from '@sandbox/world/social/members.ts';
import { renderApp } from '@test/renderApp';
import { startTestApp } from '@test/testApp';
import { fireEvent, screen, waitFor } from '@testing-library/react';
import { Pressable } from 'react-native';
import { queryClient } from '@/core/query';
import { guildApi } from '@/core/social/guilds/guildApi';
import { getBadgeKey } from './badgeBoard';
import { GuildBadge } from './GuildBadge';
import { lookUpBadges } from './lookUpBadges';

const ID = 'ABCDEF0123456789abcdef01';

test.each([
  [ID, 'u1', `profile:${ID.toLowerCase()}`],
  ['0x12', 'u1', 'user:u1'],
  [undefined, 'u'.repeat(129), undefined],
  [null, null, undefined],
])('the key of profile %s and user %s', (profileId, userId, key) => {
  expect(getBadgeKey(profileId, userId)).toBe(key);
});

test('rows show the clans of today, whatever their own data says', async () => {
  const { sandbox } = await startTestApp({ user: 'guest' });
  const [clan, other] = allClans(sandbox);
  const [member, leaver] = clanMembers(sandbox, clan?.id ?? '').toReversed();
  const loner = crowdMembers().at(-1);
  if (!clan || !other || !member || !leaver || !loner) throw new Error('The sandbox has no such people');
  const openRow = jest.fn();
  const { pathname } = await renderApp(
    <>
      <Pressable onPress={openRow}>
        <GuildBadge profileId={member.profileId} showTag />
      </Pressable>
      <GuildBadge profileId={leaver.profileId} guild={clan} showTag />
      <GuildBadge profileId={loner.profileId} guild={other} showTag />
    </>,
  );
  expect(await screen.findAllByText(clan.tag)).toHaveLength(2);
  await waitFor(() => expect(screen.queryByText(other.tag)).toBeNull());

  endMembership(sandbox, clan, leaver.userId);
  changeLook(sandbox, clan, { ...clan, tag: 'NEW' });
  await queryClient.invalidateQueries({ queryKey: ['guildBadges'] });
  expect(await screen.findAllByText('NEW')).toHaveLength(1);

  fireEvent.click(screen.getByRole('button', { name: 'Open NEW clan' }));
  await waitFor(() => expect(pathname()).toBe(`/guilds/${clan.id}`));
  expect(openRow).not.toHaveBeenCalled();
});

test('while clans are off, nobody is looked up until a row brings a badge', async () => {
  const { sandbox } = await startTestApp({ user: 'guest' });
  appVersion(sandbox).features.socialGuilds = false;
  const lookUp = jest.spyOn(guildApi, 'badges');
  const [clan] = allClans(sandbox);
  const [member] = clanMembers(sandbox, clan?.id ?? '');
  const bare = <GuildBadge profileId={member?.profileId} showTag />;
  const { rerender } = await renderApp(bare);
  await new Promise((resolve) => setTimeout(resolve, 600));
  expect(lookUp).not.toHaveBeenCalled();
  rerender(
    <>
      {bare}
      <GuildBadge userId="gone" guild={clan} />
    </>,
  );
  expect(await screen.findByText(clan?.tag ?? '')).toBeInTheDocument();
  lookUp.mockRestore();
});

test('a crowd is looked up fifty at a time, one request after the other', async () => {
  const keys = Array.from({ length: 120 }, (_, index) => `user:${index}`);
  let running = 0;
  const lookUp = jest.spyOn(guildApi, 'badges').mockImplementation(async ({ userIds }) => {
    expect(running++).toBe(0);
    await Promise.resolve();
    running--;
    return Object.fromEntries(userIds.map((id) => [`user:${id}`, null]));
  });
  const found = await lookUpBadges(keys, new AbortController().signal);
  expect(lookUp.mock.calls.map(([{ userIds }]) => userIds.length)).toEqual([50, 50, 20]);
  expect(Object.keys(found)).toHaveLength(120);
  await expect(lookUpBadges(keys, AbortSignal.abort())).rejects.toThrow('Badge refresh canceled');
  lookUp.mockRestore();
});
