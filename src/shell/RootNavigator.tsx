import * as SplashScreen from 'expo-splash-screen';
import { RootNavigatorContent } from './RootNavigatorContent';

// The native splash stays until the first screen can be drawn; the root content hides it.
SplashScreen.preventAutoHideAsync().catch(() => undefined);

export function RootNavigator() {
  return <RootNavigatorContent />;
}
