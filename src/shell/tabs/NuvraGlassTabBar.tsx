import { useEffect } from 'react';
import { View } from 'react-native';
import { GestureDetector, usePanGesture } from 'react-native-gesture-handler';
import Animated, {
  useAnimatedStyle,
  useDerivedValue,
  useSharedValue,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { scheduleOnRN } from 'react-native-worklets';
import type { GlobalDestination } from '@/frame/tabs/destinations';
import { getNuvraGlassTabBarHeight, NUVRA_GLASS_TAB_BAR_SURFACE_HEIGHT } from '@/frame/tabs/tabBarMetrics';
import { useGlobalTabBarMotionState } from '@/frame/tabs/tabBarMotion';
import { useBottomTabVisibilityStore } from '@/frame/tabs/tabVisibility';
import { GlassSurface } from '@/ui/controls/glass/GlassSurface';
import { touchThrough } from '@/ui/gestures/touchThrough';
import { haptics } from '@/ui/haptics';
import { useAppDimensions } from '@/ui/layout/appDimensions';
import { useAppSafeAreaInsets } from '@/ui/layout/safeArea';
import { motionTimings } from '@/ui/motion/motionTimings';
import { useReducedMotionPreference } from '@/ui/motion/reducedMotion';
import { GLOBAL_TABS, GlassTabItem, TAB_SPRING } from './GlassTabItem';
import { getIndicator, getSelectionAt, getSurfaceScale, TRACK_INSET } from './glassTabGeometry';

const COUNT = GLOBAL_TABS.length;
const SIDE_GAP = 16;
const MAX_WIDTH = 440;

interface NuvraGlassTabBarProps {
  activeDestination: GlobalDestination | null;
  avatarUri?: string;
  labels: Readonly<Record<GlobalDestination, string>>;
  onPress: (destination: GlobalDestination) => void;
}

/** The bar that floats over the tabs. A finger can press a tab or slide along the bar to it. */
export function NuvraGlassTabBar({ activeDestination, avatarUri, labels, onPress }: NuvraGlassTabBarProps) {
  const { theme } = useUnistyles();
  const { bottom } = useAppSafeAreaInsets();
  const { width: screenWidth } = useAppDimensions();
  const isMotionReduced = useReducedMotionPreference();
  const isHidden = useBottomTabVisibilityStore(({ hidden }) => hidden);

  const surfaceWidth = Math.min(screenWidth - 2 * SIDE_GAP, MAX_WIDTH);
  const measuredSlot = (surfaceWidth - 2 * TRACK_INSET) / COUNT;
  const slotWidth = useSharedValue(measuredSlot);
  useEffect(() => slotWidth.set(measuredSlot), [slotWidth, measuredSlot]);

  const motion = useGlobalTabBarMotionState();
  const progress = useDerivedValue(() => (isMotionReduced ? motion.target.get() : motion.progress.get()));

  const activeIndex = GLOBAL_TABS.findIndex(({ destination }) => destination === activeDestination);
  const selection = useSharedValue(Math.max(0, activeIndex));
  const hovered = useSharedValue(activeIndex);
  useEffect(() => {
    if (activeIndex < 0) return;
    selection.set(isMotionReduced ? activeIndex : withSpring(activeIndex, TAB_SPRING));
  }, [activeIndex, isMotionReduced, selection]);

  const isDragged = useSharedValue(false);
  const press = (destination: GlobalDestination) => {
    if (!isDragged.get()) onPress(destination);
  };
  const choose = (index: number) => {
    // The browser still reports a click on the tab where the finger came down.
    setTimeout(() => isDragged.set(false));
    const tab = GLOBAL_TABS[index];
    if (tab && index !== activeIndex) onPress(tab.destination);
  };
  const drag = usePanGesture({
    testID: 'tabBar.drag',
    activeOffsetX: [-10, 10],
    failOffsetY: [-24, 24],
    onActivate: () => {
      'worklet';
      isDragged.set(true);
      hovered.set(Math.round(selection.get()));
    },
    onUpdate: ({ x }) => {
      'worklet';
      const position = getSelectionAt(x, slotWidth.get(), COUNT, progress.get());
      selection.set(position);
      const nearest = Math.round(position);
      if (nearest === hovered.get()) return;
      hovered.set(nearest);
      scheduleOnRN(haptics.select);
    },
    onDeactivate: ({ canceled }) => {
      'worklet';
      const target = canceled ? activeIndex : hovered.get();
      selection.set(isMotionReduced ? target : withSpring(target, TAB_SPRING));
      scheduleOnRN(choose, target);
    },
  });

  const barHeight = getNuvraGlassTabBarHeight(bottom);
  const hiddenStyle = useAnimatedStyle(() => {
    const offset = isHidden ? barHeight : 0;
    return {
      transform: [{ translateY: isMotionReduced ? offset : withTiming(offset, motionTimings.settle) }],
    };
  });
  const surfaceStyle = useAnimatedStyle(() => {
    const { scaleX, scaleY } = getSurfaceScale(slotWidth.get(), COUNT, progress.get());
    return { transform: [{ scaleX }, { scaleY }] };
  });
  const indicatorStyle = useAnimatedStyle(() => {
    const { translateX, ...box } = getIndicator(slotWidth.get(), COUNT, progress.get(), selection.get());
    return { ...box, transform: [{ translateX }] };
  });

  return (
    <Animated.View
      style={[styles.bar, { height: barHeight }, hiddenStyle]}
      aria-hidden={isHidden}
      testID="tabBar"
    >
      <GestureDetector gesture={drag} touchAction="none">
        <View style={[styles.body, { width: surfaceWidth }]} accessibilityRole="tablist">
          <Animated.View style={[styles.surface, surfaceStyle]}>
            <GlassSurface
              // Without the platform's glass nothing shines through: the marks stay readable over any card.
              fallbackColor={theme.colors.container}
              reduceTransparencyFallbackColor={theme.colors.container}
              style={styles.glass}
            />
          </Animated.View>
          <View style={styles.track}>
            <Animated.View style={[styles.indicator, indicatorStyle]} />
            {GLOBAL_TABS.map((tab, index) => (
              <GlassTabItem
                key={tab.destination}
                activeDestination={activeDestination}
                avatarUri={avatarUri}
                index={index}
                label={labels[tab.destination]}
                onPress={() => press(tab.destination)}
                minimizeProgress={progress}
                selection={selection}
                slotWidth={slotWidth}
                tab={tab}
              />
            ))}
          </View>
        </View>
      </GestureDetector>
    </Animated.View>
  );
}

const layer = { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0 } as const;

const styles = StyleSheet.create((theme) => ({
  bar: {
    position: 'absolute',
    right: 0,
    bottom: 0,
    left: 0,
    alignItems: 'center',
    ...touchThrough,
  },
  body: { height: NUVRA_GLASS_TAB_BAR_SURFACE_HEIGHT, padding: TRACK_INSET, pointerEvents: 'auto' },
  /** No higher than the marks: Android would draw it over them. There the glass itself throws the shadow. */
  surface: { ...layer, borderRadius: theme.radius.full, ...theme.depth.raised, elevation: 0 },
  glass: {
    flex: 1,
    elevation: theme.depth.raised.elevation,
    borderRadius: theme.radius.full,
    borderWidth: 1,
    borderColor: theme.colors.glassBorder,
  },
  track: { flexDirection: 'row' },
  indicator: {
    position: 'absolute',
    left: 0,
    borderRadius: theme.radius.full,
    backgroundColor: theme.semanticColors.surface.interactive,
  },
}));
