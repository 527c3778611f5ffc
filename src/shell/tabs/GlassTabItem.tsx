import { Pressable, View } from 'react-native';
import Animated, {
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { GLOBAL_DESTINATIONS, type GlobalDestination } from '@/frame/tabs/destinations';
import { NUVRA_GLOBAL_TAB_ICON_SIZE } from '@/frame/tabs/tabBarMetrics';
import { keyboardPresses } from '@/ui/controls/keyboardPresses';
import { spokenState } from '@/ui/controls/spokenState';
import { EXPANDED_TRACK_HEIGHT, getItemTransform } from './glassTabGeometry';
import { NuvraTabIcon } from './NuvraTabIcon';

export const GLOBAL_TABS = GLOBAL_DESTINATIONS.map((destination) => ({
  destination,
  icon: destination,
  testID: `tabBar.${destination}`,
}));

/** For what a finger has let go of in the bar. */
export const TAB_SPRING = { duration: 320, dampingRatio: 0.9 } as const;
const PRESSED_SCALE = 0.94;

interface GlassTabItemProps {
  activeDestination: GlobalDestination | null;
  avatarUri?: string;
  index: number;
  label: string;
  onPress: () => void;
  minimizeProgress: SharedValue<number>;
  /** The chosen position; a fraction while it moves from one tab to another. */
  selection: SharedValue<number>;
  slotWidth: SharedValue<number>;
  tab: { destination: GlobalDestination; icon: GlobalDestination; testID: string };
}

/** One tab of the bar: its mark, filled while it is the chosen one. */
export function GlassTabItem({
  activeDestination,
  avatarUri,
  index,
  label,
  onPress,
  minimizeProgress,
  selection,
  slotWidth,
  tab,
}: GlassTabItemProps) {
  const { colors } = useUnistyles().theme;
  const pressScale = useSharedValue(1);
  const placeStyle = useAnimatedStyle(() => {
    const { translateX } = getItemTransform(
      slotWidth.get(),
      GLOBAL_TABS.length,
      minimizeProgress.get(),
      index,
    );
    return { width: slotWidth.get(), transform: [{ translateX }, { scale: pressScale.get() }] };
  });
  const chosenStyle = useAnimatedStyle(() => ({
    opacity: Math.max(0, 1 - Math.abs(selection.get() - index)),
  }));
  const restStyle = useAnimatedStyle(() => ({ opacity: Math.min(1, Math.abs(selection.get() - index)) }));
  const icon = { name: tab.icon, avatarUri, size: NUVRA_GLOBAL_TAB_ICON_SIZE };
  return (
    <Animated.View style={placeStyle}>
      <Pressable
        {...keyboardPresses}
        {...spokenState({ selected: activeDestination === tab.destination }, undefined, {
          accessibilityRole: 'tab',
        })}
        accessibilityRole="tab"
        accessibilityLabel={label}
        hitSlop={4}
        onPressIn={() => pressScale.set(withTiming(PRESSED_SCALE, { duration: 90 }))}
        onPressOut={() => pressScale.set(withSpring(1, TAB_SPRING))}
        onPress={onPress}
        testID={tab.testID}
        style={styles.item}
      >
        <View style={styles.icons}>
          <Animated.View style={restStyle}>
            <NuvraTabIcon {...icon} color={colors.secondaryText} />
          </Animated.View>
          <Animated.View style={[styles.chosen, chosenStyle]}>
            <NuvraTabIcon {...icon} color={colors.primary} selected />
          </Animated.View>
        </View>
      </Pressable>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  item: { height: EXPANDED_TRACK_HEIGHT, alignItems: 'center', justifyContent: 'center' },
  icons: { pointerEvents: 'none' },
  chosen: { position: 'absolute', top: 0, left: 0 },
});
