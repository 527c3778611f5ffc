import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';

interface SourceOptionProps {
  icon: string;
  label: string;
  detail: string;
  disabled?: boolean;
  onPress: () => void;
  testID: string;
}

/** One way to bring in an account. */
export function SourceOption({ icon, label, detail, disabled = false, onPress, testID }: SourceOptionProps) {
  const { colors, sizes } = useUnistyles().theme;
  return (
    <MotionPressable
      feedback="row"
      accessibilityRole="button"
      accessibilityLabel={`${label}, ${detail}`}
      disabled={disabled}
      onPress={onPress}
      testID={testID}
      style={styles.option}
    >
      <NativeIcon name={icon} size={sizes.iconLg} color={disabled ? colors.secondaryText : colors.primary} />
      <View style={styles.texts}>
        <Text variant="bodySmall" fontWeight="semiBold">
          {label}
        </Text>
        <Text variant="caption" color="secondary">
          {detail}
        </Text>
      </View>
      <NativeIcon name="chevron-forward" size={sizes.iconSm} color={colors.secondaryText} />
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  option: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.lg,
    padding: theme.spacing.lg,
    borderRadius: theme.radius.xl,
    backgroundColor: theme.semanticColors.surface.interactive,
  },
  texts: { flex: 1, minWidth: 0, gap: 2 },
}));
