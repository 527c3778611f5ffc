import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';

interface SendOptionRowProps {
  title: string;
  description?: string;
  /** A word on a pill beside the title. */
  badge?: string;
  /** An icon or a logo. */
  leading?: ReactNode;
  selected?: boolean;
  /** For a row that leads on to more. */
  showChevron?: boolean;
  disabled?: boolean;
  onPress?: () => void;
  testID?: string;
}

/** One choice in a sheet of the send flow. */
export function SendOptionRow({
  title,
  description,
  badge,
  leading,
  selected = false,
  showChevron = false,
  disabled = false,
  onPress,
  testID,
}: SendOptionRowProps) {
  const { colors } = useUnistyles().theme;
  return (
    <MotionPressable
      feedback="row"
      accessibilityRole={onPress && 'button'}
      accessibilityLabel={description ? `${title}. ${description}` : title}
      accessibilityState={{ selected }}
      disabled={disabled || !onPress}
      onPress={onPress}
      testID={testID}
      style={[styles.row, selected && styles.selected]}
    >
      {leading ? <View style={styles.leading}>{leading}</View> : null}
      <View style={styles.texts}>
        <View style={styles.titleLine}>
          <Text variant="body" fontWeight="semiBold">
            {title}
          </Text>
          {badge ? (
            <View style={styles.badge}>
              <Text variant="small" fontWeight="semiBold">
                {badge}
              </Text>
            </View>
          ) : null}
        </View>
        {description ? (
          <Text variant="caption" color="secondary">
            {description}
          </Text>
        ) : null}
      </View>
      {selected ? (
        <NativeIcon name="checkmark-circle" size={22} color={colors.typography} />
      ) : (
        showChevron && <NativeIcon name="chevron-forward" size={18} color={colors.secondaryText} />
      )}
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    minHeight: theme.layout.rowMinHeight,
    padding: theme.spacing.md,
    borderWidth: 1,
    borderColor: 'transparent',
    borderRadius: theme.radius.lg,
    borderCurve: 'continuous',
  },
  selected: { borderColor: theme.semanticColors.separator.strong, backgroundColor: theme.colors.surface2 },
  leading: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.full,
    backgroundColor: theme.colors.surface2,
  },
  texts: { flex: 1, minWidth: 0, gap: 2 },
  titleLine: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: theme.spacing.sm },
  badge: {
    paddingHorizontal: theme.spacing.sm,
    paddingVertical: 2,
    borderRadius: theme.radius.full,
    backgroundColor: theme.colors.surface2,
  },
}));
