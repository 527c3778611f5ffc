import { router } from 'expo-router';
import { GLOBAL_DESTINATION_ROUTES } from './tabs/destinations';

/** Where every positions button leads. They have no screen of their own yet, and stand on the portfolio tab. */
export function openPositions(): void {
  // Back to the tabs that are open already, not to a second set of them.
  if (router.canDismiss()) router.dismissTo(GLOBAL_DESTINATION_ROUTES.portfolio);
  else router.navigate(GLOBAL_DESTINATION_ROUTES.portfolio);
}
