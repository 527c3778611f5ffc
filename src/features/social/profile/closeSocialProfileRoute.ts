import type { Href } from 'expo-router';

/** Where those end up who opened a profile by its address. */
export const SOCIAL_PROFILE_FALLBACK_ROUTE = '/(tabs)/home';

interface LeavableRouter {
  canGoBack: () => boolean;
  back: () => void;
  dismissTo: (route: Href) => void;
  canDismiss?: () => boolean;
  dismiss?: () => void;
}

/** Leaves a profile for whatever it was opened from. */
export function closeSocialProfileRoute(router: LeavableRouter): void {
  if (router.canDismiss?.() && router.dismiss) router.dismiss();
  else if (router.canGoBack()) router.back();
  else router.dismissTo(SOCIAL_PROFILE_FALLBACK_ROUTE);
}
