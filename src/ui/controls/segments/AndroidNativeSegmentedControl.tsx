import { type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { type NativeSegmentColoring, nativeSegmentColors } from './nativeSegmentColors';
import type { SegmentedOption } from './SegmentedControlItem';

export interface AndroidNativeSegmentedControlProps<Value extends string> extends NativeSegmentColoring {
  options: readonly SegmentedOption<Value>[];
  value: Value;
  /** Called for every press of an enabled segment, the selected one included. */
  onValueChange: (value: Value) => void;
  disabled?: boolean;
  height?: number;
  style?: StyleProp<ViewStyle>;
  accessibilityLabel?: string;
  testID?: string;
}

/** The single-choice row of Android's Material 3, drawn in the same form and colours where the platform has none. */
export function AndroidNativeSegmentedControl<Value extends string>({
  options,
  value,
  onValueChange,
  disabled = false,
  height,
  style,
  accessibilityLabel,
  testID,
  ...coloring
}: AndroidNativeSegmentedControlProps<Value>) {
  const { theme } = useUnistyles();
  const colors = nativeSegmentColors(theme, coloring);
  return (
    <View
      accessibilityRole="radiogroup"
      accessibilityLabel={accessibilityLabel}
      testID={testID}
      style={[styles.row, height !== undefined && { height }, style]}
    >
      {options.map((option, index) => {
        const isSelected = option.value === value;
        const isDisabled = disabled || option.disabled === true;
        const fill = isSelected ? colors.activeContainerColor : colors.inactiveContainerColor;
        const border = isSelected && !isDisabled ? colors.activeBorderColor : colors.inactiveBorderColor;
        const content = isSelected ? colors.activeContentColor : colors.inactiveContentColor;
        return (
          <MotionPressable
            key={option.value}
            feedback="row"
            accessibilityRole="radio"
            accessibilityLabel={option.label}
            accessibilityState={{ checked: isSelected }}
            disabled={isDisabled}
            onPress={() => onValueChange(option.value)}
            testID={option.testID}
            style={[
              styles.segment,
              { backgroundColor: fill, borderColor: border },
              index === 0 && styles.first,
              index === options.length - 1 && styles.last,
            ]}
          >
            <Text
              numberOfLines={1}
              fontWeight="semiBold"
              style={[styles.label, { color: isDisabled ? colors.disabledActiveContentColor : content }]}
            >
              {option.label}
            </Text>
          </MotionPressable>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: { flexDirection: 'row', alignItems: 'stretch', minHeight: theme.layout.controlMinHeight },
  segment: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: theme.spacing.sm,
    borderWidth: 1,
    // Neighbours share one line.
    marginLeft: -1,
  },
  first: { marginLeft: 0, borderTopLeftRadius: theme.radius.full, borderBottomLeftRadius: theme.radius.full },
  last: { borderTopRightRadius: theme.radius.full, borderBottomRightRadius: theme.radius.full },
  label: { fontSize: responsiveSize(12), lineHeight: responsiveSize(16), letterSpacing: 0 },
}));
