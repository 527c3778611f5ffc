import { type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { Text } from '@/ui/text/Text';

export type DecayStatus = 'IMPROVING' | 'STABLE' | 'WARNING' | 'DECAYING' | 'INSUFFICIENT_DATA';

export interface DecayStatusIndicatorProps {
  /** As the analytics service sends it. Too little data, or a status that it adds later, shows nothing. */
  status: DecayStatus;
  /** A glyph and a dot without the label, which is still spoken. */
  compact?: boolean;
  style?: StyleProp<ViewStyle>;
  testID?: string;
}

/** Whether a trader's results are getting better or worse. */
export function DecayStatusIndicator({ status, compact = false, style, testID }: DecayStatusIndicatorProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const looks = new Map<string, { label: string; glyph: string; color: string }>([
    ['IMPROVING', { label: t('trader.trend.improving', 'Improving'), glyph: 'arrow-up', color: colors.up }],
    ['STABLE', { label: t('trader.trend.stable', 'Stable'), glyph: 'remove', color: colors.secondaryText }],
    [
      'WARNING',
      { label: t('trader.trend.warning', 'Warning'), glyph: 'alert-circle', color: colors.warning },
    ],
    ['DECAYING', { label: t('trader.trend.decaying', 'Decaying'), glyph: 'arrow-down', color: colors.down }],
  ]);
  const look = looks.get(status);
  if (!look) return null;
  const { label, glyph, color } = look;
  return (
    <View
      accessible
      accessibilityRole="text"
      accessibilityLabel={t('trader.trend.spoken', 'Performance trend: {{label}}', { label })}
      testID={testID}
      style={[styles.indicator, compact && styles.compact, style]}
    >
      <NativeIcon name={glyph} size={responsiveSize(compact ? 14 : 16)} color={color} />
      {compact ? (
        <View style={[styles.dot, { backgroundColor: color }]} />
      ) : (
        <Text style={[styles.label, { color }]}>{label}</Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  indicator: { flexDirection: 'row', alignItems: 'center', gap: responsiveSize(6) },
  compact: { gap: responsiveSize(4) },
  dot: { width: responsiveSize(6), height: responsiveSize(6), borderRadius: responsiveSize(3) },
  label: { fontSize: responsiveSize(12), fontFamily: theme.fonts.semiBold },
}));
