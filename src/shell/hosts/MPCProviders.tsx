import { type ReactNode, useEffect } from 'react';
import { useAuth } from '@/core/auth/AuthProvider';
import { useLaunchFlowEnvironmentStore } from '@/frame/launchFlowEnvironment';
import { BridgeTrackerProvider } from '@/frame/trackers/BridgeTrackerProvider';
import { RequestTrackerProvider } from '@/frame/trackers/RequestTrackerProvider';
import { BridgeToastTrackerHost } from '../bridge/BridgeToastTrackerHost';
import { SheetFrame } from '../sheets/SheetFrame';
import { useSplashStore } from '../start/splashStore';
import { Hosts } from './Hosts';
import { HOSTS_ABOVE_SCREENS, HOSTS_BELOW_SCREENS } from './signedInHosts';

/** All that lives as long as one person is signed in. Their scopes go around the content, from the outside in. */
export function MPCProviders({ children }: { children: ReactNode }) {
  return (
    <BridgeTrackerProvider>
      <RequestTrackerProvider>
        <MPCProvidersContent>
          <ReadyWithProfile>{children}</ReadyWithProfile>
        </MPCProvidersContent>
      </RequestTrackerProvider>
    </BridgeTrackerProvider>
  );
}

/** The screens between their hosts, and the shared sheets over all of them. */
export function MPCProvidersContent({ children }: { children: ReactNode }) {
  return (
    <SheetFrame>
      <Hosts hosts={HOSTS_BELOW_SCREENS} />
      {children}
      <Hosts hosts={HOSTS_ABOVE_SCREENS} />
      <BridgeToastTrackerHost />
    </SheetFrame>
  );
}

const { setReadyUserId } = useLaunchFlowEnvironmentStore.getState();

/** There is no welcome after signing in: a person is ready once their profile is there and a screen stands. */
function ReadyWithProfile({ children }: { children: ReactNode }) {
  const userId = useAuth().user?.id;
  const isPainted = useSplashStore((state) => state.isFirstScreenPainted);
  useEffect(() => {
    if (userId === undefined || !isPainted) return;
    setReadyUserId(String(userId));
    return () => setReadyUserId(null);
  }, [userId, isPainted]);
  return children;
}
