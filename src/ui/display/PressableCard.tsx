import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Surface, type SurfaceProps } from './Surface';

interface PressableCardProps extends SurfaceProps {
  onPress: () => void;
}

/**
 * A card that opens wherever it is pressed, beside the controls on it. Screen readers and keyboards need a link inside
 * that does the same: a control cannot hold others.
 */
export function PressableCard({ onPress, testID, ...surface }: PressableCardProps) {
  return (
    <MotionPressable feedback="card" accessible={false} tabIndex={-1} onPress={onPress} testID={testID}>
      <Surface {...surface} />
    </MotionPressable>
  );
}
