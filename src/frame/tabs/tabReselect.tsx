import { createContext, type ReactNode, use, useEffect, useState } from 'react';
import { useReducedMotionPreference } from '@/ui/motion/reducedMotion';
import { useIsScreenShown } from '../useIsScreenShown';
import type { GlobalDestination } from './destinations';

type Registry = Map<GlobalDestination, () => void>;
const RegistryContext = createContext<Registry | null>(null);

/** Holds what each tab does when it is pressed while it is shown. */
export function GlobalTabReselectProvider({ children }: { children: ReactNode }) {
  const [registry] = useState<Registry>(() => new Map());
  return <RegistryContext value={registry}>{children}</RegistryContext>;
}

/** Lets a press on the tab that is already shown scroll this screen's list to its top. */
export function useGlobalTabScrollToTop(
  destination: GlobalDestination,
  scrollToTop: (animated: boolean) => void,
  enabled = true,
): void {
  const registry = use(RegistryContext);
  const isFocused = useIsScreenShown();
  const isMotionReduced = useReducedMotionPreference();
  useEffect(() => {
    if (!registry || !isFocused || !enabled) return;
    const scroll = () => scrollToTop(!isMotionReduced);
    registry.set(destination, scroll);
    return () => {
      // A screen that came later keeps its place.
      if (registry.get(destination) === scroll) registry.delete(destination);
    };
  }, [registry, isFocused, enabled, destination, scrollToTop, isMotionReduced]);
}

/** For the tab bar: scrolls the shown screen of a tab to its top, when it can. */
export function useGlobalTabReselect(): (destination: GlobalDestination) => void {
  const registry = use(RegistryContext);
  return (destination) => registry?.get(destination)?.();
}
