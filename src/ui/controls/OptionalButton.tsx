import type { ReactNode } from 'react';
import { View } from 'react-native';
import { MotionPressable } from '@/ui/motion/MotionPressable';

interface OptionalButtonProps {
  /** What is spoken for the whole row. */
  label: string;
  /** Spoken only while the row is a button. */
  hint?: string;
  onPress?: () => void;
  testID?: string;
  children: ReactNode;
}

/** A row that is a button when it has a tap. Without one it is a plain view: a disabled pressable would be dimmed. */
export function OptionalButton({ label, hint, onPress, ...rest }: OptionalButtonProps) {
  if (!onPress) return <View accessible role="group" accessibilityLabel={label} {...rest} />;
  return (
    <MotionPressable
      feedback="row"
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityHint={hint}
      onPress={onPress}
      {...rest}
    />
  );
}
