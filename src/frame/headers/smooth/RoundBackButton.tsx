import type { Href } from 'expo-router';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { goBack } from '@/frame/goBack';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { MotionPressable } from '@/ui/motion/MotionPressable';

interface RoundBackButtonProps {
  label: string;
  /** Where it leads when this screen is the first one. */
  home: string;
  testID: string;
}

/** The way back from a screen with a `SmoothScreenHeader`, for its left slot. */
export function RoundBackButton({ label, home, testID }: RoundBackButtonProps) {
  const { colors } = useUnistyles().theme;
  return (
    <MotionPressable
      accessibilityRole="button"
      accessibilityLabel={label}
      hitSlop={6}
      onPress={() => goBack(home as Href)}
      style={styles.button}
      testID={testID}
    >
      <NativeIcon name="chevron-back" size={responsiveSize(27)} color={colors.typography} />
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  button: {
    width: responsiveSize(42),
    height: responsiveSize(42),
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.full,
    borderWidth: 1,
    borderColor: theme.colors.glassBorder,
    backgroundColor: theme.semanticColors.surface.raised,
  },
}));
