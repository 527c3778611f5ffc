import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';

interface ChoiceRowProps {
  label: string;
  detail: string;
  selected: boolean;
  onPress: () => void;
  testID: string;
}

/** One kind of thesis. */
export function ChoiceRow({ label, detail, selected, onPress, testID }: ChoiceRowProps) {
  const { colors } = useUnistyles().theme;
  return (
    <MotionPressable
      tone="quiet"
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityHint={detail}
      accessibilityState={{ selected }}
      onPress={onPress}
      testID={testID}
      style={styles.row}
    >
      <View style={styles.texts}>
        <Text variant="caption" fontWeight="bold" color="primary">
          {label}
        </Text>
        <Text variant="small" color="secondary">
          {detail}
        </Text>
      </View>
      <NativeIcon
        name={selected ? 'checkmark-circle' : 'ellipse-outline'}
        size={22}
        color={selected ? colors.primary : colors.secondaryText}
      />
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: {
    minHeight: theme.layout.rowMinHeight,
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
  },
  texts: { flex: 1, minWidth: 0, gap: theme.spacing.xs / 2 },
}));
