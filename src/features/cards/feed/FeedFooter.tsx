import { ActivityIndicator, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useTranslation } from '@/ui/language';
import { RetryNotice } from '@/ui/lists/RetryNotice';

/** The end of what is loaded: more is on its way, or could not be loaded. */
export function FeedFooter({
  isLoadingMore,
  hasFailed,
  onRetry,
}: {
  isLoadingMore: boolean;
  hasFailed: boolean;
  onRetry: () => void;
}) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  return (
    <View style={styles.footer}>
      {isLoadingMore ? (
        <ActivityIndicator
          color={colors.primary}
          accessibilityLabel={t('prediction.discovery.loadingMore', 'Loading more markets')}
        />
      ) : hasFailed ? (
        <RetryNotice
          message={t('prediction.discovery.feed.moreError', 'More markets could not be loaded.')}
          onRetry={onRetry}
          testID="prediction.marketFeed.more-error"
        />
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  /** As tall as what it can hold, so that nothing moves when that comes and goes. */
  footer: { minHeight: 64, justifyContent: 'center', paddingHorizontal: theme.layout.pageGutter },
}));
