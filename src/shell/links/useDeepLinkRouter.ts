import { type Href, router, useGlobalSearchParams, usePathname } from 'expo-router';
import { useEffect, useEffectEvent, useRef } from 'react';
import { ANALYTICS_EVENTS, getFeatureForPath, track } from '@/core/analytics';
import { useAuth } from '@/core/auth/AuthProvider';
import { getSessionState } from '@/core/session';
import { deviceHome, personHome } from '@/core/stores/homes';
import { DEFERRED_DEEP_LINK_KEY, parseDeferrablePath } from '@/features/onboarding/deferredLink';
import { useLaunchFlowEnvironmentStore } from '@/frame/launchFlowEnvironment';
import { whenIdle } from '@/platform/idle';
import { getInitialLink, subscribeToLinks } from '@/platform/links';

/** The phone names the same launch link for as long as the app runs. Asked twice, it would go to the next person. */
let isLaunchLinkTaken = false;

const isSignedIn = () => getSessionState().status === 'signed_in';

function defer(link: string): void {
  const path = parseDeferrablePath(link);
  if (!path) return;
  void track(ANALYTICS_EVENTS.DEEP_LINK_RECEIVED, { feature: getFeatureForPath(path), deferred: true });
  try {
    // A link for somebody who only waits for their profile leaves with them.
    (isSignedIn() ? personHome : deviceHome).fast.setItem(DEFERRED_DEEP_LINK_KEY, path);
  } catch {
    // A full store: the link is only opened now.
  }
}

async function takeLaunchLink(): Promise<void> {
  if (isLaunchLinkTaken) return;
  isLaunchLinkTaken = true;
  const link = await getInitialLink().catch(() => null);
  // For somebody who is signed in, the route stack has opened it.
  if (link && !isSignedIn()) defer(link);
}

/** Keeps the last link that came while nobody was signed in, and opens it once somebody is through their welcome. */
export function useDeepLinkRouter(): void {
  const { isAuthenticated, user } = useAuth();
  const userId = user && String(user.id);
  const readyUserId = useLaunchFlowEnvironmentStore((state) => state.readyUserId);
  const pathname = usePathname();
  const params = useGlobalSearchParams();
  const replayedFor = useRef<string | null>(null);

  useEffect(() => void takeLaunchLink(), []);
  useEffect(() => (isAuthenticated ? undefined : subscribeToLinks(defer)), [isAuthenticated]);

  const open = useEffectEvent((path: string) => {
    const target = new URL(path, 'https://app.invalid');
    const isThere =
      target.pathname === pathname &&
      [...target.searchParams].every(([name, value]) => params[name] === value);
    if (isThere) return;
    router.push(path as Href);
    void track(ANALYTICS_EVENTS.DEEP_LINK_REPLAYED, { feature: getFeatureForPath(path) });
  });

  useEffect(() => {
    if (userId === null) replayedFor.current = null;
    if (userId === null || readyUserId !== userId || replayedFor.current === userId) return;
    const path = deviceHome.fast.getItem(DEFERRED_DEEP_LINK_KEY);
    if (!path) return;
    return whenIdle(() => {
      if (useLaunchFlowEnvironmentStore.getState().readyUserId !== userId) return;
      personHome.fast.removeItem(DEFERRED_DEEP_LINK_KEY);
      replayedFor.current = userId;
      open(path);
    });
  }, [userId, readyUserId]);
}
