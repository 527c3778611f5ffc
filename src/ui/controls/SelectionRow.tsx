import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { NativeIcon } from './NativeIcon';

interface SelectionRowProps {
  leftContent?: ReactNode;
  title: string;
  subtitle?: string;
  /** Spoken in place of the title. */
  accessibilityLabel?: string;
  /** Stands in place of the mark that shows the choice. */
  rightIcon?: ReactNode;
  /** Without it the row is a plain button. */
  selected?: boolean;
  /** Whether one row of the list can be chosen, or several. */
  selectionMode?: 'single' | 'multiple';
  disabled?: boolean;
  onPress: () => void;
  testID?: string;
  style?: StyleProp<ViewStyle>;
}

/** One row of a list to choose from. */
export function SelectionRow({
  leftContent,
  title,
  subtitle,
  accessibilityLabel = title,
  rightIcon,
  selected,
  selectionMode = 'single',
  disabled = false,
  onPress,
  testID,
  style,
}: SelectionRowProps) {
  const choice = selectionMode === 'multiple' ? 'checkbox' : 'radio';
  return (
    <MotionPressable
      feedback="row"
      accessibilityRole={selected === undefined ? 'button' : choice}
      accessibilityLabel={accessibilityLabel}
      accessibilityHint={subtitle}
      accessibilityState={selected === undefined ? undefined : { checked: selected }}
      disabled={disabled}
      onPress={onPress}
      testID={testID}
      style={[selectionRowStyles.row, style]}
    >
      <View style={selectionRowStyles.left}>
        {leftContent}
        <View style={selectionRowStyles.texts}>
          <Text variant="body" fontWeight="semiBold">
            {title}
          </Text>
          {subtitle ? <Text variant="caption">{subtitle}</Text> : null}
        </View>
      </View>
      {rightIcon ?? (selected === undefined ? null : <Mark selected={selected} />)}
    </MotionPressable>
  );
}

function Mark({ selected }: { selected: boolean }) {
  const { colors } = useUnistyles().theme;
  return selected ? (
    <NativeIcon name="checkmark-circle" sf="checkmark.circle.fill" size={22} color={colors.primary} />
  ) : (
    <NativeIcon name="ellipse-outline" sf="circle" size={22} color={colors.secondaryText} />
  );
}

export const selectionRowStyles = StyleSheet.create((theme) => ({
  row: {
    minHeight: theme.layout.rowMinHeight,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: responsiveSize(12),
    paddingVertical: responsiveSize(12),
  },
  left: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: responsiveSize(12) },
  texts: { flex: 1, gap: responsiveSize(2) },
}));
