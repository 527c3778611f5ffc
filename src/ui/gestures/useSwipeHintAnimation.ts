import { type RefObject, useEffect, useEffectEvent } from 'react';
import type { SwipeableMethods } from 'react-native-gesture-handler/ReanimatedSwipeable';
import { useReducedMotionPreference } from '@/ui/motion/reducedMotion';

/** The screen has come to rest before the row moves. */
const WAIT_MS = 700;
const SHOWN_MS = 650;
const CLOSING_MS = 350;

export interface SwipeHint {
  enabled: boolean;
  swipeableRef: RefObject<SwipeableMethods | null>;
  /** The side whose actions the row shows for a moment. */
  mode: 'left' | 'right';
  onComplete?: () => void;
}

/** Shows once that a row can be swiped: it uncovers its actions for a moment. Not for who wants no movement. */
export function useSwipeHintAnimation({ enabled, swipeableRef, mode, onComplete }: SwipeHint): void {
  const isStill = useReducedMotionPreference();
  const complete = useEffectEvent(() => onComplete?.());
  useEffect(() => {
    if (!enabled || isStill) return;
    const row = () => swipeableRef.current;
    const timers = [
      setTimeout(() => (mode === 'right' ? row()?.openRight() : row()?.openLeft()), WAIT_MS),
      setTimeout(() => row()?.close(), WAIT_MS + SHOWN_MS),
      setTimeout(() => complete(), WAIT_MS + SHOWN_MS + CLOSING_MS),
    ];
    return () => timers.forEach(clearTimeout);
  }, [enabled, isStill, swipeableRef, mode]);
}
