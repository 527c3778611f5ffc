import { type ReactNode, useRef } from 'react';
import Swipeable, { type SwipeableMethods } from 'react-native-gesture-handler/ReanimatedSwipeable';
import { ignoreClickAfterDrag } from '@/ui/gestures/dragClicks';
import { useSwipeHintAnimation } from '@/ui/gestures/useSwipeHintAnimation';

/** So far a row must be moved to stay open. */
const THRESHOLD = 80;

export interface SwipeHintRowProps {
  /** Shows for a moment what is under the row. */
  autoSwipeHint?: boolean;
  onAutoSwipeHintComplete?: () => void;
  /** Uncovered by swiping the row to the left; `uncover` does the same for who uses a keyboard. */
  renderRightActions: (uncover: () => void) => ReactNode;
  children: ReactNode;
}

/** A row of the watchlist over its actions. */
export function SwipeHintRow({
  autoSwipeHint = false,
  onAutoSwipeHintComplete,
  renderRightActions,
  children,
}: SwipeHintRowProps) {
  const row = useRef<SwipeableMethods>(null);
  useSwipeHintAnimation({
    enabled: autoSwipeHint,
    swipeableRef: row,
    mode: 'right',
    onComplete: onAutoSwipeHintComplete,
  });
  return (
    <Swipeable
      ref={row}
      friction={2}
      rightThreshold={THRESHOLD}
      overshootRight={false}
      // The list scrolls, unless a finger clearly moves sideways.
      dragOffsetFromLeft={24}
      dragOffsetFromRight={-24}
      onSwipeableOpenStartDrag={ignoreClickAfterDrag}
      onSwipeableCloseStartDrag={ignoreClickAfterDrag}
      renderRightActions={(_progress, _translation, methods) => renderRightActions(() => methods.openRight())}
    >
      {children}
    </Swipeable>
  );
}
