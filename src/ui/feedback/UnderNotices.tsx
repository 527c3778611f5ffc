import type { ReactNode } from 'react';
import { View } from 'react-native';
import Animated, { useAnimatedStyle, withTiming } from 'react-native-reanimated';
import { useDebounce } from '@/ui/keyboard/useDebounce';
import { motionTimings } from '@/ui/motion/motionTimings';
import { useNoticeRoom } from './noticeRoom';

/** One notice often follows another at once. */
const PAUSE_MS = 150;
/** The movement, and the time that somebody needs to notice it. */
const MOVING_MS = 350;

/** The screens make room for what stands at the top, so that it never covers a title or a button. */
export function UnderNotices({ children }: { children: ReactNode }) {
  const needed = useNoticeRoom();
  const room = Math.max(needed, useDebounce(needed, PAUSE_MS));
  const isMoving = useDebounce(room, MOVING_MS) !== room;
  const style = useAnimatedStyle(() => ({ paddingTop: withTiming(room, motionTimings.settle) }));
  return (
    <Animated.View style={[FILL, style]}>
      {children}
      {/* A finger on its way to one button must not press another that has moved there. */}
      {isMoving && <View style={COVER} />}
    </Animated.View>
  );
}

const FILL = { flex: 1 } as const;
const COVER = { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0 } as const;
