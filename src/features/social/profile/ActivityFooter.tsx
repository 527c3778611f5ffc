import { ActivityIndicator, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { MarketFeedNotice } from '@/features/discovery/list/MarketFeedNotice';
import { EmptyState } from '@/ui/feedback/EmptyState';
import { useTranslation } from '@/ui/language';
import { Shimmer } from '@/ui/motion/Shimmer';
import type { ProfilePage } from './useProfilePage';

/** Below the trades, or in their place. */
export function ActivityFooter({
  feed,
  hasPosts,
  filter,
}: Pick<ProfilePage, 'feed' | 'hasPosts' | 'filter'>) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  if (feed.isLoading) {
    return (
      <View style={styles.rows} testID="social.profile.activity.loading">
        {[0, 1, 2].map((row) => (
          <View key={row} style={styles.row}>
            <Shimmer width={40} height={40} borderRadius={8} />
            <View style={styles.lines}>
              <Shimmer width="70%" height={15} />
              <Shimmer width="45%" height={11} />
            </View>
          </View>
        ))}
      </View>
    );
  }
  if (feed.isFetchingNextPage) return <ActivityIndicator color={colors.secondaryText} style={styles.rows} />;
  const hasStopped = feed.isError || feed.isPaused;
  if (hasStopped && (feed.posts.length === 0 || feed.isFetchNextPageError)) {
    return (
      <View style={styles.rows}>
        <MarketFeedNotice
          message={t('social.profile.activity.failed', 'Trades could not be loaded.')}
          onRetry={() => void (feed.isFetchNextPageError ? feed.fetchNextPage() : feed.refetch())}
          testID="social.profile.activity.error"
        />
      </View>
    );
  }
  if (hasPosts) return null;
  if (feed.hasNextPage) {
    return (
      <EmptyState
        animated={false}
        icon="funnel-outline"
        title={t('social.profile.activity.noneYet', 'Nothing of this kind lately')}
        subtitle={t('social.profile.activity.noneYetLine', 'There are older trades to look through.')}
        primaryAction={{
          label: t('social.profile.activity.older', 'Look further back'),
          onPress: () => void feed.fetchNextPage(),
        }}
        testID="social.profile.activity.noneYet"
      />
    );
  }
  return (
    <EmptyState
      animated={false}
      icon="receipt-outline"
      title={
        filter === 'All'
          ? t('social.profile.activity.empty', 'No public trades yet')
          : t('social.profile.activity.noMatch', 'No trades of this kind')
      }
      subtitle={t('social.profile.activity.emptyLine', 'What they share will appear here.')}
      testID="social.profile.activity.empty"
    />
  );
}

const styles = StyleSheet.create((theme) => ({
  rows: { gap: theme.spacing.lg, padding: theme.layout.pageGutter },
  row: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.md },
  lines: { flex: 1, gap: theme.spacing.sm },
}));
