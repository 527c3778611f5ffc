import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';

export interface DetailRowProps {
  icon: string;
  iconColor?: string;
  label: string;
  /** What a press does, where the label doesn't say it. */
  actionLabel?: string;
  onPress?: () => void;
  chevron?: boolean;
  testID?: string;
}

/** One more thing about a position, and the way to it. */
export function DetailRow({
  icon,
  iconColor,
  label,
  actionLabel,
  onPress,
  chevron = false,
  testID,
}: DetailRowProps) {
  const { colors } = useUnistyles().theme;
  return (
    <MotionPressable
      feedback="row"
      accessibilityRole={onPress ? 'button' : undefined}
      accessibilityLabel={actionLabel ? `${label}. ${actionLabel}` : label}
      disabled={!onPress}
      onPress={onPress}
      testID={testID}
      style={styles.row}
    >
      <NativeIcon name={icon} size={16} color={iconColor ?? colors.secondaryText} />
      <Text variant="caption" color="primary" numberOfLines={2} style={styles.label}>
        {label}
      </Text>
      {actionLabel && (
        <Text variant="caption" color="primary" fontWeight="semiBold">
          {actionLabel}
        </Text>
      )}
      {chevron && <NativeIcon name="chevron-forward" size={14} color={colors.tertiaryText} />}
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: { minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: theme.spacing.md },
  label: { flex: 1 },
}));
