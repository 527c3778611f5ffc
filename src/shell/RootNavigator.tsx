import { Suspense } from 'react';
import { useAuth } from '@/core/auth/AuthProvider';
import { useSession } from '@/core/session';
import { GamificationProvider } from '@/features/rewards/GamificationProvider';
import { MPCProviders } from './hosts/MPCProviders';
import { RootNavigatorContent } from './RootNavigatorContent';
import { SheetFrame } from './sheets/SheetFrame';
import { Loading } from './start/Loading';

/**
 * Chooses the tree that a signed-in person, a guest or a visitor gets. Another person, or another of the three,
 * gets everything below built anew, so that no screen keeps what belongs to somebody else.
 */
export function RootNavigator() {
  const { isRestoring, isSignedIn, subject } = useSession();
  const { isGuestMode } = useAuth();
  // The splash covers the moment in which nobody knows yet who is there.
  if (isRestoring) return null;
  if (isSignedIn) {
    return (
      <Suspense fallback={<Loading />}>
        <MPCProviders key={subject ?? 'mpc'}>
          <RootNavigatorContent />
        </MPCProviders>
      </Suspense>
    );
  }
  if (!isGuestMode) return <RootNavigatorContent key="signed-out" isStranger />;
  return (
    <GamificationProvider key="guest">
      <SheetFrame>
        <RootNavigatorContent />
      </SheetFrame>
    </GamificationProvider>
  );
}
