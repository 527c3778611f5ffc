import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';

interface DetailRowProps {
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
  const row = {
    accessibilityLabel: actionLabel ? `${label}. ${actionLabel}` : label,
    style: styles.row,
    testID,
    children: (
      <>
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
      </>
    ),
  };
  // What only tells something must not look like a control that is out of use.
  if (!onPress) return <View accessible {...row} />;
  return <MotionPressable feedback="row" accessibilityRole="button" onPress={onPress} {...row} />;
}

const styles = StyleSheet.create((theme) => ({
  row: { minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: theme.spacing.md },
  label: { flex: 1 },
}));
