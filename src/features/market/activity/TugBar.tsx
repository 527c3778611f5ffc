import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { clamp } from '@/core/markets/numbers';
import { isFiniteNumber } from '@/core/records';
import { MarketSplitBar } from '@/features/cards/outcomes/MarketSplitBar';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';

interface TugBarProps {
  leftLabel: string;
  rightLabel: string;
  /** 0 to 1. Without a number nothing is drawn. */
  leftShare: number | undefined;
  leftColor?: string;
  rightColor?: string;
  height?: number;
  gap?: number;
  showPercent?: boolean;
  testID?: string;
}

/** How something is split between two opposing sides. The percentages always add up to 100. */
export function TugBar({
  leftLabel,
  rightLabel,
  leftShare,
  leftColor,
  rightColor,
  height = 8,
  gap = 4,
  showPercent = true,
  testID,
}: TugBarProps) {
  const { colors } = useUnistyles().theme;
  if (!isFiniteNumber(leftShare)) return null;
  const weight = clamp(leftShare, 0, 1);
  const percent = Math.round(weight * 100);
  const left = { key: 'left', weight, color: leftColor ?? colors.up };
  const right = { key: 'right', weight: 1 - weight, color: rightColor ?? colors.down };
  const legend = ({ key, color }: typeof left, text: string) => (
    <Text
      variant="small"
      fontWeight="bold"
      align={key === 'right' ? 'right' : undefined}
      numberOfLines={1}
      testID={testID && `${testID}.${key}`}
      style={[styles.end, { color }]}
    >
      {text}
    </Text>
  );
  return (
    <View
      accessible
      accessibilityRole="image"
      accessibilityLabel={`${leftLabel} ${percent}%, ${rightLabel} ${100 - percent}%`}
      testID={testID}
      style={styles.column}
    >
      <View style={styles.legend}>
        {legend(left, showPercent ? `${leftLabel} ${percent}%` : leftLabel)}
        {legend(right, showPercent ? `${100 - percent}% ${rightLabel}` : rightLabel)}
      </View>
      <MarketSplitBar segments={[left, right]} height={height} gap={gap} testID={testID && `${testID}.bar`} />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  column: { alignSelf: 'stretch', gap: theme.spacing.sm },
  legend: { flexDirection: 'row', justifyContent: 'space-between', gap: theme.spacing.sm },
  end: { flexShrink: 1, ...tabularFigures },
}));
