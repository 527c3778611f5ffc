import { Host, SegmentedButton, SingleChoiceSegmentedButtonRow, Text } from '@expo/ui/jetpack-compose';
import { useUnistyles } from 'react-native-unistyles';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import type { AndroidNativeSegmentedControlProps } from './AndroidNativeSegmentedControl';
import { nativeSegmentColors } from './nativeSegmentColors';

/** Android's own Material 3 single-choice row, hosted inside the view tree. */
export function AndroidNativeSegmentedControl<Value extends string>({
  options,
  value,
  onValueChange,
  disabled = false,
  height,
  style,
  accessibilityLabel: _label,
  testID,
  ...coloring
}: AndroidNativeSegmentedControlProps<Value>) {
  const { theme } = useUnistyles();
  const colors = nativeSegmentColors(theme, coloring);
  return (
    <Host
      // Its type leaves out what every view takes.
      {...{ testID }}
      matchContents={{ vertical: true }}
      seedColor={theme.colors.primary}
      style={[height !== undefined && { height }, style]}
    >
      <SingleChoiceSegmentedButtonRow>
        {options.map((option) => {
          const isEnabled = !disabled && !option.disabled;
          return (
            <SegmentedButton
              key={option.value}
              selected={option.value === value}
              enabled={isEnabled}
              colors={colors}
              onClick={() => {
                if (isEnabled) onValueChange(option.value);
              }}
            >
              <SegmentedButton.Label>
                <Text
                  maxLines={1}
                  overflow="ellipsis"
                  style={{
                    fontSize: responsiveSize(12),
                    lineHeight: responsiveSize(16),
                    fontWeight: '600',
                    letterSpacing: 0,
                  }}
                >
                  {option.label}
                </Text>
              </SegmentedButton.Label>
            </SegmentedButton>
          );
        })}
      </SingleChoiceSegmentedButtonRow>
    </Host>
  );
}
