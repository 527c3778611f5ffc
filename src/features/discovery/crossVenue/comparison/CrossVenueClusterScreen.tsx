import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { getReadState } from '@/core/query/readState';
import { useFeatureFlag, useFeatureFlags } from '@/core/sdk/featureFlags';
import { EmptyState, type EmptyStateProps } from '@/ui/feedback/EmptyState';
import { LoadFailure } from '@/ui/feedback/LoadFailure';
import { useTranslation } from '@/ui/language';
import { Shimmer } from '@/ui/motion/Shimmer';
import { useCrossVenueCluster } from '../clusterQueries';
import { CrossVenueClusterContent } from './CrossVenueClusterContent';

/** One match, or why it can't be shown. */
export function CrossVenueClusterScreen({ clusterId }: { clusterId: string }) {
  const { t } = useTranslation();
  const isOffered = useFeatureFlag('crossVenuePredictionClusters');
  const flags = useFeatureFlags();
  const match = useCrossVenueCluster(clusterId, { enabled: isOffered });
  const { data, isError } = match;
  // A link may open this screen before the backend has said which features are on.
  const read = isOffered ? match : flags;
  if (read.isLoading) return <Placeholder />;
  if (!isOffered && getReadState([flags]) !== 'failed') {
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
      <View style={styles.message}>
        <LoadFailure
          title={t('prediction.crossVenue.failed.title', 'Couldn’t load this match')}
          subtitle={t(
            'prediction.crossVenue.failed.subtitle',
            'The venue comparison may have changed. Try again for the latest version.',
          )}
          onRetry={() => void read.refetch()}
          retry={{ label: t('prediction.crossVenue.failed.retry', 'Retry') }}
        />
      </View>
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
