import { router, usePathname } from 'expo-router';
import { createContext, type ReactNode, useContext } from 'react';
import { haptics } from '@/ui/haptics';
import { goBack } from '../goBack';
import { requestAppSwipeMenuOpen } from './swipeMenu';

interface SettingsDrawer {
  /** Goes to the portfolio, with the side menu open. */
  openSettingsDrawer(): void;
  /** Leaves a settings screen. Elsewhere it does nothing. */
  closeSettingsDrawer(): void;
}

export const SettingsDrawerContext = createContext<SettingsDrawer>({
  openSettingsDrawer: () => undefined,
  closeSettingsDrawer: () => undefined,
});

export function useSettingsDrawer(): SettingsDrawer {
  return useContext(SettingsDrawerContext);
}

export function SettingsDrawerProvider({ children }: { children: ReactNode }) {
  const isInSettings = usePathname().startsWith('/settings');
  const drawer: SettingsDrawer = {
    openSettingsDrawer() {
      haptics.sheet();
      requestAppSwipeMenuOpen();
      if (isInSettings) router.replace('/(tabs)/home');
      else router.push('/(tabs)/home');
    },
    closeSettingsDrawer() {
      if (isInSettings) goBack();
    },
  };
  return <SettingsDrawerContext value={drawer}>{children}</SettingsDrawerContext>;
}
