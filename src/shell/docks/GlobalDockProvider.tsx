import { type ReactNode, useEffect, useState } from 'react';
import { useSession } from '@/core/session';
import { useGlobalDockVisible } from '@/frame/docks/globalDock';
import { ErrorBoundary } from '@/frame/ErrorBoundary';
import { late, useLate } from '@/ui/late';
import { Hosts, type HostTable } from '../hosts/Hosts';
import { HEAD_START_MS } from '../start/usePrefetchWhenIdle';
import { DockEnabledContext } from './dockEnabled';

// The tabs load this file with the app. The dock itself comes when the first cards have had their time.
const SOURCE: HostTable = { globalDock: late(() => import('./GlobalDock'), 'GlobalDockSource') };
const lateFloatingDock = late(() => import('./GlobalDock'), 'FloatingDock');

/** Works out the dock's value once for all tabs. A guest has none. */
export function GlobalDockProvider({ enabled, children }: { enabled: boolean; children: ReactNode }) {
  const { isSignedIn } = useSession();
  const [isDue, setDue] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setDue(true), HEAD_START_MS);
    return () => clearTimeout(timer);
  }, []);
  return (
    <DockEnabledContext value={enabled}>
      {children}
      {isSignedIn && isDue && <Hosts hosts={SOURCE} />}
    </DockEnabledContext>
  );
}

/** The dock over the app's own tab bar. `bottom` is the distance from the screen's lower edge to the bar's top. */
export function GlobalDockFallback({ bottom }: { bottom: number }) {
  if (!useGlobalDockVisible()) return null;
  return (
    <ErrorBoundary location="dock.global" fallback={() => null}>
      <LateFloatingDock bottom={bottom} />
    </ErrorBoundary>
  );
}

function LateFloatingDock({ bottom }: { bottom: number }) {
  const FloatingDock = useLate(lateFloatingDock);
  return FloatingDock ? <FloatingDock bottom={bottom} /> : null;
}
