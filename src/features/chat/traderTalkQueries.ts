import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { queryClient } from '@/core/query';
import { retryOnce } from '@/core/query/queryClient';
import { useFreshReads } from '@/core/query/useFreshReads';
import { chatApi } from './chatApi';
import type { TraderTalkContext } from './chatRecords';
import type { ChatRoomId } from './chatRooms';

export const traderTalkQueryKeys = {
  preview: ({ kind, providerId, slug }: TraderTalkContext) =>
    ['trader-talk', 'preview', kind, providerId, slug ?? ''] as const,
  composer: (roomId: ChatRoomId) => ['trader-talk', 'composer-context', roomId] as const,
};

/** The person has written or reacted somewhere: the previews are read anew when they are next on screen. */
export const refreshTalkPreviews = (): Promise<void> =>
  queryClient.invalidateQueries({ queryKey: ['trader-talk', 'preview'] });

interface Options {
  enabled?: boolean;
}

/** The latest few messages about a market or a game, and the room they stand in. */
export function useTraderTalkPreview(
  context: TraderTalkContext | null | undefined,
  { enabled = true }: Options = {},
) {
  useFreshReads([['trader-talk', 'preview']], enabled);
  return useQuery(
    queryOptions({
      queryKey: context ? traderTalkQueryKeys.preview(context) : ['trader-talk', 'preview', 'disabled'],
      queryFn: context ? () => chatApi.getTraderTalkPreview(context) : skipToken,
      enabled,
      staleTime: 30_000,
      gcTime: 300_000,
      retry: retryOnce,
    }),
  );
}

/** What the person may do in a room, and which position they could share there. */
export function useChatComposerContext(
  roomId: ChatRoomId | null | undefined,
  { enabled = true }: Options = {},
) {
  useFreshReads([['trader-talk', 'composer-context']], enabled);
  return useQuery(
    queryOptions({
      queryKey: roomId
        ? traderTalkQueryKeys.composer(roomId)
        : ['trader-talk', 'composer-context', 'disabled'],
      queryFn: roomId ? () => chatApi.getComposerContext(roomId) : skipToken,
      enabled,
      staleTime: 15_000,
      gcTime: 60_000,
      retry: retryOnce,
    }),
  );
}
