import type { ReactNode } from 'react';
import { GamificationProvider } from '@/features/rewards/GamificationProvider';
import { BridgeTrackerProvider } from '@/frame/trackers/BridgeTrackerProvider';
import { RequestTrackerProvider } from '@/frame/trackers/RequestTrackerProvider';
import { BridgeToastTrackerHost } from '../bridge/BridgeToastTrackerHost';
import { SheetFrame } from '../sheets/SheetFrame';
import { Hosts } from './Hosts';
import { HOSTS_ABOVE_SCREENS, HOSTS_BELOW_SCREENS } from './signedInHosts';

/** All that lives as long as one person is signed in. Their scopes go around the content, from the outside in. */
export function MPCProviders({ children }: { children: ReactNode }) {
  return (
    <BridgeTrackerProvider>
      <GamificationProvider>
        <RequestTrackerProvider>
          <MPCProvidersContent>{children}</MPCProvidersContent>
        </RequestTrackerProvider>
      </GamificationProvider>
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
