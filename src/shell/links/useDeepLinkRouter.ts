import { type Href, router, useGlobalSearchParams, usePathname } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';
import { ANALYTICS_EVENTS, getFeatureForPath, track } from '@/core/analytics';
import { useAuth } from '@/core/auth/AuthProvider';
import { useAuthStore } from '@/core/auth/authStore';
import { getSessionState, useSession } from '@/core/session';
import { deviceHome } from '@/core/stores/homes';
import { DEFERRED_DEEP_LINK_KEY, parseDeferrablePath } from '@/features/onboarding/deferredLink';
import { useLaunchFlowEnvironmentStore } from '@/frame/launchFlowEnvironment';
import { whenIdle } from '@/platform/idle';
import { getInitialLink, subscribeToLinks } from '@/platform/links';

/** The phone names the same launch link for as long as the app runs. Asked twice, it would go to the next person. */
let isLaunchLinkTaken = false;

function defer(link: string): void {
  const path = parseDeferrablePath(link);
  if (!path) return;
  void track(ANALYTICS_EVENTS.DEEP_LINK_RECEIVED, { feature: getFeatureForPath(path), deferred: true });
  try {
    deviceHome.fast.setItem(DEFERRED_DEEP_LINK_KEY, path);
  } catch {
    // A full store: the link is only opened now.
  }
}

async function takeLaunchLink(): Promise<void> {
  if (isLaunchLinkTaken) return;
  isLaunchLinkTaken = true;
  // For members and guests, the route stack has opened it. A choice to look around that is read later comes too late.
  const isOpened = getSessionState().status === 'signed_in' || useAuthStore.getState().isGuestMode;
  const link = await getInitialLink().catch(() => null);
  if (link && !isOpened) defer(link);
}

/**
 * Keeps the last link that came while nobody was in. It opens once, for whoever comes in first: for a guest among the
 * markets, for a member once they are through their welcome.
 */
export function useDeepLinkRouter(): void {
  const { isSignedIn } = useSession();
  const { isGuestMode, user } = useAuth();
  const userId = user && String(user.id);
  const isWelcomed = useLaunchFlowEnvironmentStore(
    ({ readyUserId }) => userId !== null && readyUserId === userId,
  );
  const pathname = usePathname();
  const params = useGlobalSearchParams();
  const isOutside = !isSignedIn && !isGuestMode;
  // The entry leads a guest on, over whatever has been opened from it.
  const isReady = isWelcomed || (isGuestMode && pathname !== '/');

  useEffect(() => void takeLaunchLink(), []);
  useEffect(() => (isOutside ? subscribeToLinks(defer) : undefined), [isOutside]);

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
    if (!isReady) return;
    const path = deviceHome.fast.getItem(DEFERRED_DEEP_LINK_KEY);
    if (!path) return;
    return whenIdle(() => {
      const { readyUserId } = useLaunchFlowEnvironmentStore.getState();
      if (readyUserId !== userId) return;
      deviceHome.fast.removeItem(DEFERRED_DEEP_LINK_KEY);
      open(path);
    });
  }, [isReady, userId]);
}
