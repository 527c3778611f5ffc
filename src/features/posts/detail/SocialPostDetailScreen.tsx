import { useLocalSearchParams } from 'expo-router';
import { useEffect, useRef } from 'react';
import { ActivityIndicator, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { trackSocialDiscussionOpened } from '@/core/analytics';
import { useFreshReads } from '@/core/query/useFreshReads';
import type { SocialPost } from '@/core/social/records/postRecords';
import { isReadAccessRevoked } from '@/core/stores/persistedReadCache';
import { buildSocialPostRoomId } from '@/features/chat/chatRooms';
import { useChatStore } from '@/features/chat/chatStore';
import { ChatRoom } from '@/features/chat/room/ChatRoom';
import { goBack } from '@/frame/goBack';
import { SmoothScreenHeader } from '@/frame/headers/smooth/SmoothScreenHeader';
import { firstParam, type RouteParam, usePageId } from '@/frame/routeParams';
import { openSocialProfile } from '@/frame/routes/socialRoutes';
import { useIsTabActive } from '@/frame/tabs/useIsTabActive';
import { useIsScreenShown } from '@/frame/useIsScreenShown';
import { EmptyState } from '@/ui/feedback/EmptyState';
import { LoadFailure } from '@/ui/feedback/LoadFailure';
import { useTranslation } from '@/ui/language';
import { ScreenWrapper } from '@/ui/layout/ScreenWrapper';
import { useAppSafeAreaInsets } from '@/ui/layout/safeArea';
import { Text } from '@/ui/text/Text';
import { SocialFeedCard } from '../card/SocialFeedCard';
import { useSocialFeedMarket } from '../marketData/useSocialFeedMarket';
import { useSocialPost } from '../useSocialPost';
import { SocialTradeComposerBar } from './SocialTradeComposerBar';
import { useTailFromPost } from './useTailFromPost';

/** A post with what people say about it. */
export function SocialPostDetailScreen() {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { data, error, isLoading, refetch } = useSocialPost(usePageId());
  useFreshReads([['social', 'post']], useIsScreenShown());
  useOpeningReport(data !== undefined);
  return (
    <ScreenWrapper safeAreaEdges={['top', 'left', 'right']} atmosphere={false} testID="social.post.screen">
      <SmoothScreenHeader
        titleAlign="left"
        title={t('social.discussion.title', 'Trade discussion')}
        backButton={{ onPress: () => goBack('/feed') }}
      />
      {data ? (
        <PostDiscussion key={data.post.id} post={data.post} />
      ) : isLoading ? (
        <View style={styles.centered} testID="social.post.loading">
          <ActivityIndicator color={colors.primary} />
        </View>
      ) : (
        <View style={styles.centered} testID="social.post.error">
          {error === null || isReadAccessRevoked(error) ? (
            <EmptyState
              variant="custom"
              useSadEmoji
              title={t('social.discussion.missing.title', 'Post unavailable')}
              subtitle={t(
                'social.discussion.missing.line',
                'This trade may be private or no longer available.',
              )}
              primaryAction={{
                label: t('social.common.retry', 'Try again'),
                variant: 'secondary',
                onPress: () => void refetch(),
              }}
            />
          ) : (
            <LoadFailure
              title={t('social.discussion.missing.title', 'Post unavailable')}
              onRetry={() => void refetch()}
            />
          )}
        </View>
      )}
    </ScreenWrapper>
  );
}

function PostDiscussion({ post }: { post: SocialPost }) {
  const { t } = useTranslation();
  const { bottom } = useAppSafeAreaInsets();
  const live = useSocialFeedMarket(post, useIsTabActive()).post;
  const tail = useTailFromPost(live);
  const roomId = buildSocialPostRoomId(post.id);
  // The post was counted when it was loaded; people may have written since.
  const shownReplies = useChatStore(
    ({ rooms }) =>
      rooms[roomId]?.messages.filter(({ localStatus, state }) => !localStatus && state === 'visible')
        .length ?? 0,
  );
  return (
    <ChatRoom
      roomId={roomId}
      inset={bottom}
      header={
        <View style={styles.head}>
          <SocialFeedCard post={post} compact detailed showActions={false} />
          <Text variant="body" fontWeight="bold" accessibilityRole="header" testID="social.post.replies">
            {t('social.discussion.replies', 'Replies {{number}}', {
              number: Math.max(post.metrics.comments, shownReplies),
            })}
          </Text>
        </View>
      }
      composerHeader={
        <SocialTradeComposerBar
          post={live}
          onTailPress={tail}
          onHistoryPress={() => openSocialProfile(post.author.id, { tab: 'activity', entry: 'feed_post' })}
        />
      }
      emptyTitle={t('social.discussion.empty.title', 'Start the discussion')}
      emptySubtitle={t('social.discussion.empty.line', 'Ask about the thesis or share counter-evidence.')}
      composerPlaceholder={t('social.discussion.placeholder', 'Reply to this trade…')}
    />
  );
}

/** Tells once where the reader came from. */
function useOpeningReport(isOpen: boolean): void {
  const entry = firstParam(useLocalSearchParams<{ entry?: RouteParam }>().entry);
  const isReported = useRef(false);
  useEffect(() => {
    if (!isOpen || isReported.current) return;
    isReported.current = true;
    void trackSocialDiscussionOpened(entry === 'feed_post' ? 'feed_post' : 'unknown');
  }, [isOpen, entry]);
}

const styles = StyleSheet.create((theme) => ({
  centered: { flex: 1, justifyContent: 'center' },
  head: {
    gap: theme.spacing.xl,
    paddingHorizontal: theme.layout.pageGutter,
    paddingTop: theme.spacing.sm,
    paddingBottom: theme.spacing.md,
  },
}));
