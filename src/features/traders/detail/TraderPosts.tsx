import { ActivityIndicator, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useSocialFeed } from '@/features/social/feed/useSocialFeed';
import { SocialProfileActivityRow } from '@/features/social/profile/SocialProfileActivityRow';
import { useTranslation } from '@/ui/language';
import { TraderNothing } from './TraderNothing';

/** What the owner of a wallet publishes in the app. */
export function TraderPosts({ profileId }: { profileId?: string }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { posts, isLoading } = useSocialFeed({
    scope: 'profile',
    profileId,
    enabled: profileId !== undefined,
  });
  if (isLoading) return <ActivityIndicator color={colors.primary} testID="prediction.trader.posts.loading" />;
  if (posts.length > 0) {
    return (
      <View style={styles.posts}>
        {posts.map((post) => (
          <SocialProfileActivityRow key={post.id} post={post} />
        ))}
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
}));
