import { type ReactNode, useEffect, useRef } from 'react';
import { Pressable, type StyleProp, View, type ViewStyle } from 'react-native';
import Animated, {
  interpolateColor,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withSequence,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { SPRING_SNAPPY } from '@/ui/motion/motionTokens';
import { useReducedMotionPreference } from '@/ui/motion/reducedMotion';

import { keyboardPresses } from './keyboardPresses';
import { spokenState } from './spokenState';
import { type IconAnimation, switchIconStyle } from './switchIconStyle';

const BOUNCE = { peak: 1.3, duration: 100 };

/** What stands for "on" and what for "off". */
interface SwitchIcons {
  on?: ReactNode;
  off?: ReactNode;
}

export interface AnimatedSwitchProps {
  value: boolean;
  onValueChange?: (value: boolean) => void;
  onColor?: string;
  offColor?: string;
  thumbColor?: string;
  disabled?: boolean;
  width?: number;
  height?: number;
  thumbSize?: number;
  trackIcons?: SwitchIcons;
  thumbIcons?: SwitchIcons;
  iconAnimation?: IconAnimation;
  backgroundImage?: ReactNode;
  /**
   * Makes it a control of its own. Without a label it is a picture of a value: the row around it takes the press
   * and speaks.
   */
  accessibilityLabel?: string;
  style?: StyleProp<ViewStyle>;
  testID?: string;
}

/** An on/off switch. It shows the value it is given and never changes it by itself. */
export function AnimatedSwitch({
  value,
  onValueChange,
  onColor,
  offColor,
  thumbColor,
  disabled = false,
  width = 52,
  height = 32,
  thumbSize = 24,
  trackIcons,
  thumbIcons,
  iconAnimation = 'fade',
  backgroundImage,
  accessibilityLabel,
  style,
  testID,
}: AnimatedSwitchProps) {
  const { theme } = useUnistyles();
  const isStill = useReducedMotionPreference();
  const progress = useSharedValue(value ? 1 : 0);
  const bounce = useSharedValue(1);
  /** Where the thumb is or is going. */
  const heading = useRef(value);

  useEffect(() => {
    if (heading.current === value) return;
    heading.current = value;
    const target = value ? 1 : 0;
    progress.set(isStill ? target : withSpring(target, SPRING_SNAPPY));
    const isBouncing = !isStill && iconAnimation === 'bounce';
    bounce.set(
      isBouncing
        ? withSequence(
            withTiming(BOUNCE.peak, { duration: BOUNCE.duration }),
            withTiming(1, { duration: BOUNCE.duration }),
          )
        : 1,
    );
  }, [value, isStill, iconAnimation, progress, bounce]);

  const trackColors = [
    offColor ?? theme.semanticColors.surface.selected,
    onColor ?? theme.semanticColors.state.selected,
  ];
  const thumbColors = [thumbColor ?? theme.colors.whiteText, thumbColor ?? theme.colors.primaryContent];
  const inset = (height - thumbSize) / 2;
  const travel = width - thumbSize - 2 * inset;
  const track = useAnimatedStyle(() => ({
    backgroundColor: interpolateColor(progress.get(), [0, 1], trackColors),
  }));
  const thumb = useAnimatedStyle(() => ({
    backgroundColor: interpolateColor(progress.get(), [0, 1], thumbColors),
    transform: [{ translateX: progress.get() * travel }],
  }));

  const icons = (pair: SwitchIcons | undefined, place: 'track' | 'thumb') =>
    pair &&
    (['on', 'off'] as const).map((side) => (
      <SwitchIcon key={side} {...{ place, side, progress, bounce, iconAnimation }}>
        {pair[side]}
      </SwitchIcon>
    ));

  return (
    <Pressable
      {...(accessibilityLabel
        ? {
            accessibilityRole: 'switch',
            accessibilityLabel,
            ...spokenState({ checked: value, disabled }),
            ...keyboardPresses,
          }
        : { accessible: false, tabIndex: -1 })}
      disabled={disabled || !onValueChange}
      onPress={() => onValueChange?.(!value)}
      hitSlop={Math.max(0, (44 - height) / 2)}
      testID={testID}
      style={[disabled && styles.disabled, style]}
    >
      <Animated.View style={[styles.track, { width, height, borderRadius: height / 2 }, track]}>
        {backgroundImage && <View style={styles.backgroundImage}>{backgroundImage}</View>}
        {icons(trackIcons, 'track')}
        <Animated.View
          style={[
            styles.thumb,
            { left: inset, width: thumbSize, height: thumbSize, borderRadius: thumbSize / 2 },
            thumb,
          ]}
        >
          {icons(thumbIcons, 'thumb')}
        </Animated.View>
      </Animated.View>
    </Pressable>
  );
}

/** The switch under its second name. */
export const AnimatedSwitchDefault = AnimatedSwitch;

interface SwitchIconProps {
  place: 'track' | 'thumb';
  side: 'on' | 'off';
  progress: SharedValue<number>;
  bounce: SharedValue<number>;
  iconAnimation: IconAnimation;
  children?: ReactNode;
}

function SwitchIcon({ place, side, progress, bounce, iconAnimation, children }: SwitchIconProps) {
  const moving = useAnimatedStyle(() => {
    const shown = side === 'on' ? progress.get() : 1 - progress.get();
    return switchIconStyle(place, iconAnimation, shown, bounce.get());
  });
  return (
    <View
      style={[styles.icon, place === 'track' && [styles.trackIcon, side === 'off' && styles.trackIconOff]]}
    >
      <Animated.View style={moving}>{children}</Animated.View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  track: { justifyContent: 'center', overflow: 'hidden' },
  disabled: { opacity: 0.5 },
  thumb: {
    position: 'absolute',
    zIndex: 2,
    alignItems: 'center',
    justifyContent: 'center',
    shadowColor: theme.colors.shadow,
    shadowOffset: { width: 0, height: 2 },
    shadowOpacity: 0.2,
    shadowRadius: 2,
    elevation: 2,
  },
  backgroundImage: { position: 'absolute', width: '100%', height: '100%' },
  icon: {
    position: 'absolute',
    width: '100%',
    height: '100%',
    alignItems: 'center',
    justifyContent: 'center',
  },
  /** The on icon shows where the thumb left room, at the leading end; the off icon at the other. */
  trackIcon: { padding: 8, zIndex: 1, alignItems: 'flex-start' },
  trackIconOff: { alignItems: 'flex-end' },
}));
