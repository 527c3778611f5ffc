import { late } from '@/ui/late';
import { AppProviders } from './AppProviders';
import { Hosts, type HostTable } from './hosts/Hosts';
import { AnimatedSplash } from './start/AnimatedSplash';
import { SkiaShaderWarmup } from './start/SkiaShaderWarmup';

const OVERLAYS: HostTable = {
  updates: late(() => import('./updates/AppUpdates'), 'AppUpdates'),
};

/** The root of the route tree. What it hands over as children is drawn above everything, toasts included. */
export function RootLayout() {
  return (
    <AppProviders>
      <Hosts hosts={OVERLAYS} />
      <SkiaShaderWarmup />
      <AnimatedSplash />
    </AppProviders>
  );
}
