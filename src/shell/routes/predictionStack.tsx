import { Redirect, Stack } from 'expo-router';
import { useAuth } from '@/core/auth/AuthProvider';
import { useSession } from '@/core/session';
import { getPredictionScreenOptions } from '../rootScreenOptions';

/** The screens under "/prediction/" that open above the tabs. */
export function PredictionStackLayout() {
  const { isSignedIn } = useSession();
  const { isGuestMode } = useAuth();
  // A visitor has no sheets. Their link is kept until they have signed in.
  if (!isSignedIn && !isGuestMode) return <Redirect href="/" />;
  return <Stack screenOptions={({ route }) => getPredictionScreenOptions(route.name)} />;
}
