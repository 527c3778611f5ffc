import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useFeatureFlag, useFeatureFlags } from '@/core/sdk/featureFlags';
import { useCrossVenueCluster } from '@/features/discovery/crossVenue/clusterQueries';
import { EmptyState, type EmptyStateProps } from '@/ui/feedback/EmptyState';
import { useTranslation } from '@/ui/language';
import { Shimmer } from '@/ui/motion/Shimmer';
import { CrossVenueClusterContent } from './CrossVenueClusterContent';

/** One match, or why it can't be shown. */
export function CrossVenueClusterScreen({ clusterId }: { clusterId: string }) {
  const { t } = useTranslation();
  const isOffered = useFeatureFlag('crossVenuePredictionClusters');
  const { isLoading: areFlagsLoading } = useFeatureFlags();
  const { data, isLoading, isError, refetch } = useCrossVenueCluster(clusterId, { enabled: isOffered });
  // A link may open this screen before the backend has said which features are on.
  if (isOffered ? isLoading : areFlagsLoading) return <Placeholder />;
  if (!isOffered) {
    return (
      <Message
        icon="git-compare-outline"
        title={t('prediction.crossVenue.off.title', 'Venue comparison isn’t available')}
        subtitle={t(
          'prediction.crossVenue.off.subtitle',
          'Return to Markets to keep browsing available predictions.',
        )}
      />
    );
  }
  if (isError || !data) {
    return (
      <Message
        icon="cloud-offline-outline"
        title={t('prediction.crossVenue.failed.title', 'Couldn’t load this match')}
        subtitle={t(
          'prediction.crossVenue.failed.subtitle',
          'The venue comparison may have changed. Try again for the latest version.',
        )}
        primaryAction={{
          label: t('prediction.crossVenue.failed.retry', 'Retry'),
          onPress: () => void refetch(),
        }}
      />
    );
  }
  return <CrossVenueClusterContent cluster={data.data} />;
}

function Placeholder() {
  const { cardRadius } = useUnistyles().theme.layout;
  return (
    <View style={styles.placeholder} testID="cross-venue.detail.loading">
      <Shimmer width="75%" height={28} />
      <Shimmer height={140} borderRadius={cardRadius} />
      <Shimmer height={140} borderRadius={cardRadius} />
    </View>
  );
}

function Message(message: EmptyStateProps) {
  return (
    <View style={styles.message}>
      <EmptyState animated={false} size="medium" {...message} />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  placeholder: { gap: theme.spacing.lg, padding: theme.layout.pageGutter },
  message: { flex: 1, justifyContent: 'center' },
}));
