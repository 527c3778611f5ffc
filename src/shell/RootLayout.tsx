import { AppProviders } from './AppProviders';
import { AnimatedSplash } from './start/AnimatedSplash';
import { SkiaShaderWarmup } from './start/SkiaShaderWarmup';

/** The root of the route tree. What it hands over as children is drawn above everything, toasts included. */
export function RootLayout() {
  return (
    <AppProviders>
      <SkiaShaderWarmup />
      <AnimatedSplash />
    </AppProviders>
  );
}
