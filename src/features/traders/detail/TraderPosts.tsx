import { ActivityIndicator, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { getListEnd } from '@/core/query/readState';
import { useSocialFeed } from '@/core/social/useSocialFeed';
import { SocialProfileActivityRow } from '@/features/posts/activity/SocialProfileActivityRow';
import { Button } from '@/ui/controls/Button';
import { useTranslation } from '@/ui/language';
import { RetryNotice } from '@/ui/lists/RetryNotice';
import { readQuery } from '../publicRecord/readQuery';
import { TraderNothing } from './TraderNothing';
import type { useLinkedProfile } from './useLinkedProfile';

/** What the owner of a wallet publishes in the app. */
export function TraderPosts({ linked }: { linked: ReturnType<typeof useLinkedProfile> }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { profileId } = linked;
  const feed = useSocialFeed({ scope: 'profile', profileId, enabled: profileId !== undefined });
  const { posts } = feed;
  // Without the owner nobody knows whose posts to ask for.
  const source = profileId === undefined ? readQuery(linked.query) : readQuery(feed);
  if (source.isLoading) {
    return <ActivityIndicator color={colors.primary} testID="prediction.trader.posts.loading" />;
  }
  if (posts.length === 0 && source.isError) {
    return (
      <RetryNotice
        message={t('social.profile.activity.failed', 'Trades could not be loaded.')}
        onRetry={source.onRetry}
        testID="prediction.trader.posts.error"
      />
    );
  }
  if (posts.length > 0 || feed.hasNextPage) {
    return (
      <View style={styles.posts}>
        {posts.map((post) => (
          <SocialProfileActivityRow key={post.id} post={post} />
        ))}
        <View style={styles.end}>
          {getListEnd(feed) === 'failed' ? (
            <RetryNotice
              message={t('social.feed.moreFailed', 'More posts could not be loaded.')}
              onRetry={() => void feed.fetchNextPage()}
              testID="prediction.trader.posts.more.error"
            />
          ) : (
            feed.hasNextPage && (
              <Button
                variant="secondary"
                size="small"
                loading={feed.isFetchingNextPage}
                onPress={() => void feed.fetchNextPage()}
                testID="prediction.trader.posts.more"
              >
                {t('referrals.earnings.more', 'Show more')}
              </Button>
            )
          )}
        </View>
      </View>
    );
  }
  return (
    <TraderNothing
      icon="chatbubbles-outline"
      title={t('trader.posts.empty', 'No public posts yet')}
      subtitle={
        profileId
          ? t('trader.posts.emptyLine', 'Public trading calls from this profile will appear here.')
          : t(
              'trader.posts.notLinked',
              'Posts become available after this wallet is linked to a public Nuvra profile.',
            )
      }
      testID="prediction.trader.posts.empty"
    />
  );
}

const styles = StyleSheet.create((theme) => ({
  // The rows bring the page's margin.
  posts: { marginHorizontal: -theme.layout.pageGutter },
  end: { padding: theme.layout.pageGutter },
}));
