import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';

/** A few words that lead to more. */
export function LinkAction({ label, onPress, testID }: { label: string; onPress(): void; testID: string }) {
  const { colors } = useUnistyles().theme;
  return (
    <MotionPressable role="button" hitSlop={6} onPress={() => onPress()} testID={testID} style={styles.link}>
      <Text variant="caption" fontWeight="semiBold" color="primary">
        {label}
      </Text>
      <NativeIcon name="chevron-forward" size={14} color={colors.typography} />
    </MotionPressable>
  );
}

const styles = StyleSheet.create({
  link: { flexDirection: 'row', alignItems: 'center', alignSelf: 'flex-start', gap: 2, minHeight: 32 },
});
