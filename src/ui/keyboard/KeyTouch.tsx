import { type ReactElement, type RefObject, useEffect, useLayoutEffect, useRef } from 'react';
import { GestureDetector, useLongPressGesture } from 'react-native-gesture-handler';

interface KeyTouchProps {
  /** A finger has come down, and may type by `type`. Its press means nothing more. */
  onTouch: () => void;
  type: () => void;
  disabled: boolean;
  children: ReactElement;
}

/** Nobody holds a key for so long: the gesture only tells of the touch, and leaves the press alone. */
const NEVER_MS = 3_600_000;

/** A finger that moves farther scrolls what the keys stand in, or drags its sheet. */
const FARTHEST_TAP = 16;

type Key = RefObject<() => void>;

/**
 * Keys that wait for the last one to be drawn. An owner adds a digit to the amount that it has drawn, and a busy phone would
 * lose the one before.
 */
const waiting: Key[] = [];
let typing: { type: () => void; timer: ReturnType<typeof setTimeout> } | undefined;
/** What an owner does not take over changes nothing that could be drawn. */
const LONGEST_WAIT_MS = 100;

function typeNext(): void {
  clearTimeout(typing?.timer);
  const type = waiting.shift()?.current;
  typing = type && { type, timer: setTimeout(typeNext, LONGEST_WAIT_MS) };
  type?.();
}

function typeInTurn(key: Key): void {
  waiting.push(key);
  if (!typing) typeNext();
}

/** The key under the last finger, which may still begin to scroll. */
let touched: Key | undefined;

function forget(key: Key): void {
  if (touched === key) touched = undefined;
}

function leave(key: Key | undefined): void {
  if (key === undefined || touched !== key) return;
  touched = undefined;
  typeInTurn(key);
}

function touchNext(key: Key): void {
  leave(touched);
  touched = key;
}

/**
 * Types when a finger leaves a key, or touches the next one. React Native gives a press to one view at a time: whoever types
 * with two thumbs touches the next key before they have left the last.
 */
export function KeyTouch({ onTouch, type, disabled, children }: KeyTouchProps) {
  const key = useRef(type);
  useLayoutEffect(() => {
    key.current = type;
  }, [type]);
  // Another `type` comes with another amount.
  useEffect(
    () => () => {
      if (typing?.type === type) typeNext();
    },
    [type],
  );
  useEffect(() => () => forget(key), []);
  const touch = useLongPressGesture({
    enabled: !disabled,
    minDuration: NEVER_MS,
    maxDistance: FARTHEST_TAP,
    // Fast thumbs touch keys at their edge, and leave them beside it.
    shouldCancelWhenOutside: false,
    disableReanimated: true,
    // The build gives such functions a copy of what they read outside: only others can change it.
    onBegin: () => {
      onTouch();
      touchNext(key);
    },
    onTouchesUp: () => leave(key),
    onTouchesCancel: () => forget(key),
  });
  return <GestureDetector gesture={touch}>{children}</GestureDetector>;
}
