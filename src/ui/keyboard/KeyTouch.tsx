import { type ReactElement, type RefObject, useEffect, useLayoutEffect, useRef } from 'react';
import { GestureDetector, useLongPressGesture } from 'react-native-gesture-handler';

interface KeyTouchProps {
  /** A finger has come down, and types by `type`. Its press means nothing more. */
  onTouch: () => void;
  type: () => void;
  disabled: boolean;
  children: ReactElement;
}

/** Nobody holds a key for so long: the gesture only tells of the touch, and leaves the press alone. */
const NEVER_MS = 3_600_000;

type Key = RefObject<() => void>;

/**
 * Keys that wait for the last one to be drawn. An owner adds a digit to the amount that it has drawn, and a busy phone would
 * lose the one before.
 */
const waiting: Key[] = [];
let typing: { key: Key; timer: ReturnType<typeof setTimeout> } | undefined;
/** What an owner does not take over changes nothing that could be drawn. */
const LONGEST_WAIT_MS = 100;

function typeNext(): void {
  clearTimeout(typing?.timer);
  const key = waiting.shift();
  typing = key && { key, timer: setTimeout(typeNext, LONGEST_WAIT_MS) };
  key?.current();
}

function typeInTurn(key: Key): void {
  waiting.push(key);
  if (!typing) typeNext();
}

/**
 * Types when a finger comes down on a key. React Native gives a press to one view at a time: whoever types with two thumbs
 * touches the next key before they have left the last.
 */
export function KeyTouch({ onTouch, type, disabled, children }: KeyTouchProps) {
  const key = useRef(type);
  useLayoutEffect(() => {
    key.current = type;
  }, [type]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another `type` comes with another amount.
  useEffect(() => {
    if (typing?.key === key) typeNext();
  }, [type]);
  const touch = useLongPressGesture({
    enabled: !disabled,
    minDuration: NEVER_MS,
    disableReanimated: true,
    onBegin: () => {
      onTouch();
      typeInTurn(key);
    },
  });
  return <GestureDetector gesture={touch}>{children}</GestureDetector>;
}
