import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { GestureDetector, usePanGesture } from 'react-native-gesture-handler';
import Animated, {
  interpolate,
  ReduceMotion,
  useAnimatedReaction,
  useAnimatedStyle,
  useSharedValue,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import { useUnistyles } from 'react-native-unistyles';
import { scheduleOnRN, scheduleOnUI } from 'react-native-worklets';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { spokenState } from '@/ui/controls/spokenState';
import { haptics } from '@/ui/haptics';
import { pickContrastingText } from '@/ui/keyboard/contrast';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { GESTURE_SETTLE_SPRING, MOTION_DURATION, MOTION_EASING } from '@/ui/motion/motionTokens';
import { Text } from '@/ui/text/Text';
import { lettingPageScroll } from './pageScroll';
import { spokenActivation } from './spokenActivation';
import { SWIPE_SLIDER_INSET, swipeSliderStyles as styles } from './swipeSliderStyles';
import { getSwipeTravel, isSwipeArmed, isSwipeCommitted } from './swipeTravel';

export interface SwipeSliderProps {
  label: string;
  /** Quieter. It may take two lines: a price stands at its end. */
  subtitle?: string;
  /** Stands on the track once the slide is done. */
  completedLabel?: string;
  /**
   * Turned on by the owner when it takes the commit up, and off when the slider may be used again. Until it was on
   * and is off again, a committed slider stays committed.
   */
  completed?: boolean;
  disabled?: boolean;
  /** Exactly once for every slide. */
  onCommit: () => void;
  /** In its place where the slider was disabled under the finger: what it stands for may have changed since. */
  onOutdated?: () => void;
  onTouch?: () => void;
  onArm?: () => void;
  onDisarm?: () => void;
  /** Colour of the handle and of the trail behind it. */
  accent?: string;
  textColor?: string;
  trackHeight?: number;
  /** 0 lets the label wrap as it needs. */
  numberOfLines?: number;
  style?: StyleProp<ViewStyle>;
  testID?: string;
}

const RETURN_SPRING = {
  damping: 20,
  stiffness: 260,
  mass: 0.7,
  overshootClamping: true,
  reduceMotion: ReduceMotion.System,
} as const;
const LABEL_TRANSITION = {
  duration: MOTION_DURATION.standard,
  easing: MOTION_EASING.enterExit,
  reduceMotion: ReduceMotion.System,
};

/** Knows whether the slider was disabled at any time since a slide began. */
function useSlide(disabled: boolean) {
  const isDisabled = useRef(disabled);
  const isOutdated = useRef(false);
  useLayoutEffect(() => {
    isDisabled.current = disabled;
    if (disabled) isOutdated.current = true;
  }, [disabled]);
  return {
    begin: () => {
      isOutdated.current = isDisabled.current;
    },
    isOutdated: () => isOutdated.current,
  };
}

/** A handle to drag across a track: confirms what a stray touch must not start. */
export function SwipeSlider({
  label,
  subtitle,
  completedLabel = '',
  completed = false,
  disabled = false,
  onCommit,
  onOutdated,
  onTouch,
  onArm,
  onDisarm,
  accent,
  textColor,
  trackHeight = responsiveSize(60),
  numberOfLines = 1,
  style,
  testID,
}: SwipeSliderProps) {
  const { colors } = useUnistyles().theme;
  const [trackWidth, setTrackWidth] = useState(0);
  const handleSize = trackHeight - 2 * SWIPE_SLIDER_INSET;
  const travel = getSwipeTravel(trackWidth, handleSize, SWIPE_SLIDER_INSET);
  const { maxOffset } = travel;
  const isBlocked = disabled || completed;

  const offset = useSharedValue(0);
  const isArmed = useSharedValue(false);
  const isCompleted = useSharedValue(false);
  const completion = useSharedValue(0);
  /** A finger that came down on a completed slider moves nothing, even when the slider is free again meanwhile. */
  const isFollowing = useSharedValue(false);
  /** Where the finger came down. A busy phone recognises a slide late, and its own count would begin only there. */
  const start = useSharedValue(0);

  const { begin, isOutdated } = useSlide(disabled);
  const fireTouch = () => onTouch?.();
  const fireArm = () => {
    haptics.press();
    onArm?.();
  };
  const fireDisarm = () => {
    haptics.select();
    onDisarm?.();
  };
  const moveToEnd = () => {
    'worklet';
    isCompleted.set(true);
    isArmed.set(true);
    completion.set(withTiming(1, LABEL_TRANSITION));
    offset.set(withSpring(maxOffset, GESTURE_SETTLE_SPRING));
  };
  const moveToStart = () => {
    'worklet';
    isCompleted.set(false);
    isArmed.set(false);
    completion.set(withTiming(0, LABEL_TRANSITION));
    offset.set(withSpring(0, RETURN_SPRING));
  };
  const fireCommit = () => {
    if (isOutdated()) {
      scheduleOnUI(moveToStart);
      onOutdated?.();
      return;
    }
    haptics.snap();
    onCommit();
  };
  const commit = () => {
    'worklet';
    if (isCompleted.get()) return;
    moveToEnd();
    scheduleOnRN(fireCommit);
  };

  const wasCompleted = useRef(false);
  useEffect(() => {
    if (completed === wasCompleted.current) return;
    wasCompleted.current = completed;
    scheduleOnUI(completed ? moveToEnd : moveToStart);
  });
  // A track of another length: a completed handle stays at its end.
  useAnimatedReaction(
    () => maxOffset,
    (end, before) => {
      if (end !== before && isCompleted.get()) offset.set(end);
    },
  );

  // Never turned off: a finger that is down by then would go on to the end, and nothing would come of it.
  const pan = usePanGesture(
    lettingPageScroll({
      testID: `${testID ?? 'swipe-slider'}.gesture`,
      activeOffsetX: [-8, 8],
      failOffsetY: [-16, 16],
      maxPointers: 1,
      onBegin: ({ absoluteX }) => {
        'worklet';
        start.set(absoluteX);
        isFollowing.set(!isCompleted.get());
        if (!isCompleted.get()) scheduleOnRN(fireTouch);
      },
      onActivate: () => {
        'worklet';
        if (isBlocked) isFollowing.set(false);
        else scheduleOnRN(begin);
      },
      onUpdate: ({ absoluteX }) => {
        'worklet';
        // It may only just have appeared, and be laid out under the finger.
        if (!isFollowing.get() || isCompleted.get() || maxOffset <= 0) return;
        const next = Math.min(maxOffset, Math.max(0, absoluteX - start.get()));
        offset.set(next);
        const wasArmed = isArmed.get();
        const armed = isSwipeArmed(next, wasArmed, travel);
        if (armed === wasArmed) return;
        isArmed.set(armed);
        scheduleOnRN(armed ? fireArm : fireDisarm);
      },
      onDeactivate: (event) => {
        'worklet';
        if (!isFollowing.get() || isCompleted.get()) return;
        isFollowing.set(false);
        if (maxOffset <= 0) return;
        const release = { offset: offset.get(), isArmed: isArmed.get(), velocity: event.velocityX };
        if (!event.canceled && isSwipeCommitted(release, travel)) commit();
        else moveToStart();
      },
    }),
  );

  const wakeStyle = useAnimatedStyle(() => {
    const reach = offset.get() + handleSize / 2 + SWIPE_SLIDER_INSET;
    const done = completion.get();
    return {
      opacity: interpolate(done, [0, 1], [Math.min(0.16, offset.get() / 100), 1]),
      transform: [{ scaleX: trackWidth > 0 ? interpolate(done, [0, 1], [reach / trackWidth, 1]) : 0 }],
    };
  });
  const handleStyle = useAnimatedStyle(() => ({ transform: [{ translateX: offset.get() }] }));
  const haloStyle = useAnimatedStyle(() => ({ opacity: isArmed.get() ? 0.7 : 0 }));
  const destinationStyle = useAnimatedStyle(() => ({ opacity: 1 - completion.get() }));
  const labelStyle = useAnimatedStyle(() => ({
    opacity: maxOffset > 0 ? interpolate(offset.get(), [0, maxOffset * 0.8], [1, 0], 'clamp') : 1,
    transform: [{ translateX: offset.get() * 0.12 }],
  }));
  const completedStyle = useAnimatedStyle(() => ({ opacity: completion.get() }));

  const fill = accent ?? colors.primary;
  const onFill = pickContrastingText(fill, colors.blackText, colors.whiteText);
  const handleColor = disabled ? colors.swipeActionHandle : fill;
  const chevronColor = disabled ? colors.secondaryText : onFill;
  const chevron = <NativeIcon name="chevron-forward" size={responsiveSize(20)} color={chevronColor} />;
  const ball = { width: handleSize, height: handleSize };
  return (
    <View
      {...spokenActivation(() => {
        if (isBlocked) return;
        begin();
        scheduleOnUI(commit);
      })}
      {...spokenState({ disabled: disabled || completed, busy: completed })}
      accessibilityRole="button"
      accessibilityLabel={subtitle ? `${label}, ${subtitle}` : label}
      testID={testID}
      style={[styles.container, disabled && styles.disabled, style]}
    >
      <GestureDetector gesture={pan} touchAction="pan-y">
        <View
          style={[styles.track, { minHeight: trackHeight }]}
          onLayout={({ nativeEvent }) => setTrackWidth(nativeEvent.layout.width - 2)}
        >
          <Animated.View style={[styles.wake, { backgroundColor: fill }, wakeStyle]} />
          <Animated.View
            style={[styles.destination, ball, { right: SWIPE_SLIDER_INSET - 1 }, destinationStyle]}
          >
            <NativeIcon name="checkmark" size={responsiveSize(18)} color={colors.tertiaryText} />
          </Animated.View>
          <View style={[styles.textContainer, { marginHorizontal: handleSize + 3 * SWIPE_SLIDER_INSET }]}>
            <Animated.View style={[styles.textLayer, labelStyle]}>
              <Text
                variant="bodySmall"
                fontWeight="semiBold"
                align="center"
                numberOfLines={numberOfLines}
                style={textColor !== undefined && { color: textColor }}
              >
                {label}
              </Text>
              {subtitle ? (
                <Text variant="small" color="secondary" align="center" numberOfLines={numberOfLines && 2}>
                  {subtitle}
                </Text>
              ) : null}
            </Animated.View>
          </View>
          <Animated.View aria-hidden style={[styles.destinationTextLayer, completedStyle]}>
            <Text variant="bodySmall" fontWeight="semiBold" numberOfLines={1} style={{ color: onFill }}>
              {completedLabel}
            </Text>
          </Animated.View>
          <Animated.View style={[styles.handle, ball, { backgroundColor: handleColor }, handleStyle]}>
            <Animated.View style={[styles.handleHalo, { borderColor: chevronColor }, haloStyle]} />
            <View style={styles.iconLayer}>
              <View style={styles.chevronPair}>
                {chevron}
                <View style={styles.chevronEcho}>{chevron}</View>
              </View>
            </View>
          </Animated.View>
        </View>
      </GestureDetector>
    </View>
  );
}
