import { usePathname } from 'expo-router';
import { type ReactNode, useDeferredValue } from 'react';
import { getGlobalDestinationForPath } from '@/frame/tabs/destinations';
import { useFloatingBottomBarOffset } from '@/frame/tabs/tabBarMetrics';
import { useBottomTabVisibilityStore } from '@/frame/tabs/tabVisibility';
import { GlobalDockFallback, GlobalDockProvider } from './GlobalDockProvider';

interface TabsDockProps {
  /** False under the system's tab bar, which holds `GlobalDockNativeAccessory` itself. */
  floating?: boolean;
  children: ReactNode;
}

/** Puts the dock over the first screen of each tab. It goes when the tab bar does. */
export function TabsDock({ floating = true, children }: TabsDockProps) {
  const isTabRoot = getGlobalDestinationForPath(usePathname()) !== null;
  const isBarHidden = useBottomTabVisibilityStore(({ hidden }) => hidden);
  const barHeight = useFloatingBottomBarOffset();
  // What opens over the tabs is drawn before the dock below it goes.
  const isEnabled = useDeferredValue(isTabRoot && !isBarHidden);
  return (
    <GlobalDockProvider enabled={isEnabled}>
      {children}
      {floating && <GlobalDockFallback bottom={barHeight} />}
    </GlobalDockProvider>
  );
}
