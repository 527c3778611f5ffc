import { createContext, use } from 'react';
import { type LayoutChangeEvent, View, type ViewStyle } from 'react-native';
import { outOfReach } from '@/ui/layout/outOfReach';
import { EaseView } from '@/ui/motion/EaseView';
import { IsToldNow } from './CustomToast';
import { type ToastPosition, toastsAt, useHeldToasts, wasTold } from './heldToasts';
import { noteToastsHeight } from './noticeRoom';

/** How far the edge of a covered toast shows below the one in front of it. */
const EDGE = 9;
/** Edges below this many would only take room. */
const MOST_EDGES = 1;

/** Hears how tall a deck is. */
export const TellDeckHeight = createContext<((height: number) => void) | undefined>(undefined);

/** The toasts at one position take the room of one. Those that wait for their turn show their edges. */
export function ToastDeck({ position }: { position: ToastPosition }) {
  const toasts = toastsAt(useHeldToasts(), position);
  const tellHeight = use(TellDeckHeight);
  const noteHeight = ({ nativeEvent }: LayoutChangeEvent) => {
    const { height } = nativeEvent.layout;
    tellHeight?.(height);
    if (position === 'top-center') noteToastsHeight(height);
  };
  return (
    <View onLayout={noteHeight}>
      {toasts.map((toast, index) => {
        const { id, view } = toast;
        const depth = Math.min(toasts.length - 1 - index, MOST_EDGES);
        return (
          <EaseView
            key={id}
            {...outOfReach(depth > 0)}
            // The first one comes with the deck itself.
            initialAnimate={index > 0 ? { translateY: -EDGE, scale: 1 } : undefined}
            animate={{ translateY: depth * EDGE, scale: 1 - depth * 0.04 }}
            style={depth > 0 && COVERED}
          >
            <IsToldNow value={depth === 0 && !wasTold(toast)}>{view}</IsToldNow>
          </EaseView>
        );
      })}
    </View>
  );
}

/** As high as the toast in front, whatever it says itself. */
const COVERED: ViewStyle = {
  position: 'absolute',
  top: 0,
  right: 0,
  bottom: 0,
  left: 0,
  justifyContent: 'flex-end',
  overflow: 'hidden',
  pointerEvents: 'none',
};
