import Animated from 'react-native-reanimated';
import { useUnistyles } from 'react-native-unistyles';
import { blinking, useEndless } from '@/ui/motion/endless';
import { NUVRA_RADIUS } from '@/ui/theme/tokens';

const BLINK = blinking(0.12, 920);

/** The blinking bar beside an amount that is being typed. */
export function AmountCaret({
  height = 34,
  width = 3,
  color,
}: {
  height?: number;
  width?: number;
  color?: string;
}) {
  const { theme } = useUnistyles();
  const blink = useEndless(BLINK, true);
  return (
    <Animated.View
      aria-hidden
      style={[
        { height, width, borderRadius: NUVRA_RADIUS.full, backgroundColor: color ?? theme.colors.primary },
        blink,
      ]}
    />
  );
}
