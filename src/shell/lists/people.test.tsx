import { post } from '@sandbox/services/chat/posting.ts';
import { findRoom, STAFF_EMAIL, supportRoom } from '@sandbox/services/chat/rooms.ts';
import { talkIn } from '@sandbox/services/chat/talk.ts';
import { inviteMember } from '@sandbox/services/social/guilds/invitations.ts';
import { personByEmail } from '@sandbox/world/people/people.ts';
import { allClans, foundClan } from '@sandbox/world/social/clans.ts';
import { followProfile } from '@sandbox/world/social/follows.ts';
import { crowdMembers } from '@sandbox/world/social/members.ts';
import { postsOf } from '@sandbox/world/social/posts.ts';
import { answering, describeLists } from '@test/lists';
import type { TestApp } from '@test/testApp';
import { ChatRoom } from '@/features/chat/room/ChatRoom';
import { GuildArena } from '@/features/guilds/arena/GuildArena';
import { GuildActivity } from '@/features/guilds/screens/GuildActivity';
import { GuildInvites } from '@/features/guilds/screens/GuildInvites';
import { useGuildMutation } from '@/features/guilds/useGuildMutation';
import { SocialFeedPage } from '@/features/social/feed/page/SocialFeedPage';
import { SocialFeedScreen } from '@/features/social/feed/SocialFeedScreen';
import { SocialProfileScreen } from '@/features/social/profile/SocialProfileScreen';
import { SocialProfileSearchScreen } from '@/features/social/search/SocialProfileSearchScreen';
import { SupportInbox } from '@/features/support/SupportInbox';

jest.setTimeout(60_000);

const ignore = () => undefined;
const GUEST = { user: 'guest' } as const;
const FEED = /public\/feed/;

function hidePosts({ sandbox }: TestApp): void {
  for (const written of postsOf(sandbox)) written.visibility = 'private';
}

const [author] = crowdMembers();

const ownClan = ({ sandbox, person }: TestApp) =>
  allClans(sandbox).find(({ ownerId }) => ownerId === person.id) ??
  foundClan(sandbox, person.id, { name: 'Night Shift', tag: 'NIGHT', icon: 'wolf', color: 'blue' });

const Invites = ({ guildId }: { guildId: string }) => (
  <GuildInvites guildId={guildId} mutation={useGuildMutation()} />
);

describeLists({
  'latest trades': {
    ui: () => <SocialFeedScreen queryEnabled />,
    reads: FEED,
    row: 'Bought',
    empty: hidePosts,
    nothing: 'No public trades yet',
    options: GUEST,
  },
  'trades of followed people': {
    ui: () => (
      <SocialFeedPage
        visibleTab="following"
        queryEnabled
        sizeFilter="all"
        setSizeFilter={ignore}
        onFeedViewed={ignore}
        hasImpression={() => false}
        onPostImpression={ignore}
      />
    ),
    fill({ sandbox, person }) {
      for (const { profileId } of crowdMembers()) followProfile(sandbox, person.id, profileId, true);
    },
    reads: FEED,
    row: 'Bought',
    empty: ignore,
    nothing: 'Suggested follows',
  },
  'a profile’s trades': {
    ui: () => <SocialProfileScreen />,
    reads: FEED,
    row: /^Bought/,
    empty: hidePosts,
    nothing: 'No public trades yet',
    options: {
      ...GUEST,
      path: `/social/profile/${author?.profileId}`,
      route: 'social/[...page]',
    },
  },
  'suggested people': {
    ui: () => <SocialProfileSearchScreen />,
    reads: /suggested-profiles/,
    row: 'Suggested traders',
    empty: answering(/suggested-profiles/, { success: true, data: [] }),
    nothing: 'Search traders across Nuvra and Polymarket',
    options: GUEST,
  },
  clans: {
    readsOnReturn: true,
    ui: () => <GuildArena />,
    reads: '/api/v1/social/public/guilds',
    row: 'Late Polls Club',
    empty: answering('/api/v1/social/public/guilds', {
      success: true,
      data: { guilds: [], nextCursor: null },
    }),
    nothing: /No clans/,
    options: GUEST,
  },
  'a clan’s trades': {
    ui: ({ sandbox }) => <GuildActivity guildId={allClans(sandbox)[0]?.id ?? ''} />,
    reads: /guilds\/\w+\/feed/,
    row: 'Bought',
    empty: hidePosts,
    nothing: /No public clan trades yet/,
    options: GUEST,
  },
  'a clan’s invitations': {
    ui: (app) => <Invites guildId={ownClan(app).id} />,
    fill(app) {
      personByEmail(app.sandbox, 'ben@example.com');
      inviteMember(app.sandbox, ownClan(app), app.person.id, 'ben');
    },
    reads: /social\/guilds\/[0-9a-f]{24}/,
    row: /@ben · pending/,
    empty: ignore,
    nothing: 'Nobody is invited at the moment.',
  },
  'a chat room': {
    ui: () => <ChatRoom roomId="global" inset={0} />,
    reads: /rooms\/global\/messages/,
    row: 'tomasz52',
    empty({ sandbox }) {
      const room = findRoom(sandbox, 'global');
      if (room) talkIn(sandbox, room).messages.length = 0;
    },
    nothing: 'No messages yet',
    options: GUEST,
  },
  'the support inbox': {
    ui: () => <SupportInbox onOpenRoom={ignore} />,
    fill({ sandbox }) {
      const { person } = sandbox.signIn('grace@example.com');
      post(sandbox, person, supportRoom(person.id), { body: 'Where is my money?', clientMsgId: '1' });
    },
    reads: /support\/inbox/,
    row: 'grace',
    empty: answering(/support\/inbox/, { success: true, data: { rooms: [] } }),
    nothing: 'No conversations',
    options: { user: STAFF_EMAIL },
  },
});
