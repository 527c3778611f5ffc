import { Redirect, Stack } from 'expo-router';
import { useAuth } from '@/core/auth/AuthProvider';
import { useSession } from '@/core/session';
import { actionModalScreenOptions, cardScreenOptions } from '../rootScreenOptions';

const MODALS = ['first-prediction', 'search', 'social/search'];

/** How a screen of the stack comes and goes, by the name of its route. */
function getScreenOptions(routeName: string) {
  if (MODALS.includes(routeName)) return { ...actionModalScreenOptions, gestureEnabled: true };
  return { ...cardScreenOptions, animationMatchesGesture: routeName === 'category/[slug]' };
}

/** The screens under "/prediction/" that open above the tabs. */
export function PredictionStackLayout() {
  const { isSignedIn } = useSession();
  const { isGuestMode } = useAuth();
  // A visitor has no sheets. Their link is kept until they have signed in.
  if (!isSignedIn && !isGuestMode) return <Redirect href="/" />;
  return <Stack screenOptions={({ route }) => getScreenOptions(route.name)} />;
}
