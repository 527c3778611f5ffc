import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';

interface MenuRowProps {
  label: string;
  /** A Material Community glyph. */
  icon: string;
  onPress: () => void;
  value?: string;
  showDivider?: boolean;
  disabled?: boolean;
  testID?: string;
}

/** One way on from a list of them. */
export function MenuRow({
  label,
  icon,
  onPress,
  value,
  showDivider = false,
  disabled = false,
  testID,
}: MenuRowProps) {
  const { colors, sizes } = useUnistyles().theme;
  const color = disabled ? 'secondary' : 'primary';
  return (
    <>
      <MotionPressable
        feedback="row"
        accessibilityRole="button"
        accessibilityLabel={label}
        accessibilityValue={value ? { text: value } : undefined}
        disabled={disabled}
        onPress={onPress}
        testID={testID}
        style={styles.row}
      >
        <View style={styles.content}>
          <NativeIcon
            name={icon}
            family="MaterialCommunityIcons"
            size={sizes.iconMd}
            color={disabled ? colors.secondaryText : colors.typography}
          />
          <Text variant="body" fontWeight="medium" color={color} numberOfLines={1} style={styles.label}>
            {label}
          </Text>
          <View style={styles.end}>
            {value ? (
              <Text variant="bodySmall" color="secondary" numberOfLines={1} style={styles.value}>
                {value}
              </Text>
            ) : null}
            <NativeIcon name="chevron-forward" size={sizes.iconSm} color={colors.tertiaryText} />
          </View>
        </View>
      </MotionPressable>
      {showDivider && <View style={styles.divider} />}
    </>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: { minHeight: theme.layout.rowMinHeight, justifyContent: 'center' },
  content: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    paddingHorizontal: theme.layout.cardPadding,
    paddingVertical: theme.spacing.sm,
  },
  label: { flex: 1, minWidth: 0 },
  end: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.xs, maxWidth: '40%' },
  value: { flexShrink: 1, textAlign: 'right' },
  divider: {
    height: theme.border.width,
    marginHorizontal: theme.spacing.xs,
    backgroundColor: theme.border.color,
  },
}));
