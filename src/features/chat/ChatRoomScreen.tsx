import { useQuery } from '@tanstack/react-query';
import { useLocalSearchParams } from 'expo-router';
import { unifiedEventQueryOptions } from '@/core/markets/priceHistory';
import { goBack } from '@/frame/goBack';
import { SmoothScreenHeader } from '@/frame/headers/smooth/SmoothScreenHeader';
import { firstParam, type RouteParam } from '@/frame/routeParams';
import { type Translate, useTranslation } from '@/ui/language';
import { ScreenWrapper } from '@/ui/layout/ScreenWrapper';
import { useAppSafeAreaInsets } from '@/ui/layout/safeArea';
import { type ChatRoomId, isGuildRoom, isMarketRoom, isSocialPostRoom, isSupportRoom } from './chatRooms';
import { useChatStore } from './chatStore';
import { ChatRoom } from './room/ChatRoom';

function titleOf(roomId: ChatRoomId, t: Translate): string {
  if (isMarketRoom(roomId)) return t('chat.title.market', 'Trader talk');
  if (isSocialPostRoom(roomId)) return t('chat.title.post', 'Discussion');
  if (isGuildRoom(roomId)) return t('chat.title.guild', 'Clan chat');
  if (isSupportRoom(roomId)) return t('chat.title.support', 'Support');
  return t('chat.title.global', 'Chat');
}

const POLYMARKET_ROOM = /^market:polymarket:(.+)$/s;

/** A chat room on a screen of its own. */
export function ChatRoomScreen() {
  const { t } = useTranslation();
  const { bottom } = useAppSafeAreaInsets();
  const roomId = firstParam(useLocalSearchParams<{ roomId?: RouteParam }>().roomId);
  const viewerCount = useChatStore(({ rooms }) => rooms[roomId]?.viewerCount ?? 0);
  const [, market = ''] = POLYMARKET_ROOM.exec(roomId) ?? [];
  const event = useQuery({ ...unifiedEventQueryOptions(market), enabled: market !== '' }).data;
  // Of a private conversation it says nothing.
  const viewers =
    viewerCount > 0 &&
    !isSupportRoom(roomId) &&
    t('chat.room.viewers', {
      count: viewerCount,
      defaultValue_one: '{{count}} here',
      defaultValue_other: '{{count}} here',
    });
  return (
    <ScreenWrapper safeAreaEdges={['top', 'left', 'right']} atmosphere={false} testID="chat.screen">
      <SmoothScreenHeader
        titleAlign="left"
        title={titleOf(roomId, t)}
        subtitle={[viewers, event?.title].filter(Boolean).join(' · ')}
        backButton={{ onPress: () => goBack() }}
      />
      <ChatRoom roomId={roomId} inset={bottom} />
    </ScreenWrapper>
  );
}
