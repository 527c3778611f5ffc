import { createContext, type ReactNode, use, useState } from 'react';
import {
  ReduceMotion,
  type SharedValue,
  useAnimatedReaction,
  useAnimatedScrollHandler,
  useSharedValue,
  withSpring,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { useIsScreenShown } from '../useIsScreenShown';

/** 0 is the full bar, 1 the small one. */
type MinimizeTarget = 0 | 1;

export interface GlobalTabBarMotionState {
  /** Where the bar is or is heading: changes at once. Views read it in place of `progress` under reduced motion. */
  target: SharedValue<MinimizeTarget>;
  /** Follows the target on a spring. */
  progress: SharedValue<number>;
}

export const GLOBAL_TAB_BAR_MINIMIZE_SPRING = {
  duration: 380,
  dampingRatio: 1,
  reduceMotion: ReduceMotion.System,
} as const;

/** This close to the top the bar is always full. */
const TOP_ZONE = 24;
/** Slower movements from one scroll event to the next change nothing. */
const STEP = 3;

const MotionContext = createContext<GlobalTabBarMotionState | null>(null);

function useMotionState(): GlobalTabBarMotionState {
  const target = useSharedValue<MinimizeTarget>(0);
  const progress = useSharedValue(0);
  const [state] = useState({ target, progress });
  return state;
}

/** One motion for the tab bar, its screens and whatever floats above it. */
export function GlobalTabBarMotionProvider({ children }: { children: ReactNode }) {
  return <MotionContext value={useMotionState()}>{children}</MotionContext>;
}

/** The motion of the tab bar; outside the tabs one that never moves. */
export function useGlobalTabBarMotionState(): GlobalTabBarMotionState {
  const still = useMotionState();
  return use(MotionContext) ?? still;
}

/** Makes the bar small (1) or full (0). A bar that is on its way there already just goes on. */
export function setGlobalTabBarMinimized(state: GlobalTabBarMotionState, next: MinimizeTarget): void {
  'worklet';
  if (state.target.get() === next) return;
  state.target.set(next);
  state.progress.set(withSpring(next, GLOBAL_TAB_BAR_MINIMIZE_SPRING));
}

/** What a scroll from one offset to another does to the bar; nothing for small steps. */
export function getGlobalTabBarMinimizeTarget(offset: number, previous: number): MinimizeTarget | undefined {
  'worklet';
  if (offset < TOP_ZONE) return 0;
  const step = offset - previous;
  return step > STEP ? 1 : step < -STEP ? 0 : undefined;
}

/**
 * The scroll handler for a tab's list: going down makes room, going up brings the bar back. A list that is made anew
 * needs a new one, so the component that holds both has the list's key.
 */
export function useGlobalTabBarMinimizeOnScroll(enabled = true) {
  const state = useGlobalTabBarMotionState();
  const isListening = useIsScreenShown() && enabled;
  const previous = useSharedValue(0);
  useAnimatedReaction(
    () => isListening,
    (listening, before) => {
      // A list that comes at its top sends no event to say so.
      if (listening && !before && previous.get() < TOP_ZONE) setGlobalTabBarMinimized(state, 0);
    },
  );
  return useAnimatedScrollHandler({
    onScroll: ({ contentOffset, contentSize, layoutMeasurement }) => {
      if (!isListening) return;
      const height = contentSize?.height ?? Number.MAX_SAFE_INTEGER;
      // Beyond either end the list springs back; that is no scrolling.
      const end = Math.max(height - (layoutMeasurement?.height ?? 0), 0);
      const offset = Math.min(Math.max(contentOffset.y, 0), end);
      const next = getGlobalTabBarMinimizeTarget(offset, previous.get());
      previous.set(offset);
      if (next !== undefined) setGlobalTabBarMinimized(state, next);
    },
  });
}

/** Whether the bar is small, for views that can't follow its motion. */
export function useGlobalTabBarChromeHidden(enabled: boolean): boolean {
  const { target } = useGlobalTabBarMotionState();
  const [isHidden, setIsHidden] = useState(false);
  useAnimatedReaction(
    () => enabled && target.get() === 1,
    (hidden, before) => {
      if (hidden !== (before ?? false)) scheduleOnRN(setIsHidden, hidden);
    },
  );
  return enabled && isHidden;
}
