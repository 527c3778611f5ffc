import { useRef } from 'react';
import { type GestureResponderEvent, Pressable } from 'react-native';
import { MOTION_CURVES, MOTION_DURATION } from './motionTokens';
import { type PressFeedbackOptions, resolveMotionPressableFeedback } from './pressLevels';
import { useReducedMotionPreference } from './reducedMotion';

/** The platform's pressable, able to take the style of `usePressFeedback`. A plain re-export would pass by its styles. */
export const FeedbackPressable = Pressable;

const CURVE = `cubic-bezier(${MOTION_CURVES.enterExit})`;

function ease(element: HTMLElement, duration: number, opacity: string, transform: string): void {
  const { style } = element;
  style.transition = `opacity ${duration}ms ${CURVE}, transform ${duration}ms ${CURVE}`;
  style.opacity = opacity;
  style.transform = transform;
}

/**
 * The give of a pressed control. The browser runs it beside the page's own work: stepping through it here would hold up
 * what the press opens, frame by frame.
 */
export function usePressFeedback({
  feedback,
  tone,
  disabled,
  disabledOpacity = 1,
  onPressIn,
  onPressOut,
}: PressFeedbackOptions) {
  const reducedMotion = useReducedMotionPreference();
  const { pressedScale, pressedOpacity } = resolveMotionPressableFeedback({ feedback, tone, reducedMotion });
  const pressed = useRef<HTMLElement>(undefined);

  return {
    /** Comes last in the pressable's style. */
    style: { opacity: disabled ? disabledOpacity : 1 },
    handlers: {
      onPressIn(event: GestureResponderEvent) {
        if (!disabled) {
          pressed.current = event.currentTarget as unknown as HTMLElement;
          ease(pressed.current, MOTION_DURATION.pressIn, `${pressedOpacity}`, `scale(${pressedScale})`);
        }
        onPressIn?.(event);
      },
      onPressOut(event: GestureResponderEvent) {
        if (pressed.current) ease(pressed.current, MOTION_DURATION.pressOut, '', '');
        pressed.current = undefined;
        onPressOut?.(event);
      },
    },
  };
}
