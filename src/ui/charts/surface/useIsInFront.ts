import { NavigationContext } from 'expo-router/react-navigation';
import { use, useEffect, useMemo, useState } from 'react';
import { getAppState, subscribeToAppState } from '@/platform/appState';

const isAppShown = () => getAppState() !== 'background';

/** Tells whether the app is shown and no other screen covers this one, and when that may have changed. Draws nothing anew. */
export function useFrontWatch() {
  const navigation = use(NavigationContext);
  return useMemo(
    () => ({
      isInFront: (): boolean => isAppShown() && (navigation?.isFocused() ?? true),
      onChange(listener: () => void): () => void {
        const stops = [
          navigation?.addListener('focus', listener),
          navigation?.addListener('blur', listener),
          subscribeToAppState(listener),
        ];
        return () => {
          for (const stop of stops) stop?.();
        };
      },
    }),
    [navigation],
  );
}

/** Whether the app is shown and no other screen covers this one. Also works outside of any screen. */
export function useIsInFront(): boolean {
  const front = useFrontWatch();
  // The router warns when its focus is read during a render.
  const [isInFront, setInFront] = useState(isAppShown);
  useEffect(() => {
    const look = () => setInFront(front.isInFront());
    look();
    return front.onChange(look);
  }, [front]);
  return isInFront;
}
