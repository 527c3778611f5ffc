import { usePathname } from 'expo-router';
import { useDeferredValue } from 'react';
import { ErrorBoundary } from '@/frame/ErrorBoundary';
import { useBottomTabVisibilityStore } from '@/frame/tabs/tabVisibility';
import { late, useLate } from '@/ui/late';
import { showsRightEdgeMenu } from './edge/rightEdgePaths';
import { useHasUserName } from './useHasUserName';

const rightEdgeMenu = late(() => import('./edge/RootRightEdgeMenu'), 'RootRightEdgeMenu');

/** What stands over the screens of somebody who is signed in. */
export function AuthenticatedAppChrome({
  canAccessAuthenticatedApp,
  isGuest,
}: {
  canAccessAuthenticatedApp: boolean;
  isGuest: boolean;
}) {
  // A new screen is drawn first.
  const pathname = useDeferredValue(usePathname());
  const isTabBarHidden = useBottomTabVisibilityStore(({ hidden }) => hidden);
  const hasUserName = useHasUserName();
  if (!canAccessAuthenticatedApp || isGuest || isTabBarHidden || !hasUserName) return null;
  // Every start passes "/" on its way to a screen.
  if (pathname === '/' || !showsRightEdgeMenu(pathname)) return null;
  return (
    <ErrorBoundary location="menu.rightEdge" fallback={() => null}>
      <LateMenu pathname={pathname} />
    </ErrorBoundary>
  );
}

function LateMenu({ pathname }: { pathname: string }) {
  const Menu = useLate(rightEdgeMenu);
  return Menu ? <Menu pathname={pathname} /> : null;
}
