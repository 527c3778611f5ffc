import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { getWinColor } from '@/features/positions/chips/scoreboardColors';
import { Card } from '@/ui/display/Card';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import type { CalibrationBucket } from './calibration';

interface CalibrationCardProps {
  buckets: readonly CalibrationBucket[];
  insight?: string;
}

/** How often calls at each price made money, against how often the price said that they would. */
export function CalibrationCard({ buckets, insight }: CalibrationCardProps) {
  const { t } = useTranslation();
  return (
    <Card testID="portfolio.performance.calibration">
      <Text variant="body" fontWeight="semiBold" accessibilityRole="header">
        {t('portfolio.calibration.title', 'Where your edge is')}
      </Text>
      {buckets.map((bucket) => (
        <BucketRow key={bucket.key} bucket={bucket} />
      ))}
      <Text variant="small" color="secondary">
        {t(
          'portfolio.calibration.legend',
          'Bar: share of calls that made money · Tick: win rate the entry price implied',
        )}
      </Text>
      {insight ? (
        <Text variant="caption" testID="portfolio.performance.insight">
          {insight}
        </Text>
      ) : null}
    </Card>
  );
}

function BucketRow({ bucket }: { bucket: CalibrationBucket }) {
  const { theme } = useUnistyles();
  const { key, label, winRate, implied } = bucket;
  const [won, expected] = [winRate, implied].map((share) => `${Math.round(share * 100)}%` as const);
  const color = winRate >= implied ? getWinColor(theme) : theme.colors.down;
  return (
    <View style={styles.row} testID={`portfolio.performance.calibration.${key}`}>
      <Text variant="caption" color="secondary" style={styles.label}>
        {label}
      </Text>
      <View style={styles.track}>
        <View style={[styles.bar, { width: won, backgroundColor: color }]} />
        <View style={[styles.tick, { left: expected }]} />
      </View>
      <Text variant="caption" fontWeight="semiBold" align="right" style={styles.rate}>
        {won}
      </Text>
    </View>
  );
}

const TRACK_HEIGHT = 8;
const TICK = { width: 2, height: 14 };

const styles = StyleSheet.create(({ spacing, colors, semanticColors }) => ({
  row: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  label: { width: 56 },
  track: {
    flex: 1,
    height: TRACK_HEIGHT,
    borderRadius: TRACK_HEIGHT / 2,
    backgroundColor: semanticColors.surface.interactive,
  },
  bar: { height: TRACK_HEIGHT, borderRadius: TRACK_HEIGHT / 2 },
  tick: {
    ...TICK,
    position: 'absolute',
    top: (TRACK_HEIGHT - TICK.height) / 2,
    marginLeft: -TICK.width / 2,
    backgroundColor: colors.typography,
  },
  rate: { width: 40, ...tabularFigures },
}));
