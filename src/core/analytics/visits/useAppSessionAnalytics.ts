import { useEffect, useRef } from 'react';
import { getAppState, subscribeToAppState } from '@/platform/appState';
import { build } from '@/platform/build';
import { flushAnalytics } from '../delivery/deliveryQueue';
import { ANALYTICS_EVENTS } from '../events';
import { renewAnalyticsSession } from '../identity';
import { track } from '../track';

const SESSION_ENDS_AFTER_MS = 30 * 60 * 1000;
/** Nobody knows yet who visits. */
const undecided = new Set(['loading', 'checking']);

/**
 * Counts the visits to the app and hands over what is queued whenever the person comes or goes. Mount it
 * once, where it lives as long as the app. `authState` is "loading" or "checking" until it is known.
 */
export function useAppSessionAnalytics(authState: string): void {
  const visit = useRef({ authState, needed: true, startedBefore: false });

  useEffect(() => {
    visit.current.authState = authState;
    startVisit(visit.current);
  }, [authState]);

  useEffect(() => {
    let appState = getAppState();
    let leftAt: number | undefined;
    void flushAnalytics(true);
    return subscribeToAppState((next) => {
      const previous = appState;
      appState = next;
      if (next !== 'active') {
        if (previous === 'active') leftAt = Date.now();
      } else if (previous !== 'active') {
        if (leftAt !== undefined && Date.now() - leftAt >= SESSION_ENDS_AFTER_MS) visit.current.needed = true;
        leftAt = undefined;
        startVisit(visit.current);
      } else {
        return;
      }
      void flushAnalytics(true);
    });
  }, []);
}

function startVisit(visit: { authState: string; needed: boolean; startedBefore: boolean }): void {
  if (!visit.needed || getAppState() !== 'active' || undecided.has(visit.authState)) return;
  if (visit.startedBefore) renewAnalyticsSession();
  visit.startedBefore = true;
  visit.needed = false;
  void track(ANALYTICS_EVENTS.APP_SESSION_STARTED, {
    auth_state: visit.authState,
    build_channel: build.updateChannel ?? 'embedded',
  });
}
