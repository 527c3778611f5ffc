import { type ReactNode, useEffect, useRef } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import Animated, {
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';

interface PriceFlashProps {
  value: number;
  children: ReactNode;
  /** Milliseconds. */
  duration?: number;
  enabled?: boolean;
  style?: StyleProp<ViewStyle>;
  /** The least part of itself by which the price must move. */
  minChangeThreshold?: number;
}

type Direction = 'none' | 'up' | 'down';

const PEAK = 0.3;

/** Tints the ground behind a price for a moment when it moves. */
export function PriceFlash({
  value,
  children,
  duration = 400,
  enabled = true,
  style,
  minChangeThreshold = 0.001,
}: PriceFlashProps) {
  const { up, down } = useUnistyles().theme.colors;
  const accepted = useRef<number>(undefined);
  const direction = useSharedValue<Direction>('none');
  const opacity = useSharedValue(0);

  useEffect(() => {
    if (!enabled || !Number.isFinite(value)) return;
    const last = accepted.current;
    accepted.current = value;
    if (!isNoticeable(last, value, minChangeThreshold)) return;
    direction.set(value > Number(last) ? 'up' : 'down');
    opacity.set(
      withSequence(
        withTiming(PEAK, { duration: duration * 0.2, easing: Easing.out(Easing.quad) }),
        withTiming(0, { duration: duration * 0.8, easing: Easing.in(Easing.quad) }),
      ),
    );
  }, [value, enabled, duration, minChangeThreshold, direction, opacity]);

  const tint = useAnimatedStyle(() => {
    const color = { none: 'transparent', up, down }[direction.get()];
    return { opacity: opacity.get(), backgroundColor: color };
  });
  if (!enabled) return children;
  return (
    <View style={style}>
      <Animated.View testID="hip4.priceFlash" style={[styles.flash, tint]} />
      {children}
    </View>
  );
}

/** The first price is no move, and neither is one away from nothing. */
export function isNoticeable(last: number | undefined, value: number, threshold: number): boolean {
  if (last === undefined || value === last) return false;
  return last > 0 && Math.abs(value - last) / last >= threshold;
}

const styles = StyleSheet.create({
  flash: {
    position: 'absolute',
    top: 0,
    right: 0,
    bottom: 0,
    left: 0,
    borderRadius: 4,
    pointerEvents: 'none',
  },
});
