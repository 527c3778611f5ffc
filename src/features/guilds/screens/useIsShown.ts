import { useIsFocused } from 'expo-router';
import { useEffect, useRef } from 'react';

/** Asked after a wait: whether the person is still on this screen, which then may lead them on. */
export function useIsShown(): () => boolean {
  const isFocused = useIsFocused();
  const isShown = useRef(false);
  useEffect(() => {
    isShown.current = isFocused;
    return () => {
      isShown.current = false;
    };
  }, [isFocused]);
  return () => isShown.current;
}
