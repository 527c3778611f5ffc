import { useEffect, useRef, useState } from 'react';
import { trackSocialStanceReactionChanged } from '@/core/analytics/trackers/social';
import {
  trackSocialTraderTalkOpened,
  trackSocialTraderTalkPreviewViewed,
} from '@/core/analytics/trackers/socialViews';
import { useGuestGuard } from '@/core/sdk/account/useGuestGuard';
import { noteOwner } from '@/core/session/owner';
import { openSocialProfile } from '@/frame/routes/socialRoutes';
import { useTranslation } from '@/ui/language';
import { chatApi } from '../chatApi';
import { useChatClient } from '../chatClient';
import type { TraderTalkContext, TraderTalkPreview } from '../chatRecords';
import { isMarketRoom } from '../chatRooms';
import { useChatStore } from '../chatStore';
import { openChatRoom } from '../openChatRoom';
import type { ReactToMessage } from '../room/stanceChange';
import { useChatRoom } from '../room/useChatRoom';
import { useTraderTalkPreview } from '../traderTalkQueries';
import { showChatSurface } from '../useChatSurfaceOpen';
import { useCurrentRoomId } from '../useCurrentRoomId';
import { getTalkPreviewState } from './talkPreview';

export interface TraderTalkHost {
  /** What the talk is about. */
  candidate?: TraderTalkContext;
  /** The section is on screen. */
  enabled?: boolean;
  /** Closes a sheet around the section, which would cover what opens next. */
  onNavigate?: () => Promise<unknown>;
  /** The field to write in stands, or has grown. It comes last, and may lie below the edge of what scrolls around it. */
  onFieldLayout?: () => void;
}

export type TraderTalk = ReturnType<typeof useTraderTalk>;

/** Several things often change at once in a room: the preview is then read only once. */
const SETTLING_MS = 400;

/** What is said about a market, and its room itself once the person has joined. */
export function useTraderTalk({ candidate, enabled = true, onNavigate }: TraderTalkHost) {
  const { t } = useTranslation();
  const { canAct, requireAuth } = useGuestGuard();
  const { data, isError, isFetching, refetch } = useTraderTalkPreview(candidate, { enabled });
  const context = candidate?.kind ?? '';
  useViewEvent(context, enabled, data, isError);

  const [isJoined, setJoined] = useState(false);
  const roomId = data?.roomId ?? null;
  const liveRoomId = isJoined && canAct && enabled ? roomId : null;
  useChatClient(liveRoomId !== null);
  const room = useChatRoom(liveRoomId);
  useEffect(() => (liveRoomId ? showChatSurface(liveRoomId) : undefined), [liveRoomId]);
  // Whatever happens in the room, the preview shows it as the server does.
  const { messages } = room;
  // biome-ignore lint/correctness/useExhaustiveDependencies: new messages are what asks again
  useEffect(() => {
    if (!liveRoomId) return;
    const timer = setTimeout(() => void refetch(), SETTLING_MS);
    return () => clearTimeout(timer);
  }, [liveRoomId, messages, refetch]);

  const pageRoomId = useCurrentRoomId();
  function enter(entry: 'join' | 'room'): void {
    if (roomId && isMarketRoom(pageRoomId)) useChatStore.getState().noteRoomOfPage(pageRoomId, roomId);
    void trackSocialTraderTalkOpened({ context, entry });
  }

  async function leaveFor(open: () => void): Promise<void> {
    const owner = noteOwner();
    // A sheet that refuses to close must not keep anybody from moving on.
    await onNavigate?.().catch(() => undefined);
    if (owner.isCurrent()) open();
  }

  const react: ReactToMessage = async (messageId, reaction, action) => {
    const owner = noteOwner();
    const message = await chatApi.react(messageId, reaction, action);
    if (!owner.isCurrent()) return null;
    // The socket tells the new counts, but not whose stance it was.
    if (roomId) useChatStore.getState().replaceMessage(roomId, message);
    void trackSocialStanceReactionChanged({ surface: 'trader_talk_preview', reaction, action });
    void refetch();
    return message;
  };

  return {
    preview: data,
    hasFailed: isError,
    isFetching,
    retry: () => void refetch(),
    status: (liveRoomId && room.status) || data?.status,
    viewerCount: (liveRoomId && room.viewerCount) || data?.viewerCount || 0,
    liveRoomId,
    room,
    join() {
      if (!requireAuth(t('chat.auth.talk', 'Join the trader talk'))) return;
      setJoined(true);
      enter('join');
    },
    collapse: () => setJoined(false),
    viewAll: () =>
      void leaveFor(() => {
        if (!roomId) return;
        enter('room');
        openChatRoom(roomId);
      }),
    openProfile: (profileId: string) => void leaveFor(() => openSocialProfile(profileId)),
    canReact: canAct,
    askToReact: () => void requireAuth(t('chat.auth.react', 'React to messages')),
    react,
  };
}

/** Tells once what people see here, and again when that changes. */
function useViewEvent(
  context: string,
  enabled: boolean,
  preview: TraderTalkPreview | undefined,
  hasFailed: boolean,
): void {
  const last = useRef('');
  const state = getTalkPreviewState(preview, hasFailed);
  const status = preview?.status ?? 'unavailable';
  const messageCount = preview?.messages.length ?? 0;
  useEffect(() => {
    const key = `${context}:${state}:${status}`;
    if (!enabled || !state || key === last.current) return;
    last.current = key;
    void trackSocialTraderTalkPreviewViewed({ context, state, messageCount, status });
  }, [context, enabled, state, status, messageCount]);
}
