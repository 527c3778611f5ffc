import { useEffect, useRef, useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import {
  GestureDetector,
  useCompetingGestures,
  usePanGesture,
  useTapGesture,
} from 'react-native-gesture-handler';
import Animated, {
  Easing,
  ReduceMotion,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { scheduleOnRN } from 'react-native-worklets';
import { spokenState } from '@/ui/controls/spokenState';
import { lettingPageScroll } from '@/ui/gestures/pageScroll';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { spokenSteps } from './spokenSteps';

export interface AmountSliderProps {
  /** A whole percentage, 0 to 100. The slider moves itself and follows the owner's changes. */
  percent: number;
  onDragStart?: () => void;
  /** While dragging, once for every whole percent. */
  onPercentChange?: (percent: number) => void;
  /** A drag ended here, also one that was cut short. */
  onDragComplete?: (percent: number) => void;
  /** Chosen without dragging: by a tap, a preset or a screen reader. */
  onCommit?: (percent: number, how: { tap: true }) => void;
  disabled?: boolean;
  accent?: string;
  accessibilityLabel?: string;
  style?: StyleProp<ViewStyle>;
  testID?: string;
}

const TIMING_CONFIG = {
  duration: 120,
  easing: Easing.out(Easing.cubic),
  reduceMotion: ReduceMotion.System,
};
const PRESETS = [0, 25, 50, 75, 100] as const;
const THUMB_SIZE = 24;

export function clampProgress(progress: number): number {
  'worklet';
  return Math.min(1, Math.max(0, progress));
}

export function progressToPercent(progress: number): number {
  'worklet';
  return Math.min(100, Math.max(0, Math.round(progress * 100)));
}

/** How much of the balance: a track to drag or tap, with five marks. */
export function AmountSlider({
  percent,
  onDragStart,
  onPercentChange,
  onDragComplete,
  onCommit,
  disabled = false,
  accent,
  accessibilityLabel,
  style,
  testID,
}: AmountSliderProps) {
  const { colors } = useUnistyles().theme;
  const { t } = useTranslation();
  const color = accent ?? colors.primary;
  const progress = useSharedValue(percent / 100);
  const trackWidth = useSharedValue(0);
  const isDragging = useSharedValue(false);
  const lastEmittedPercent = useSharedValue(percent);
  /** The last percent that both sides know of; another one from the owner moves the thumb. */
  const agreed = useRef(percent);
  const [shownPercent, setShownPercent] = useState(percent);
  /** While a finger is on the thumb, the parent only echoes the values reported to it, perhaps late. */
  const [isHeld, setHeld] = useState(false);

  useEffect(() => {
    if (isHeld || agreed.current === percent) return;
    agreed.current = percent;
    setShownPercent(percent);
    progress.set(withTiming(clampProgress(percent / 100), TIMING_CONFIG));
  }, [percent, isHeld, progress]);

  const learn = (next: number) => {
    agreed.current = next;
    setShownPercent(next);
  };
  const handleDragStart = () => {
    setHeld(true);
    onDragStart?.();
  };
  const emitValue = (next: number) => {
    learn(next);
    if (next % 25 === 0) haptics.select();
    onPercentChange?.(next);
  };
  const handleDragComplete = (next: number) => {
    setHeld(false);
    learn(next);
    onDragComplete?.(next);
  };
  const commitValue = (next: number) => {
    learn(next);
    haptics.select();
    onCommit?.(next, { tap: true });
  };

  const follow = (x: number, isStart: boolean) => {
    'worklet';
    if (trackWidth.get() <= 0) return;
    const next = clampProgress(x / trackWidth.get());
    progress.set(next);
    const whole = progressToPercent(next);
    if (!isStart && whole === lastEmittedPercent.get()) return;
    lastEmittedPercent.set(whole);
    scheduleOnRN(emitValue, whole);
  };
  const pan = usePanGesture(
    lettingPageScroll({
      enabled: !disabled,
      activeOffsetX: [-4, 4],
      failOffsetY: [-14, 14],
      testID: testID && `${testID}.gesture`,
      onActivate: (event) => {
        'worklet';
        isDragging.set(true);
        scheduleOnRN(handleDragStart);
        follow(event.x, true);
      },
      onUpdate: (event) => {
        'worklet';
        if (isDragging.get()) follow(event.x, false);
      },
      // Comes after every drag, released or cut short, so each one completes once.
      onFinalize: () => {
        'worklet';
        if (!isDragging.get()) return;
        isDragging.set(false);
        scheduleOnRN(handleDragComplete, progressToPercent(progress.get()));
      },
    }),
  );
  const tap = useTapGesture(
    lettingPageScroll({
      enabled: !disabled,
      onDeactivate: (event) => {
        'worklet';
        if (event.canceled || trackWidth.get() <= 0) return;
        const next = clampProgress(event.x / trackWidth.get());
        progress.set(withTiming(next, TIMING_CONFIG));
        lastEmittedPercent.set(progressToPercent(next));
        scheduleOnRN(commitValue, progressToPercent(next));
      },
    }),
  );
  const gesture = useCompetingGestures(pan, tap);

  const choose = (wanted: number) => {
    if (disabled) return;
    const next = Math.min(100, Math.max(0, Math.round(wanted)));
    lastEmittedPercent.set(next);
    progress.set(withTiming(next / 100, TIMING_CONFIG));
    commitValue(next);
  };

  const fillStyle = useAnimatedStyle(() => ({ transform: [{ scaleX: progress.get() }] }));
  const thumbStyle = useAnimatedStyle(() => ({
    transform: [{ translateX: trackWidth.get() * progress.get() - THUMB_SIZE / 2 }],
  }));
  const labels = [t('amountSlider.min', 'Min'), '25%', '50%', '75%', t('amountSlider.max', 'Max')];
  return (
    <View style={[styles.container, style]}>
      <GestureDetector gesture={gesture} touchAction="pan-y">
        <View
          {...spokenSteps((by) => choose(shownPercent + by))}
          {...spokenState({ disabled }, { min: 0, max: 100, now: shownPercent, text: `${shownPercent}%` })}
          accessibilityRole="adjustable"
          accessibilityLabel={accessibilityLabel ?? t('amountSlider.label', 'Share of your balance')}
          accessibilityValue={{ min: 0, max: 100, now: shownPercent, text: `${shownPercent}%` }}
          testID={testID}
          onLayout={({ nativeEvent }) => trackWidth.set(nativeEvent.layout.width)}
          style={[styles.touchArea, disabled && styles.disabled]}
        >
          <View style={styles.rail}>
            <Animated.View style={[styles.fill, { backgroundColor: color }, fillStyle]} />
          </View>
          <Animated.View style={[styles.thumb, { borderColor: color }, thumbStyle]} />
        </View>
      </GestureDetector>
      <View style={styles.presets}>
        {PRESETS.map((preset, index) => (
          <MotionPressable
            key={preset}
            feedback="compact"
            disabled={disabled}
            accessibilityRole="button"
            accessibilityLabel={labels[index]}
            hitSlop={PRESET_HIT_SLOP}
            onPress={() => choose(preset)}
            testID={testID && `${testID}.${preset}`}
          >
            <Text
              variant="small"
              fontWeight="semiBold"
              color={preset === shownPercent ? 'primary' : 'secondary'}
              style={tabularFigures}
            >
              {labels[index]}
            </Text>
          </MotionPressable>
        ))}
      </View>
    </View>
  );
}

const PRESET_HIT_SLOP = { top: 8, bottom: 12, left: 12, right: 12 };

const styles = StyleSheet.create((theme) => ({
  container: { width: '100%', gap: 2, paddingHorizontal: THUMB_SIZE / 2 },
  disabled: { opacity: 0.5 },
  touchArea: { height: 40, justifyContent: 'center', cursor: 'pointer' },
  rail: {
    height: 6,
    borderRadius: theme.radius.full,
    backgroundColor: theme.semanticColors.surface.selected,
    overflow: 'hidden',
  },
  fill: { width: '100%', height: '100%', transformOrigin: 'left' },
  thumb: {
    position: 'absolute',
    left: 0,
    width: THUMB_SIZE,
    height: THUMB_SIZE,
    borderRadius: theme.radius.full,
    borderWidth: 6,
    backgroundColor: theme.semanticColors.surface.canvas,
  },
  presets: { flexDirection: 'row', justifyContent: 'space-between' },
}));
