import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';

interface FactRowProps {
  label: string;
  value: string;
  /** Makes the row a link. */
  onPress?: () => void;
  divider?: boolean;
  testID?: string;
}

/** One fact of a market: what it is at the left, its value at the right. */
export function FactRow({ label, value, onPress, divider = false, testID }: FactRowProps) {
  const { colors } = useUnistyles().theme;
  const content = (
    <View style={[styles.row, divider && styles.divider]} testID={onPress ? undefined : testID}>
      <Text variant="caption" color="tertiary" style={styles.label}>
        {label}
      </Text>
      <View style={styles.end}>
        <Text
          variant="caption"
          color="primary"
          fontWeight="semiBold"
          align="right"
          numberOfLines={2}
          testID={testID && `${testID}.value`}
          style={styles.value}
        >
          {value}
        </Text>
        {onPress && <NativeIcon name="open-outline" size={14} color={colors.secondaryText} />}
      </View>
    </View>
  );
  if (!onPress) return content;
  return (
    <MotionPressable
      feedback="row"
      accessibilityRole="link"
      accessibilityLabel={`${label}, ${value}`}
      onPress={onPress}
      testID={testID}
    >
      {content}
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: {
    minHeight: 40,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: theme.spacing.md,
    paddingVertical: theme.spacing.xs,
  },
  divider: { borderBottomWidth: 0.5, borderBottomColor: theme.semanticColors.separator.subtle },
  label: { flexShrink: 1 },
  end: { maxWidth: '70%', flexDirection: 'row', alignItems: 'center', gap: theme.spacing.xs },
  value: { flexShrink: 1, ...tabularFigures },
}));
