import type { ReactNode } from 'react';
import { View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useDebounce } from '@/ui/keyboard/useDebounce';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { useBottomSafeArea } from '@/ui/layout/safeArea';
import { MOTION_DURATION } from '@/ui/motion/motionTokens';
import { useOpenMoneyForms } from './moneyForms';
import { useNoticeRoom } from './noticeRoom';

/** One notice often follows another at once. */
const PAUSE_MS = 150;
/** The movement, and the time that somebody needs to notice it. */
const MOVING_MS = 350;
/** What confirms a form stands at the lower edge, and stays there. */
const ACTION_HEIGHT = responsiveSize(76);

/** The screens make room for what stands at the top, so that it never covers a title or a button. */
export function UnderNotices({ children }: { children: ReactNode }) {
  const needed = useNoticeRoom();
  const room = Math.max(needed, useDebounce(needed, PAUSE_MS));
  const isMoving = useDebounce(room, MOVING_MS) !== room;
  const hasAction = useOpenMoneyForms() > 0;
  const bottom = useBottomSafeArea() + ACTION_HEIGHT;
  return (
    <Animated.View style={[FILL, GLIDING, { paddingTop: room }]}>
      {children}
      {/*
       * A finger on its way to one button must not press another that has moved there. A slide that begins meanwhile is
       * meant for its slider: under the cover nothing would come of it, and nobody would know why.
       */}
      {isMoving && <View style={[COVER, hasAction && { bottom }]} testID="notices.moving" />}
    </Animated.View>
  );
}

const FILL = { flex: 1 } as const;
/** Driven from code, it would be set anew at every change of the address, and all screens laid out for it. */
const GLIDING = {
  transitionProperty: 'paddingTop',
  transitionDuration: MOTION_DURATION.standard,
  transitionTimingFunction: 'ease-out',
} as const;
const COVER = { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0 } as const;
