import { Redirect, Stack } from 'expo-router';
import type { ComponentProps } from 'react';
import { useAuth } from '@/core/auth/AuthProvider';
import { useSession } from '@/core/session';
import { cardScreenOptions, getPredictionScreenOptions } from '../rootScreenOptions';

/** The screens under "/prediction/" that open above the tabs. */
export const PredictionStackLayout = () => (
  <StackAboveTabs screenOptions={({ route }) => getPredictionScreenOptions(route)} />
);

/** The same for "/sports/": games, leagues and what leads to them. */
export const SportsDetailLayout = () => <StackAboveTabs screenOptions={cardScreenOptions} />;

/** The same for "/hip4/": Hyperliquid's outcome markets. */
export const Hip4DetailLayout = () => <StackAboveTabs screenOptions={cardScreenOptions} />;

/** The same for "/up-or-down/": the rounds themselves. */
export const UpOrDownDetailLayout = () => <StackAboveTabs screenOptions={cardScreenOptions} />;

/** The same for "/news": the daily brief and its archive. */
export const DailyBriefStackLayout = () => <StackAboveTabs screenOptions={cardScreenOptions} />;

function StackAboveTabs(props: ComponentProps<typeof Stack>) {
  const { isSignedIn } = useSession();
  const { isGuestMode } = useAuth();
  // A visitor has no sheets. Their link is kept until they have signed in.
  if (!isSignedIn && !isGuestMode) return <Redirect href="/" />;
  return <Stack {...props} />;
}
