import type { QueryClient } from '@tanstack/react-query';
import { buildGuildRoomId } from './chatRooms';
import { useChatStore } from './chatStore';

/**
 * The person may no longer see this clan: its room and what is known of it go, and what names their clan is asked for
 * anew.
 */
export async function clearGuildAccess(
  queryClient: QueryClient,
  userId: string,
  guildId: string,
): Promise<void> {
  useChatStore.getState().revokeRoom(buildGuildRoomId(guildId));
  const detail = { queryKey: ['guilds', userId, 'detail', guildId] } as const;
  const cancelled = queryClient.cancelQueries(detail, { revert: false });
  queryClient.setQueriesData(detail, null);
  void queryClient.invalidateQueries({ queryKey: ['guilds', userId, 'me'] });
  void queryClient.invalidateQueries({ queryKey: ['social'] });
  void queryClient.invalidateQueries({ queryKey: ['guildBadges'] });
  await cancelled;
}

/** Whoever had this id is gone: so is all that was kept of their clans. */
export async function clearGuildIdentity(queryClient: QueryClient, userId: string): Promise<void> {
  const all = { queryKey: ['guilds', userId] } as const;
  const cancelled = queryClient.cancelQueries(all, { revert: false });
  queryClient.setQueriesData(all, null);
  queryClient.removeQueries(all);
  await cancelled;
}
