import { NativeTabs } from 'expo-router/native-tabs';
import { useGlobalDockVisible } from '@/frame/docks/globalDock';
import { ErrorBoundary } from '@/frame/ErrorBoundary';
import { late, useLate } from '@/ui/late';

const lateDock = late(() => import('./GlobalDock'), 'CurrentDock');

/** The dock as the content of the system tab bar's bottom accessory. */
export function GlobalDockNativeAccessory() {
  if (!useGlobalDockVisible()) return null;
  return (
    <ErrorBoundary location="dock.global" fallback={() => null}>
      <LateDock />
    </ErrorBoundary>
  );
}

const { usePlacement } = NativeTabs.BottomAccessory;

function LateDock() {
  const Dock = useLate(lateDock);
  const placement = usePlacement() === 'inline' ? 'inline' : 'regular';
  return Dock ? <Dock placement={placement} surface="system" /> : null;
}
