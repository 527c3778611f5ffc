import { ActivityIndicator } from 'react-native';
import { EmptyState } from '@/ui/feedback/EmptyState';
import { LoadFailure } from '@/ui/feedback/LoadFailure';
import { useTranslation } from '@/ui/language';
import type { ChatColors } from '../chatColors';
import { buildSupportRoomId, type ChatRoomId } from '../chatRooms';
import { SupportWelcome } from './SupportWelcome';
import type { ChatRoomView } from './useChatRoom';

interface EmptyRoomProps {
  roomId: ChatRoomId;
  selfUserId: string | null;
  room: ChatRoomView;
  title?: string;
  subtitle?: string;
  canWrite: boolean;
  /** The keyboard is up. */
  isShort: boolean;
  onSelectTopic: (text: string) => void;
  colors: ChatColors;
}

/** What a room shows in place of messages: that they are loading, could not be loaded, or that nobody has written yet. */
export function EmptyRoom({
  roomId,
  selfUserId,
  room,
  title,
  subtitle,
  canWrite,
  isShort,
  onSelectTopic,
  colors,
}: EmptyRoomProps) {
  const { t } = useTranslation();
  if (room.loading) return <ActivityIndicator color={colors.textDim} style={{ margin: 48 }} />;
  if (room.room?.lastError) {
    return (
      <LoadFailure
        title={t('chat.room.failed', 'Messages couldn’t be loaded')}
        onRetry={() => void room.retry()}
        testID="chat.room.failed"
      />
    );
  }
  if (selfUserId !== null && roomId === buildSupportRoomId(selfUserId)) {
    return (
      <SupportWelcome colors={colors} disabled={!canWrite} compact={isShort} onSelectTopic={onSelectTopic} />
    );
  }
  return (
    <EmptyState
      icon="chatbubbles-outline"
      animated={false}
      title={title ?? t('chat.room.empty', 'No messages yet')}
      subtitle={subtitle ?? t('chat.room.emptyHint', 'Be the first to write.')}
      testID="chat.room.empty"
    />
  );
}
