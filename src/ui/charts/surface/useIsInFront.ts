import { NavigationContext } from 'expo-router/react-navigation';
import { use, useEffect, useState, useSyncExternalStore } from 'react';
import { getAppState, subscribeToAppState } from '@/platform/appState';

const isAppShown = () => getAppState() !== 'background';

/** Whether the app is shown and no other screen covers this one. Also works outside of any screen. */
export function useIsInFront(): boolean {
  const navigation = use(NavigationContext);
  // The router warns when its focus is read during a render.
  const [isFocused, setFocused] = useState(true);
  useEffect(() => {
    const listener = () => setFocused(navigation?.isFocused() ?? true);
    listener();
    const stops = [navigation?.addListener('focus', listener), navigation?.addListener('blur', listener)];
    return () => {
      for (const stop of stops) stop?.();
    };
  }, [navigation]);
  return useSyncExternalStore(subscribeToAppState, isAppShown) && isFocused;
}
