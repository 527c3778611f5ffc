import { useInfiniteQuery, useQuery, useQueryClient } from '@tanstack/react-query';
import { useEffect, useRef } from 'react';
import { useAuth } from '@/core/auth/AuthProvider';
import { retryOnce } from '@/core/query/queryClient';
import { isRecord } from '@/core/records';
import { useSession } from '@/core/session';
import { guildApi, isGuildsDisabledError } from '@/core/social/guilds/guildApi';
import { type GuildPeriod, isGuildId } from '@/core/social/guilds/guildRecords';
import { getSocialAccessToken } from '@/core/social/socialClient';
import { clearGuildAccess } from '@/features/chat/guildAccess';

const POLL_MS = 30_000;

/** The viewer as clans know them. */
export interface GuildIdentity {
  userId: string | null;
  /** Signed in, with an account that has loaded. */
  ready: boolean;
}

export function useGuildIdentity(): GuildIdentity {
  const { user } = useAuth();
  const { isSignedIn } = useSession();
  const userId = user ? String(user.id) : null;
  return { userId, ready: userId !== null && isSignedIn };
}

/** The public directory, page by page. */
export function useGuildDirectory(enabled: boolean) {
  return useInfiniteQuery({
    queryKey: ['guilds', 'public', 'directory'],
    queryFn: ({ pageParam, signal }) => guildApi.browse(pageParam, signal),
    initialPageParam: null as string | null,
    getNextPageParam: ({ nextCursor }) => nextCursor ?? null,
    enabled,
    staleTime: 30_000,
    retry: (retriesMade, error) => retryOnce(retriesMade, error) && !isGuildsDisabledError(error),
  });
}

interface GuildMeOptions {
  enabled?: boolean;
  poll?: boolean;
  /** The page of invitations to show. */
  inviteCursor?: string | null;
}

/** The viewer's own clan, or none. Whatever else shows their membership is refreshed when it changes. */
export function useGuildMe({ enabled = true, poll = false, inviteCursor }: GuildMeOptions = {}) {
  const { userId, ready } = useGuildIdentity();
  const query = useQuery({
    queryKey: ['guilds', userId, 'me', inviteCursor ?? null],
    queryFn: async ({ signal }) => guildApi.me(await getSocialAccessToken(), signal, inviteCursor),
    enabled: ready && enabled,
    staleTime: 15_000,
    refetchInterval: poll && enabled && POLL_MS,
    retry: retryOnce,
  });
  useMembershipWatch(userId, query.isSuccess, query.data?.guild);
  return query;
}

interface Look {
  id: string;
  tag: string;
  icon: string;
  color: string;
  status: string;
}

function useMembershipWatch(userId: string | null, isKnown: boolean, guild: Look | null | undefined): void {
  const queryClient = useQueryClient();
  const last = useRef<{ userId: string; guildId: string | null }>(undefined);
  const guildId = guild?.id ?? null;
  const status = guild?.status;
  const look = guild && [guild.id, guild.tag, guild.icon, guild.color, guild.status].join(':');
  // biome-ignore lint/correctness/useExhaustiveDependencies: another look has to reach the badges
  useEffect(() => {
    if (userId === null || !isKnown) return;
    const before = last.current;
    last.current = { userId, guildId };
    const hasLost = before?.guildId !== guildId || status === 'suspended';
    if (before?.guildId && before.userId === userId && hasLost)
      void clearGuildAccess(queryClient, userId, before.guildId);
    void queryClient.invalidateQueries({ queryKey: ['social'] });
    void queryClient.invalidateQueries({ queryKey: ['guildBadges'] });
  }, [queryClient, userId, isKnown, guildId, status, look]);
}

/** One clan, as its members see it or as everybody does. Losing access to the first empties what it had shown. */
export function useGuildDetail(
  guildId: string,
  period: GuildPeriod,
  member: boolean,
  enabled = true,
  inviteCursor?: string | null,
) {
  const queryClient = useQueryClient();
  const { userId, ready } = useGuildIdentity();
  const query = useQuery({
    queryKey: ['guilds', member ? userId : 'public', 'detail', guildId, period, inviteCursor ?? null],
    queryFn: async ({ signal }) =>
      member
        ? guildApi.memberGuild(await getSocialAccessToken(), guildId, period, signal, inviteCursor)
        : guildApi.publicGuild(guildId, period, signal),
    enabled: enabled && isGuildId(guildId) && (!member || ready),
    staleTime: 15_000,
    refetchInterval: member && POLL_MS,
    retry: false,
  });
  const status = isRecord(query.error) ? query.error.status : undefined;
  const isRefused = member && (status === 401 || status === 403);
  useEffect(() => {
    if (isRefused && userId !== null) void clearGuildAccess(queryClient, userId, guildId);
  }, [isRefused, queryClient, userId, guildId]);
  return query;
}

export function useGuildInvite(inviteId: string) {
  const { userId, ready } = useGuildIdentity();
  return useQuery({
    queryKey: ['guilds', userId, 'invite', inviteId],
    queryFn: async ({ signal }) => guildApi.getInvite(await getSocialAccessToken(), inviteId, signal),
    enabled: ready && isGuildId(inviteId),
    staleTime: 0,
    retry: false,
  });
}
