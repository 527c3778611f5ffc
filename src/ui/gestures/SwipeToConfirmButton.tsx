import { useEffect, useRef } from 'react';
import { ActivityIndicator, View } from 'react-native';
import { GestureDetector, usePanGesture } from 'react-native-gesture-handler';
import Animated, {
  Easing,
  interpolate,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withSequence,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import { useUnistyles } from 'react-native-unistyles';
import { scheduleOnRN, scheduleOnUI } from 'react-native-worklets';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { spokenState } from '@/ui/controls/spokenState';
import { haptics } from '@/ui/haptics';
import { pickContrastingText } from '@/ui/keyboard/contrast';
import { useTranslation } from '@/ui/language';
import { bobbing, useEndless } from '@/ui/motion/endless';
import { Text } from '@/ui/text/Text';
import {
  getConfirmOffset,
  getConfirmProgress,
  isPushConfirmed,
  MAX_DRAG,
  SWIPE_THRESHOLD,
  TICK_COUNT,
} from './confirmDrag';
import { spokenActivation } from './spokenActivation';
import { swipeToConfirmStyles as styles } from './swipeToConfirmStyles';
import { useSingleRun } from './useSingleRun';

export interface SwipeToConfirmButtonProps {
  title: string;
  subtitle?: string;
  /** Under the lifted surface, once letting go confirms. */
  armedTitle?: string;
  loadingTitle?: string;
  successTitle?: string;
  /** Exactly once for every swipe. A promise holds the button until it settles. */
  onConfirm: () => unknown;
  /** The work is running. The button takes no swipe meanwhile, nor while it shows success or is disabled. */
  isBusy?: boolean;
  isSuccess?: boolean;
  disabled?: boolean;
  /** Receives the drag's progress, 0 to 1, for other views that follow the swipe. */
  dragProgress?: SharedValue<number>;
  /** How far the surface moves for a point of the finger. */
  surfaceDragMultiplier?: number;
  onTick?: () => void;
  onArm?: () => void;
  onDisarm?: () => void;
  onCancel?: () => void;
  accent?: string;
  testID?: string;
}

const smooth = (duration: number) => ({ duration, easing: Easing.out(Easing.cubic) });
const HINT = bobbing(-4, 1800);
const READY_SPRING = { damping: 18, stiffness: 220 };

/** A surface at the bottom edge that is pushed up to confirm. In a sheet, turn the sheet's own dragging off. */
export function SwipeToConfirmButton({
  title,
  subtitle,
  armedTitle,
  loadingTitle,
  successTitle,
  onConfirm,
  isBusy = false,
  isSuccess = false,
  disabled = false,
  dragProgress,
  surfaceDragMultiplier = 1,
  onTick,
  onArm,
  onDisarm,
  onCancel,
  accent,
  testID,
}: SwipeToConfirmButtonProps) {
  const { colors } = useUnistyles().theme;
  const { t } = useTranslation();
  const { isRunning, run } = useSingleRun(onConfirm, !disabled && !isBusy && !isSuccess);
  const isWorking = isBusy || isRunning;
  const isReady = !isWorking && !isSuccess && !disabled;

  const offset = useSharedValue(0);
  const isArmed = useSharedValue(false);
  const isFired = useSharedValue(false);
  /** A finger that came down while the surface was flying moves nothing. */
  const isFollowing = useSharedValue(false);
  /** Where the finger came down. A busy phone recognises a push late, and its own count would begin only there. */
  const start = useSharedValue(0);
  const tickIndex = useSharedValue(0);
  const success = useSharedValue(0);
  const pulse = useSharedValue(0);
  const dimming = useSharedValue(0);

  const fireTick = () => {
    haptics.select();
    onTick?.();
  };
  const fireArm = () => {
    haptics.press();
    onArm?.();
  };
  const fireDisarm = () => {
    haptics.select();
    onDisarm?.();
  };
  const fireCancel = () => onCancel?.();
  const fireConfirm = () => {
    haptics.snap();
    return run();
  };

  const confirm = () => {
    'worklet';
    if (isFired.get()) return;
    isFired.set(true);
    scheduleOnRN(fireConfirm);
    dragProgress?.set(
      withSequence(withTiming(1, { duration: 140 }), withDelay(180, withSpring(0, READY_SPRING))),
    );
    const settle = withSpring(0, READY_SPRING, (isFinished) => {
      if (!isFinished) return;
      isFired.set(false);
      isArmed.set(false);
      tickIndex.set(0);
    });
    offset.set(withSequence(withSpring(MAX_DRAG, { damping: 22, stiffness: 320 }), withDelay(180, settle)));
  };
  const rest = (spring: { damping: number; stiffness: number }) => {
    'worklet';
    offset.set(withSpring(0, spring));
    dragProgress?.set(withSpring(0, spring));
    isFired.set(false);
    isArmed.set(false);
    tickIndex.set(0);
  };

  const pan = usePanGesture({
    enabled: isReady,
    testID: testID && `${testID}.gesture`,
    activeOffsetY: [-6, 6],
    failOffsetX: [-24, 24],
    maxPointers: 1,
    onBegin: ({ absoluteY }) => {
      'worklet';
      start.set(absoluteY);
      isFollowing.set(!isFired.get());
    },
    onUpdate: ({ absoluteY }) => {
      'worklet';
      if (!isFollowing.get() || isFired.get()) return;
      const next = getConfirmOffset(absoluteY - start.get());
      const progress = getConfirmProgress(next);
      offset.set(next);
      dragProgress?.set(progress);
      const step = Math.min(TICK_COUNT, Math.floor(progress * TICK_COUNT));
      if (step > tickIndex.get() && step < TICK_COUNT) scheduleOnRN(fireTick);
      tickIndex.set(step);
      const armed = next <= SWIPE_THRESHOLD;
      if (armed === isArmed.get()) return;
      isArmed.set(armed);
      scheduleOnRN(armed ? fireArm : fireDisarm);
    },
    onDeactivate: (event) => {
      'worklet';
      if (!isFollowing.get() || isFired.get()) return;
      isFollowing.set(false);
      if (!event.canceled && isPushConfirmed(offset.get(), event.velocityY)) {
        confirm();
        return;
      }
      isArmed.set(false);
      tickIndex.set(0);
      dragProgress?.set(withSpring(0, { damping: 17, stiffness: 220 }));
      offset.set(withSpring(0, { damping: 16, stiffness: 200 }));
      scheduleOnRN(fireCancel);
    },
  });

  // Ready for the next swipe: nothing of the last one is left.
  const wasWorking = useRef(false);
  useEffect(() => {
    if (wasWorking.current && !isWorking && !isSuccess) scheduleOnUI(rest, READY_SPRING);
    wasWorking.current = isWorking;
  });

  const wasSuccess = useRef(false);
  useEffect(() => {
    if (wasSuccess.current === isSuccess) return;
    wasSuccess.current = isSuccess;
    if (!isSuccess) {
      dragProgress?.set(withTiming(0, { duration: 200 }));
      success.set(withTiming(0, { duration: 200 }));
      pulse.set(withTiming(0, { duration: 200 }));
      return;
    }
    haptics.success();
    scheduleOnUI(rest, { damping: 20, stiffness: 240 });
    success.set(withTiming(1, smooth(180)));
    pulse.set(withSequence(withTiming(1, smooth(220)), withDelay(120, withTiming(0, smooth(360)))));
  });

  useEffect(() => {
    dimming.set(withTiming(disabled ? 1 : 0, { duration: 180 }));
  }, [disabled, dimming]);

  const surfaceStyle = useAnimatedStyle(() => ({
    width: `${interpolate(offset.get(), [SWIPE_THRESHOLD, 0], [98.5, 100], 'clamp')}%`,
    opacity: interpolate(dimming.get(), [0, 1], [1, 0.55]),
    transform: [{ translateY: offset.get() * surfaceDragMultiplier }],
  }));
  const armedStyle = useAnimatedStyle(() => {
    const shown = interpolate(offset.get(), [SWIPE_THRESHOLD, SWIPE_THRESHOLD * 0.65], [1, 0], 'clamp');
    return {
      opacity: shown * (1 - success.get()),
      transform: [{ translateY: 12 * (1 - shown) }, { scale: 0.96 + 0.04 * shown }],
    };
  });
  const chevronStyle = useAnimatedStyle(() => {
    const pushed = interpolate(offset.get(), [SWIPE_THRESHOLD, 0], [1, 0], 'clamp');
    return {
      opacity: (1 - 0.6 * pushed) * (1 - success.get()),
      transform: [{ translateY: -10 * pushed }],
    };
  });
  const contentStyle = useAnimatedStyle(() => ({ opacity: 1 - success.get() }));
  const glowStyle = useAnimatedStyle(() => ({ opacity: success.get() }));
  const successStyle = useAnimatedStyle(() => ({
    opacity: interpolate(success.get(), [0.25, 1], [0, 1], 'clamp'),
    transform: [
      { translateY: 6 * (1 - success.get()) },
      { scale: (0.92 + 0.08 * success.get()) * (1 + 0.06 * pulse.get()) },
    ],
  }));

  const hint = useEndless(HINT, isReady);
  const fill = accent ?? colors.primary;
  const onFill = pickContrastingText(fill, colors.blackText, colors.whiteText);
  const onSuccess = pickContrastingText(colors.success, colors.blackText, colors.whiteText);
  const shownTitle = isWorking ? (loadingTitle ?? t('swipeToConfirm.loading', 'One moment…')) : title;
  const doneTitle = successTitle ?? t('swipeToConfirm.success', 'Done');
  return (
    <GestureDetector gesture={pan} touchAction="none">
      <View
        {...spokenActivation(() => {
          if (isReady) scheduleOnUI(confirm);
        })}
        {...spokenState({ disabled: !isReady, busy: isWorking })}
        accessibilityRole="button"
        accessibilityLabel={[isSuccess ? doneTitle : shownTitle, subtitle].filter(Boolean).join(', ')}
        testID={testID}
        style={styles.outer}
      >
        <View style={styles.revealTrack}>
          <Animated.View style={[styles.armedCopy, armedStyle]}>
            <NativeIcon name="checkmark-circle" size={18} color={colors.typography} />
            <Text variant="bodySmall" fontWeight="semiBold">
              {armedTitle ?? t('swipeToConfirm.armed', 'Release to confirm')}
            </Text>
          </Animated.View>
        </View>
        <Animated.View style={[styles.surface, surfaceStyle]}>
          <View style={[styles.fill, { backgroundColor: fill }]} />
          <Animated.View style={[styles.successGlow, { backgroundColor: colors.success }, glowStyle]} />
          <Animated.View style={[styles.chevron, chevronStyle]}>
            <Animated.View style={hint}>
              <NativeIcon name="chevron-up" size={22} color={onFill} />
            </Animated.View>
          </Animated.View>
          <Animated.View style={[styles.content, contentStyle]}>
            <View style={styles.titleStack}>
              <View style={[styles.titleLayer, isWorking && styles.loadingRow]}>
                {isWorking && <ActivityIndicator size="small" color={onFill} />}
                <Text variant="button" style={{ color: onFill }}>
                  {shownTitle}
                </Text>
              </View>
            </View>
            {subtitle ? (
              <Text variant="caption" align="center" style={[styles.subtitle, { color: onFill }]}>
                {subtitle}
              </Text>
            ) : null}
          </Animated.View>
          <Animated.View aria-hidden={!isSuccess} style={[styles.successContent, successStyle]}>
            <View style={styles.successRow}>
              <NativeIcon name="checkmark-circle" size={22} color={onSuccess} />
              <Text variant="button" style={{ color: onSuccess }}>
                {doneTitle}
              </Text>
            </View>
          </Animated.View>
        </Animated.View>
      </View>
    </GestureDetector>
  );
}
