import { type LayoutChangeEvent, View } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import { type IconFamily, NativeIcon } from '@/ui/controls/NativeIcon';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { type SegmentedLook, segmentedControlStyles as styles } from './segmentedControlStyles';

export interface SegmentedOption<Value extends string = string> {
  label: string;
  value: Value;
  testID?: string;
  disabled?: boolean;
  icon?: string;
  iconFamily?: IconFamily;
  sf?: string;
  /** A number beside the label. */
  count?: number;
}

interface SegmentedControlItemProps {
  option: SegmentedOption;
  isSelected: boolean;
  look: SegmentedLook;
  isSmall: boolean;
  fitContent: boolean;
  primaryHighlight: boolean;
  onPress: () => void;
  onLayout: (event: LayoutChangeEvent) => void;
}

export function SegmentedControlItem({
  option,
  isSelected,
  look,
  isSmall,
  fitContent,
  primaryHighlight,
  onPress,
  onLayout,
}: SegmentedControlItemProps) {
  const { colors } = useUnistyles().theme;
  const isSwitchboard = look === 'switchboard';
  const isOnPrimary = isSelected && primaryHighlight;
  return (
    <MotionPressable
      feedback="row"
      accessibilityRole="tab"
      accessibilityLabel={option.count === undefined ? option.label : `${option.label}, ${option.count}`}
      accessibilityState={{ selected: isSelected }}
      disabled={option.disabled}
      onPress={onPress}
      onLayout={onLayout}
      testID={option.testID}
      style={[
        styles.segment,
        isSwitchboard && styles.segmentSwitchboard,
        fitContent && styles.segmentFitContent,
        fitContent && isSwitchboard && styles.segmentFitContentSwitchboard,
      ]}
    >
      <View style={styles.content}>
        {option.icon && (
          <NativeIcon
            name={option.icon}
            family={option.iconFamily}
            sf={option.sf}
            size={responsiveSize(isSmall ? 14 : 16)}
            color={isOnPrimary ? colors.primaryContent : colors.typography}
            style={styles.icon}
          />
        )}
        <Text
          variant={isSmall ? 'caption' : 'bodySmall'}
          // The heavier word tells the choice where the two greys lie close together.
          fontWeight={isSelected || fitContent ? 'bold' : 'medium'}
          numberOfLines={1}
          style={[
            styles.label,
            isSwitchboard && styles.labelSwitchboard,
            isOnPrimary && styles.labelOnPrimary,
          ]}
        >
          {option.label}
        </Text>
        {option.count !== undefined && (
          <View
            style={[styles.count, isSelected && styles.countSelected, isOnPrimary && styles.countOnPrimary]}
          >
            <Text
              allowFontScaling={false}
              style={[
                styles.countText,
                isSelected && styles.countTextSelected,
                isOnPrimary && styles.countTextOnPrimary,
              ]}
            >
              {option.count}
            </Text>
          </View>
        )}
      </View>
    </MotionPressable>
  );
}
