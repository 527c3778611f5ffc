import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { PublicRecordMetric } from '@/core/social/records/publicRecord';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import type { AppTheme } from '@/ui/theme/theme';
import { formatMetricValue } from './formatMetric';

interface RecordMetricRowProps {
  metric: PublicRecordMetric;
  observedAt: string;
  isFirst: boolean;
  embedded: boolean;
}

/** One figure of a public record. Where the record stands by itself, what was made in all is its headline. */
export function RecordMetricRow({ metric, observedAt, isFirst, embedded }: RecordMetricRowProps) {
  const { t } = useTranslation();
  const { theme } = useUnistyles();
  const { key, availability, sample } = metric;
  const isHeadline = !embedded && key === 'publicNetPnl';
  const label =
    key === 'publicNetPnl'
      ? t('trader.record.netPnl', 'Net P&L')
      : key === 'publicVolume'
        ? t('trader.record.volume', 'Trading volume')
        : metric.label;
  // A figure that nobody has, or that is still being worked out, may come as a 0.
  const value =
    availability === 'available'
      ? formatMetricValue(metric, observedAt)
      : availability === 'building'
        ? t('trader.record.building', 'Building')
        : t('trader.record.unavailable', 'Unavailable');
  return (
    <View
      accessible
      accessibilityRole="summary"
      accessibilityLabel={`${label} ${value}`}
      testID={`social.record.metric.${key}`}
      style={[styles.row, !isFirst && styles.separated, isHeadline && styles.headline]}
    >
      <View style={!isHeadline && styles.label}>
        <Text
          variant="bodySmall"
          fontWeight={embedded ? 'bold' : isHeadline ? 'semiBold' : 'regular'}
          color={embedded ? 'primary' : 'secondary'}
        >
          {label}
        </Text>
        {(key === 'hitRate' || key === 'calibration') && sample && (
          <Text variant="small" color="secondary">
            {t('trader.record.sample', 'Based on {{calls}} resolved calls', { calls: sample.observed })}
          </Text>
        )}
      </View>
      <Text
        selectable
        variant={isHeadline ? 'balanceBig' : 'bodyLarge'}
        fontWeight={isHeadline || embedded ? 'bold' : 'semiBold'}
        style={[tabularFigures, !isHeadline && styles.value, toneOf(metric, theme)]}
      >
        {value}
      </Text>
    </View>
  );
}

/** Gains and losses have colours; a volume is neither. */
function toneOf({ key, unit, value, availability }: PublicRecordMetric, { colors }: AppTheme) {
  const amount = Number(value);
  if (unit !== 'usd' || key === 'publicVolume' || availability !== 'available' || !amount) return undefined;
  return { color: amount > 0 ? colors.up : colors.down };
}

const styles = StyleSheet.create((theme) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: theme.spacing.md,
    paddingVertical: theme.spacing.md,
  },
  separated: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: theme.colors.border },
  headline: {
    flexDirection: 'column',
    alignItems: 'flex-start',
    justifyContent: 'flex-start',
    gap: theme.spacing.xs,
    paddingBottom: theme.spacing.lg,
  },
  label: { flex: 1, minWidth: 0 },
  value: { maxWidth: '60%', textAlign: 'right' },
}));
