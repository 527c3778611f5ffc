import { useNavigation } from 'expo-router';
import { useEffect, useLayoutEffect, useRef } from 'react';

/** Runs once the screen is gone, however the person left it: by a button, a swipe or the phone's own way back. */
export function useOnRemoved(work: () => void): void {
  const navigation = useNavigation();
  const latest = useRef(work);
  useLayoutEffect(() => {
    latest.current = work;
  });
  useEffect(() => {
    const stop = navigation.addListener('removed', () => latest.current());
    // The event comes after the last clean-up.
    return () => queueMicrotask(stop);
  }, [navigation]);
}
