import { useEffect } from 'react';
import { View } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useTranslation } from '@/ui/language';
import { useReducedMotionPreference } from '@/ui/motion/reducedMotion';

interface NuvraApertureLoaderProps {
  size?: number;
  /** Milliseconds for one closing and opening; never faster than 800. */
  period?: number;
  isBusy?: boolean;
  color?: string;
  testID?: string;
}

const BLADES = [0, 1, 2, 3, 4, 5];

/** Six blades that close and open like a lens. */
export function NuvraApertureLoader({
  size = 56,
  period = 1600,
  isBusy = true,
  color,
  testID,
}: NuvraApertureLoaderProps) {
  const { t } = useTranslation();
  const { theme } = useUnistyles();
  const isStill = useReducedMotionPreference();
  const phase = useSharedValue(0);

  useEffect(() => {
    phase.set(0);
    if (isBusy && !isStill) {
      phase.set(withRepeat(withTiming(1, { duration: Math.max(800, period), easing: Easing.linear }), -1));
    }
    return () => cancelAnimation(phase);
  }, [isBusy, isStill, period, phase]);

  // One run turns by one blade, so that the next run goes on where it ends.
  const turn = useAnimatedStyle(() => ({
    transform: [{ rotate: `${(phase.get() * 360) / BLADES.length}deg` }],
  }));
  return (
    <View
      accessible
      role="progressbar"
      aria-busy={isBusy}
      aria-label={t('common.loading', 'Loading')}
      style={{ width: size, height: size }}
      testID={testID}
    >
      <Animated.View style={[{ width: size, height: size }, turn]}>
        {BLADES.map((blade) => (
          <Blade
            key={blade}
            angle={(360 / BLADES.length) * blade}
            size={size}
            color={color ?? theme.colors.primary}
            phase={phase}
          />
        ))}
      </Animated.View>
    </View>
  );
}

interface BladeProps {
  angle: number;
  size: number;
  color: string;
  phase: SharedValue<number>;
}

/** A bar that hangs on the rim and swings inwards. */
function Blade({ angle, size, color, phase }: BladeProps) {
  const thickness = size * 0.11;
  const length = size * 0.44;
  const swing = useAnimatedStyle(() => {
    const closed = (1 - Math.cos(phase.get() * 2 * Math.PI)) / 2;
    return { transform: [{ rotate: `${24 + 34 * closed}deg` }] };
  });
  return (
    <View style={[styles.arm, { transform: [{ rotate: `${angle}deg` }] }]}>
      <Animated.View
        style={[
          {
            position: 'absolute',
            top: size * 0.04,
            left: size / 2 - thickness / 2,
            width: length,
            height: thickness,
            borderRadius: thickness / 2,
            backgroundColor: color,
            transformOrigin: [thickness / 2, thickness / 2, 0],
          },
          swing,
        ]}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  arm: { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0 },
});
