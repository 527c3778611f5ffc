import { ActivityIndicator, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { MarketFeedNotice } from '@/features/discovery/list/MarketFeedNotice';
import { useTranslation } from '@/ui/language';

interface MoreRowsProps {
  isLoadingMore: boolean;
  hasFailedToGoOn: boolean;
  loadMore: () => void;
}

/** Under the last row: more is on its way, or could not be loaded. */
export function MoreRows({ isLoadingMore, hasFailedToGoOn, loadMore }: MoreRowsProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  return (
    <View style={styles.more}>
      {isLoadingMore ? (
        <ActivityIndicator
          color={colors.secondaryText}
          accessibilityLabel={t('social.feed.loadingMore', 'Loading more posts')}
        />
      ) : (
        hasFailedToGoOn && (
          <MarketFeedNotice
            message={t('social.feed.moreFailed', 'More posts could not be loaded.')}
            onRetry={loadMore}
            testID="social.feed.more.error"
          />
        )
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  /** As tall as what it can hold, so that nothing moves when that comes and goes. */
  more: { minHeight: 64, justifyContent: 'center', paddingHorizontal: theme.layout.pageGutter },
}));
