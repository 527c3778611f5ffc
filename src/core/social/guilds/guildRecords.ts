import * as v from 'valibot';
import { formatSignedUsd, MISSING } from '@/core/figures';
import {
  AnyText,
  anyItems,
  FilledText,
  Flag,
  IdText,
  KnownFigure,
  knownItems,
  maybe,
  orNull,
  validValues,
} from '@/core/schemas';
import { GuildBadgeSummary, SocialPost } from '../records/postRecords';

/** Sent with every creation and acceptance: the version of the text that was agreed to. */
export const GUILD_CONSENT_VERSION = 'guild-v1';

export const GUILD_CONSENT =
  'Your badge and membership are public. Your tracked performance contributes to a public clan total, and clan members can see your contribution. Joining does not share balances or grant trading access. Public totals may reveal individual performance.';

export type GuildIcon = GuildBadgeSummary['icon'];
export type GuildColor = GuildBadgeSummary['color'];

export const GUILD_COLORS: readonly GuildColor[] = ['purple', 'lime', 'blue', 'pink', 'orange'];

export const GUILD_ICONS: Readonly<Record<GuildIcon, string>> = {
  moon: '🌙',
  bolt: '⚡',
  flame: '🔥',
  compass: '🧭',
  wolf: '🐺',
  star: '⭐',
};

/** The spans of time that a clan's performance is shown for. */
const GUILD_PERIODS = ['7d', '30d', 'all'] as const;
export type GuildPeriod = (typeof GUILD_PERIODS)[number];

const Cursor = orNull(IdText);
const Role = maybe(v.string());

const AmountText = v.pipe(v.union([v.string(), v.number()]), v.transform(String));

/** A total of performance. */
export const GuildPnl = v.fallback(v.object({ totalUsd: orNull(AmountText), status: AnyText }), {
  totalUsd: null,
  status: 'unavailable',
});
export type GuildPnl = v.InferOutput<typeof GuildPnl>;

/** Somebody as clans name them: who invites, or is invited. */
const personEntries = {
  profileId: AnyText,
  /** Without the "@". */
  username: AnyText,
  displayName: AnyText,
  avatarUrl: AnyText,
};

export const GuildPerson = v.object(personEntries);
export type GuildPerson = v.InferOutput<typeof GuildPerson>;

export const GuildMember = v.object({
  ...personEntries,
  profileId: IdText,
  /** Without one, the member cannot be managed. */
  userId: maybe(IdText),
  role: v.fallback(v.string(), 'member'),
  /** What the member has brought the clan; only other members are told. */
  pnl: GuildPnl,
});
export type GuildMember = v.InferOutput<typeof GuildMember>;

const guildEntries = {
  ...GuildBadgeSummary.entries,
  name: AnyText,
  memberCount: orNull(KnownFigure),
  membersPreview: anyItems(GuildMember),
  /** The clan's public total. */
  pnl: GuildPnl,
  /** Anything but "active" is unavailable. */
  status: v.fallback(v.string(), 'active'),
  /** "owner", or another word for other members; absent for those who do not belong. */
  viewerRole: Role,
};

/** A clan without a name goes by its tag. */
const callByTag = <Named extends { name: string; tag: string }>(guild: Named): Named =>
  guild.name ? guild : { ...guild, name: guild.tag };

export const Guild = v.pipe(v.object(guildEntries), v.transform(callByTag));
export type Guild = v.InferOutput<typeof Guild>;

/** An invitation as its invitee sees it. */
const inviteEntries = {
  /** Empty when the clan is gone. */
  guild: orNull(Guild),
  inviter: orNull(v.object({ ...personEntries, username: FilledText })),
  canRespond: Flag,
  status: AnyText,
  expiresAt: AnyText,
};
export const GuildInvite = v.object(inviteEntries);
export type GuildInvite = v.InferOutput<typeof GuildInvite>;

const ReceivedGuildInvite = v.object({ ...inviteEntries, id: IdText });

/** An invitation as the owner who sent it sees it. */
const SentGuildInvite = v.object({
  id: IdText,
  // Also somebody without a name can be taken back.
  invitee: v.fallback(GuildPerson, { profileId: '', username: '', displayName: '', avatarUrl: '' }),
  status: AnyText,
  expiresAt: AnyText,
});
export type SentGuildInvite = v.InferOutput<typeof SentGuildInvite>;

/** The viewer's own membership, with a page of the invitations that wait for them. */
export const GuildMe = v.object({
  guild: orNull(Guild),
  viewerRole: Role,
  invites: anyItems(ReceivedGuildInvite),
  nextInviteCursor: Cursor,
});
export type GuildMe = v.InferOutput<typeof GuildMe>;

/** One clan with its members. Its owner also gets a page of the invitations that are on their way. */
export const GuildDetail = v.pipe(
  v.object({
    ...guildEntries,
    members: anyItems(GuildMember),
    invites: anyItems(SentGuildInvite),
    nextInviteCursor: Cursor,
  }),
  v.transform(callByTag),
);
export type GuildDetail = v.InferOutput<typeof GuildDetail>;

export const GuildDirectoryPage = v.object({ guilds: knownItems(Guild), nextCursor: Cursor });
export type GuildDirectoryPage = v.InferOutput<typeof GuildDirectoryPage>;

export const GuildFeedPage = v.object({ posts: knownItems(SocialPost), nextCursor: Cursor });

/** By badge key; null for those without a clan. */
export const GuildBadgeAnswer = v.object({ badges: validValues(v.nullable(GuildBadgeSummary)) });
export type GuildBadges = Record<string, GuildBadgeSummary | null>;

export interface GuildBadgeRequest {
  profileIds: readonly string[];
  userIds: readonly string[];
}

/** What an owner chooses for their clan. */
export type GuildFields = Pick<Guild, 'name' | 'tag' | 'icon' | 'color'>;

export const isGuildId = (id: string): boolean => /^[0-9a-f]{24}$/i.test(id);

export function formatMemberCount(count: number | null): string {
  if (count === null) return 'Members';
  return count === 1 ? '1 member' : `${count} members`;
}

/** "+$1,234.50", or "—" where there is nothing to show. */
export function formatGuildPnl(pnl: GuildPnl | null | undefined): string {
  const amount = readGuildPnl(pnl);
  return amount === null ? MISSING : formatSignedUsd(amount);
}

/** The total as a number, to compare it with zero. */
export function readGuildPnl(pnl: GuildPnl | null | undefined): number | null {
  const text = pnl?.status === 'unavailable' ? '' : pnl?.totalUsd;
  const amount = typeof text === 'string' && text.trim() !== '' ? Number(text) : Number.NaN;
  return Number.isFinite(amount) ? amount : null;
}
