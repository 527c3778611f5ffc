import * as v from 'valibot';
import { FilledText, maybe, orNull, validItems, validValues } from '@/core/schemas';
import { GuildBadgeSummary, SocialPost } from '@/features/social/posts/postRecords';
import { formatNumber } from '@/platform/formats';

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

const Text = v.fallback(v.string(), '');
const Cursor = v.fallback(v.nullish(v.string()), null);
const Role = v.fallback(v.nullish(v.string()), undefined);

/** A total of performance. */
export const GuildPnl = v.fallback(v.object({ totalUsd: orNull(v.string()), status: v.string() }), {
  totalUsd: null,
  status: 'unavailable',
});
export type GuildPnl = v.InferOutput<typeof GuildPnl>;

/** Somebody as clans name them: who invites, or is invited. */
const personEntries = {
  profileId: Text,
  /** Without the "@". */
  username: Text,
  displayName: Text,
  avatarUrl: Text,
};

export const GuildPerson = v.object(personEntries);
export type GuildPerson = v.InferOutput<typeof GuildPerson>;

export const GuildMember = v.object({
  ...personEntries,
  profileId: FilledText,
  /** Without one, the member cannot be managed. */
  userId: maybe(FilledText),
  role: v.fallback(v.string(), 'member'),
  /** What the member has brought the clan; only other members are told. */
  pnl: GuildPnl,
});
export type GuildMember = v.InferOutput<typeof GuildMember>;

const guildEntries = {
  ...GuildBadgeSummary.entries,
  name: v.string(),
  memberCount: v.fallback(v.number(), 0),
  membersPreview: v.fallback(validItems(GuildMember), []),
  /** The clan's public total. */
  pnl: GuildPnl,
  /** Anything but "active" is unavailable. */
  status: v.string(),
  /** "owner", or another word for other members; absent for those who do not belong. */
  viewerRole: Role,
};

export const Guild = v.object(guildEntries);
export type Guild = v.InferOutput<typeof Guild>;

/** An invitation as its invitee sees it. */
const inviteEntries = {
  /** Empty when the clan is gone. */
  guild: v.fallback(v.nullish(Guild), null),
  inviter: v.fallback(v.nullish(GuildPerson), null),
  canRespond: v.fallback(v.boolean(), false),
  status: Text,
  expiresAt: Text,
};
export const GuildInvite = v.object(inviteEntries);
export type GuildInvite = v.InferOutput<typeof GuildInvite>;

const ReceivedGuildInvite = v.object({ ...inviteEntries, id: FilledText });

/** An invitation as the owner who sent it sees it. */
const SentGuildInvite = v.object({
  id: FilledText,
  invitee: GuildPerson,
  status: Text,
  expiresAt: Text,
});
export type SentGuildInvite = v.InferOutput<typeof SentGuildInvite>;

/** The viewer's own membership, with a page of the invitations that wait for them. */
export const GuildMe = v.object({
  guild: v.fallback(v.nullish(Guild), null),
  viewerRole: Role,
  invites: v.fallback(validItems(ReceivedGuildInvite), []),
  nextInviteCursor: Cursor,
});
export type GuildMe = v.InferOutput<typeof GuildMe>;

/** One clan with its members. Its owner also gets a page of the invitations that are on their way. */
export const GuildDetail = v.object({
  ...guildEntries,
  members: v.fallback(validItems(GuildMember), []),
  invites: v.fallback(validItems(SentGuildInvite), []),
  nextInviteCursor: Cursor,
});
export type GuildDetail = v.InferOutput<typeof GuildDetail>;

export const GuildDirectoryPage = v.object({ guilds: validItems(Guild), nextCursor: Cursor });
export type GuildDirectoryPage = v.InferOutput<typeof GuildDirectoryPage>;

export const GuildFeedPage = v.object({ posts: validItems(SocialPost), nextCursor: Cursor });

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

export const formatMemberCount = (count: number): string => (count === 1 ? '1 member' : `${count} members`);

/** "+$1,234.50", or "—" where there is nothing to show. */
export function formatGuildPnl(pnl: GuildPnl | null | undefined): string {
  const amount = readGuildPnl(pnl);
  if (amount === null) return '—';
  const sign = amount > 0 ? '+' : amount < 0 ? '−' : '';
  const digits = { minimumFractionDigits: 2, maximumFractionDigits: 2 };
  return `${sign}$${formatNumber(Math.abs(amount), digits)}`;
}

/** The total as a number, to compare it with zero. */
export function readGuildPnl(pnl: GuildPnl | null | undefined): number | null {
  const text = pnl?.status === 'unavailable' ? '' : pnl?.totalUsd;
  const amount = typeof text === 'string' && text.trim() !== '' ? Number(text) : Number.NaN;
  return Number.isFinite(amount) ? amount : null;
}
