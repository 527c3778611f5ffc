import { type ReactNode, useLayoutEffect } from 'react';
import type { LayoutRectangle, View } from 'react-native';
import {
  useKeyboardContext,
  useKeyboardHandler,
  useWindowDimensions,
} from 'react-native-keyboard-controller';
import Animated, { measure, useAnimatedRef, useAnimatedStyle, useSharedValue } from 'react-native-reanimated';

/**
 * Ends above the phone's keyboard while that is up. The app reaches from edge to edge, where the system no longer makes
 * room by itself: forms stand in this, or the keyboard would cover them.
 *
 * Where it ends is measured as the keyboard moves. At its first layout a page may not be on the screen yet.
 */
export function KeyboardRoom({ children }: { children: ReactNode }) {
  const room = useAnimatedRef<View>();
  const { height: windowHeight } = useWindowDimensions();
  const { height: offset } = useKeyboardContext().reanimated;
  const keyboardHeight = useSharedValue(0);
  const layout = useSharedValue<LayoutRectangle | null>(null);
  // The keyboard may have been up before.
  useLayoutEffect(() => keyboardHeight.set(-offset.get()), [keyboardHeight, offset]);
  const follow = (keyboard: { height: number }) => {
    'worklet';
    keyboardHeight.set(keyboard.height);
  };
  useKeyboardHandler({ onMove: follow, onInteractive: follow, onEnd: follow }, []);
  const clear = useAnimatedStyle(() => {
    const place = layout.get() && keyboardHeight.get() > 0 ? measure(room) : null;
    const end = place ? place.pageY + place.height : 0;
    return { paddingBottom: Math.max(0, end + keyboardHeight.get() - windowHeight) };
  });
  return (
    <Animated.View
      ref={room}
      onLayout={({ nativeEvent }) => layout.set(nativeEvent.layout)}
      style={[{ flex: 1 }, clear]}
    >
      {children}
    </Animated.View>
  );
}
