import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';

const SYMBOLS = {
  'chevron-up': 'chevron.up',
  'chevron-down': 'chevron.down',
  'arrow-forward': 'arrow.right',
} as const;

export interface TextActionProps {
  label: string;
  accessibilityLabel: string;
  icon: keyof typeof SYMBOLS;
  iconSize?: number;
  onPress: () => void;
  testID: string;
}

/** A quiet control under a list: more of it, or all of it elsewhere. */
export function TextAction({ label, accessibilityLabel, icon, iconSize = 12, ...control }: TextActionProps) {
  const { text } = useUnistyles().theme.semanticColors;
  return (
    <MotionPressable
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel}
      style={styles.action}
      {...control}
    >
      <Text variant="caption" fontWeight="semiBold" color="secondary">
        {label}
      </Text>
      <NativeIcon sf={SYMBOLS[icon]} name={icon} size={iconSize} color={text.secondary} />
    </MotionPressable>
  );
}

const styles = StyleSheet.create({
  action: { flexDirection: 'row', alignItems: 'center', gap: 6, minHeight: 44 },
});
