import { type ComponentRef, useRef, useState } from 'react';
import type { TextInput } from 'react-native';
import { useSharedValue, withSpring, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { haptics } from '@/ui/haptics';
import { withoutClearedText } from './searchBarRules';

export interface SearchFieldHandlers {
  /** After every edit, also one that leaves the field empty. */
  onSearch?: (text: string) => void;
  /** The clear control or cancel has emptied the field; `onSearch` is not called for it. */
  onClear?: () => void;
}

const TEXT_FADE = { duration: 150 };
const CONTROL_FADE = { duration: 200 };

/** What the search bar holds, and the values that move it. */
export function useSearchField({ onSearch, onClear }: SearchFieldHandlers) {
  const input = useRef<ComponentRef<typeof TextInput>>(null);
  const [query, setQuery] = useState('');
  const [isFocused, setIsFocused] = useState(false);
  /** The text that was cleared and is still fading out. */
  const fading = useRef<string | null>(null);
  const focusProgress = useSharedValue(0);
  const clearScale = useSharedValue(0);
  const clearOpacity = useSharedValue(0);
  const textOpacity = useSharedValue(1);

  const endFade = () => {
    if (fading.current === null) return;
    fading.current = null;
    setQuery('');
    textOpacity.set(withTiming(1, TEXT_FADE));
  };
  const hideClearControl = () => {
    clearScale.set(withTiming(0));
    clearOpacity.set(withTiming(0, CONTROL_FADE));
  };
  const edit = (typed: string) => {
    const text = fading.current === null ? typed : withoutClearedText(typed, fading.current);
    fading.current = null;
    setQuery(text);
    clearScale.set(withSpring(text ? 1 : 0));
    clearOpacity.set(withTiming(text ? 1 : 0, CONTROL_FADE));
    textOpacity.set(withTiming(1, TEXT_FADE));
    onSearch?.(text);
  };
  const clear = () => {
    fading.current = query;
    textOpacity.set(
      withTiming(0, TEXT_FADE, (isFinished) => {
        if (isFinished) scheduleOnRN(endFade);
      }),
    );
    hideClearControl();
    onClear?.();
    input.current?.focus();
  };
  const cancel = () => {
    input.current?.blur();
    setIsFocused(false);
    setQuery('');
    endFade();
    haptics.tap();
    onClear?.();
    focusProgress.set(withTiming(0));
    hideClearControl();
  };
  const focus = () => {
    setIsFocused(true);
    focusProgress.set(withTiming(1));
  };
  const blur = () => {
    setIsFocused(false);
    if (query === '') focusProgress.set(withTiming(0));
  };
  const motion = { focusProgress, clearScale, clearOpacity, textOpacity };
  return { input, query, isFocused, motion, edit, clear, cancel, focus, blur };
}
