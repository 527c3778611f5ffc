import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { PlatformBadge } from '@/features/cards/PlatformBadge';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useIsOnline } from '@/ui/feedback/useIsOnline';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import type { CrossVenueCluster } from './clusterRecords';
import { LoadingRail, RailFrame, railCard } from './RailFrame';
import { type RailState, summarizeCluster } from './railRules';

interface CrossVenueMarketsRailViewProps {
  /** Nobody sees it: nothing moves. */
  isStill?: boolean;
  state: RailState;
  clusters: readonly CrossVenueCluster[];
  onOpen: (clusterId: string) => void;
  onRetry: () => void;
}

/** The matches of two venues as cards. */
export function CrossVenueMarketsRailView({
  isStill,
  state,
  clusters,
  onOpen,
  onRetry,
}: CrossVenueMarketsRailViewProps) {
  if (state === 'empty') return null;
  if (state === 'loading') return <LoadingRail isStill={isStill} />;
  return (
    <RailFrame>
      {state === 'error' ? (
        <RetryCard onPress={onRetry} />
      ) : (
        <ScrollView
          horizontal
          showsHorizontalScrollIndicator={false}
          contentContainerStyle={styles.cards}
          style={styles.scroller}
        >
          {clusters.map((cluster) => (
            <ClusterCard key={cluster.id} cluster={cluster} onPress={() => onOpen(cluster.id)} />
          ))}
        </ScrollView>
      )}
    </RailFrame>
  );
}

function RetryCard({ onPress }: { onPress: () => void }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const isOnline = useIsOnline();
  return (
    <MotionPressable
      feedback="card"
      accessibilityRole="button"
      accessibilityLabel={t('prediction.crossVenue.rail.retry', 'Retry venue matches')}
      onPress={onPress}
      style={[railCard.card, railCard.wide, styles.retry]}
      testID="cross-venue.retry"
    >
      <NativeIcon name="refresh" sf="arrow.clockwise" size={20} color={colors.secondaryText} />
      <Text variant="bodySmall" color="secondary" style={styles.rest}>
        {isOnline
          ? t('prediction.crossVenue.rail.failed', 'Venue matches didn’t load. Tap to retry.')
          : t('prediction.crossVenue.rail.offline', 'You’re offline. Tap to retry.')}
      </Text>
    </MotionPressable>
  );
}

function ClusterCard({ cluster, onPress }: { cluster: CrossVenueCluster; onPress: () => void }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const summary = summarizeCluster(cluster);
  return (
    <MotionPressable
      feedback="card"
      accessibilityRole="button"
      accessibilityLabel={t(
        'prediction.crossVenue.rail.card',
        '{{title}}. {{summary}}. Compare across Polymarket and Hyperliquid',
        { title: cluster.title, summary },
      )}
      onPress={onPress}
      style={railCard.card}
      testID={`cross-venue.card.${cluster.id}`}
    >
      <View style={styles.row}>
        <PlatformBadge platform="polymarket" />
        <Text variant="caption" color="tertiary">
          +
        </Text>
        <PlatformBadge platform="hyperliquid" />
        <View style={styles.rest} />
        <NativeIcon name="chevron-forward" sf="chevron.right" size={16} color={colors.tertiaryText} />
      </View>
      <Text variant="body" fontWeight="semiBold" numberOfLines={3} style={styles.title}>
        {cluster.title}
      </Text>
      <View style={styles.row}>
        <NativeIcon name="git-compare-outline" size={14} color={colors.secondaryText} />
        <Text variant="caption" color="secondary" numberOfLines={2} style={styles.rest}>
          {summary}
        </Text>
      </View>
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  rest: { flex: 1 },
  scroller: { marginHorizontal: -theme.layout.pageGutter },
  cards: { gap: theme.spacing.md, paddingHorizontal: theme.layout.pageGutter },
  retry: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
  row: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.xs },
  title: { flex: 1 },
}));
