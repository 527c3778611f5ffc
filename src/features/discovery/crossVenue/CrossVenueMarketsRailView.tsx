import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { PlatformBadge } from '@/features/portfolio/PlatformBadge';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Shimmer } from '@/ui/motion/Shimmer';
import { Text } from '@/ui/text/Text';
import type { CrossVenueCluster } from './clusterRecords';
import { type RailState, summarizeCluster } from './railRules';

export interface CrossVenueMarketsRailViewProps {
  state: RailState;
  clusters: readonly CrossVenueCluster[];
  onOpen: (clusterId: string) => void;
  onRetry: () => void;
}

/** The matches of two venues as cards. It speaks English only. */
export function CrossVenueMarketsRailView(rail: CrossVenueMarketsRailViewProps) {
  if (rail.state === 'empty') return null;
  return (
    <View style={styles.rail} testID="cross-venue.rail">
      <View>
        <View style={styles.header}>
          <Text variant="h3" fontWeight="bold" accessibilityRole="header" style={styles.rest}>
            Across venues
          </Text>
          <View
            accessible
            accessibilityRole="image"
            accessibilityLabel="Polymarket and Hyperliquid"
            style={styles.venues}
          >
            <PlatformBadge platform="polymarket" variant="logo" size="medium" />
            <PlatformBadge platform="hyperliquid" variant="logo" size="medium" />
          </View>
        </View>
        <Text variant="caption" color="secondary">
          Compare matched events before choosing where to trade
        </Text>
      </View>
      <RailBody {...rail} />
    </View>
  );
}

function RailBody({ state, clusters, onOpen, onRetry }: CrossVenueMarketsRailViewProps) {
  const { colors } = useUnistyles().theme;
  if (state === 'loading') {
    return (
      <View style={[styles.card, styles.wide]} testID="cross-venue.loading">
        <Shimmer width="82%" height={18} />
        <Shimmer width="48%" height={14} />
      </View>
    );
  }
  if (state === 'error') {
    return (
      <MotionPressable
        feedback="card"
        accessibilityRole="button"
        accessibilityLabel="Retry venue matches"
        onPress={onRetry}
        style={[styles.card, styles.wide, styles.retry]}
        testID="cross-venue.retry"
      >
        <NativeIcon name="refresh" sf="arrow.clockwise" size={20} color={colors.secondaryText} />
        <Text variant="bodySmall" color="secondary" style={styles.rest}>
          Venue matches didn’t load. Tap to retry.
        </Text>
      </MotionPressable>
    );
  }
  return (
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
  );
}

function ClusterCard({ cluster, onPress }: { cluster: CrossVenueCluster; onPress: () => void }) {
  const { colors } = useUnistyles().theme;
  const summary = summarizeCluster(cluster);
  return (
    <MotionPressable
      feedback="card"
      accessibilityRole="button"
      accessibilityLabel={`${cluster.title}. ${summary}. Compare across Polymarket and Hyperliquid`}
      onPress={onPress}
      style={styles.card}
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
        <Text variant="caption" color="secondary" numberOfLines={1} style={styles.rest}>
          {summary}
        </Text>
      </View>
    </MotionPressable>
  );
}

const row = { flexDirection: 'row', alignItems: 'center' } as const;

const styles = StyleSheet.create((theme) => ({
  rail: { gap: theme.spacing.md },
  header: { ...row, gap: theme.spacing.md },
  rest: { flex: 1 },
  venues: { ...row, gap: theme.spacing.xs },
  scroller: { marginHorizontal: -theme.layout.pageGutter },
  cards: { gap: theme.spacing.md, paddingHorizontal: theme.layout.pageGutter },
  card: {
    width: responsiveSize(260),
    minHeight: responsiveSize(150),
    gap: theme.spacing.md,
    padding: theme.layout.cardPadding,
    borderRadius: theme.layout.cardRadius,
    borderCurve: 'continuous',
    backgroundColor: theme.semanticColors.surface.group,
  },
  wide: { width: '100%' },
  retry: { ...row, justifyContent: 'center' },
  row: { ...row, gap: theme.spacing.xs },
  title: { flex: 1 },
}));
