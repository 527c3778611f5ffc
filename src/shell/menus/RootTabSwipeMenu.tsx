import { useIsFocused, usePathname } from 'expo-router';
import { type ReactNode, useDeferredValue, useEffect } from 'react';
import { ErrorBoundary } from '@/frame/ErrorBoundary';
import { useAppSwipeMenuStore } from '@/frame/menus/swipeMenu';
import { type GlobalDestination, getGlobalDestinationForPath } from '@/frame/tabs/destinations';
import { whenIdle } from '@/platform/idle';
import { late, useLate } from '@/ui/late';
import { FailureNotice } from '../failures/FailureNotice';
import { useSplashStore } from '../start/splashStore';
import { AppSwipeMenuShell } from './AppSwipeMenuShell';
import { useHasUserName } from './useHasUserName';

const drawerContent = late(() => import('./RootDrawerContent'), 'RootDrawerContent');

function LateDrawerContent() {
  const Content = useLate(drawerContent);
  return Content ? <Content /> : null;
}

const menuContent = (
  <ErrorBoundary
    location="menu.side"
    fallback={(retry, error) => <FailureNotice error={error} onRetry={retry} testID="menu.failure" />}
  >
    <LateDrawerContent />
  </ErrorBoundary>
);

const PAGED_TABS: readonly (GlobalDestination | null)[] = ['markets', 'sports', 'feed'];

/** The side menu under the tabs. It opens on their first screens only. */
export function RootTabSwipeMenu({ children }: { children: ReactNode }) {
  const tab = getGlobalDestinationForPath(usePathname());
  // Tabs can be pushed over tabs. Only those on top have a menu.
  const isFocused = useIsFocused();
  const isOnTop = useHasUserName() && tab !== null && isFocused;
  // What covers the tabs is drawn before they learn of it. A browser styles all that is under a drag anew when the drag
  // comes or goes, so that waits both times.
  const takesDrags = useDeferredValue(isOnTop);
  const enabled = isOnTop || takesDrags;
  const { openRequestId, handledRequestId, markOpenRequestHandled } = useAppSwipeMenuStore();
  const isPainted = useSplashStore((state) => state.isFirstScreenPainted);
  useEffect(() => {
    // What fails here is asked for again by the opening.
    if (takesDrags && isPainted) return whenIdle(() => void drawerContent.load().catch(() => undefined));
  }, [takesDrags, isPainted]);
  return (
    <AppSwipeMenuShell
      enabled={enabled}
      takesDrags={takesDrags}
      hasPages={PAGED_TABS.includes(tab)}
      menuContent={menuContent}
      openRequestId={openRequestId > handledRequestId ? openRequestId : 0}
      onOpenRequestHandled={markOpenRequestHandled}
    >
      {children}
    </AppSwipeMenuShell>
  );
}
