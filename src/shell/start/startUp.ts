import * as SplashScreen from 'expo-splash-screen';
import { queryClient } from '@/core/query';
import { prefetchAppVersionData } from '@/core/sdk/appVersion';
import { restore } from '@/core/session';
import { registerAll } from './registrations';
import { loadCriticalAssets } from './useCriticalAssetsLoaded';

/** What happens once, before anything is drawn. */
export function startUp(): void {
  // The native splash stays until the first screen can be drawn; the root content hides it.
  SplashScreen.preventAutoHideAsync().catch(() => undefined);
  // Before the session is restored, which may finish a sign-out that the last run began.
  registerAll();
  // Asked for now, so that the first screen waits for none of them: who is signed in, the typefaces, the flags.
  void restore();
  void loadCriticalAssets();
  void prefetchAppVersionData(queryClient);
}
