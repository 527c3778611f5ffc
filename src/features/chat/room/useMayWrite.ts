import { useEffect } from 'react';
import type { ChatRoomId } from '../chatRooms';
import { useChatComposerContext } from '../traderTalkQueries';

/** Whether the signed-in person may write in a room. Until the server says no, they may try. */
export function useMayWrite(roomId: ChatRoomId, status: string, isSignedIn: boolean): boolean {
  const { data, refetch } = useChatComposerContext(roomId, { enabled: isSignedIn });
  // A room is closed and opened while people are in it.
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new status is what asks again
  useEffect(() => {
    if (isSignedIn) void refetch();
  }, [status, isSignedIn, refetch]);
  return isSignedIn && data?.canPost !== false;
}
