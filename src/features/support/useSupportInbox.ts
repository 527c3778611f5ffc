import { useQuery } from '@tanstack/react-query';
import { retryOnce } from '@/core/query/queryClient';
import { serverNow } from '@/core/serverClock';
import { chatApi } from '@/features/chat/chatApi';
import { useIsTabActive } from '@/frame/tabs/useIsTabActive';

const POLL_MS = 15_000;

/** Everybody's conversations with support, read again every 15 seconds while they are on screen. */
export function useSupportInbox() {
  return useQuery({
    queryKey: ['support', 'inbox'],
    queryFn: async () => ({ entries: await chatApi.getSupportInbox(), readAt: serverNow() }),
    enabled: useIsTabActive(),
    staleTime: 0,
    refetchInterval: POLL_MS,
    retry: retryOnce,
  });
}
