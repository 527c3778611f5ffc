import type { Href } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { useSimpleNavigationGuard } from '@/frame/navigationGuard';
import { setGlobalTabBarMinimized, useGlobalTabBarMotionState } from '@/frame/tabs/tabBarMotion';
import { haptics } from '@/ui/haptics';
import { useReducedMotionPreference } from '@/ui/motion/reducedMotion';
import type { PagerHandle, PagerViewProps } from '@/ui/pager/pagerProps';
import { usePagerProgress } from '@/ui/pager/usePagerProgress';
import {
  isSportsDiscoveryMode,
  SPORTS_DISCOVERY_MODES,
  type SportsDiscoveryMode,
} from '../discoveryModeStore';
import { useSportsNavigationStore } from '../sportsNavigationStore';

const PAGES: readonly string[] = SPORTS_DISCOVERY_MODES;
/** The page of a mode; −1 for a sport. */
const pageOf = (view: string): number => PAGES.indexOf(view);

/**
 * What the sports hub shows: one of its three pages, side by side in a pager, or a sport. A sport lies over the pager,
 * which waits below as it was left.
 */
export function useSportsExplore() {
  const [view, setView] = useState<string>(SPORTS_DISCOVERY_MODES[0]);
  /** Where "All" leads. */
  const lastMode = useRef<SportsDiscoveryMode>(SPORTS_DISCOVERY_MODES[0]);
  /** Where the pager is on its way to by a choice, not by a swipe. */
  const pendingPage = useRef<number | null>(null);
  const pagerPage = useRef(0);
  const pager = useRef<PagerHandle>(null);
  const progress = usePagerProgress();
  const isStill = useReducedMotionPreference();
  const barMotion = useGlobalTabBarMotionState();
  const { push } = useSimpleNavigationGuard();
  const { setSelectedLeague } = useSportsNavigationStore.getState();

  const show = (next: string) => {
    pendingPage.current = null;
    // The list may stand at its top, where the header belongs.
    if (next !== view) setGlobalTabBarMinimized(barMotion, 0);
    setView(next);
  };

  const handleExploreViewChange = (chosen: string) => {
    const target = chosen === 'all' ? lastMode.current : chosen;
    if (target === 'esports') {
      push('/sports/esports' as Href);
      return;
    }
    if (isSportsDiscoveryMode(target)) lastMode.current = target;
    setSelectedLeague(null);
    const page = pageOf(target);
    if (page < 0 || pageOf(view) < 0 || !pager.current) {
      progress.reset(page);
      if (page >= 0 && page !== pagerPage.current) pager.current?.setPageWithoutAnimation(page);
      show(target);
      return;
    }
    if (page === pageOf(view) && pendingPage.current === null) return;
    pendingPage.current = page;
    progress.selectPage(page);
    if (isStill) pager.current.setPageWithoutAnimation(page);
    else pager.current.setPage(page);
  };

  const handlePageSelected: PagerViewProps['onPageSelected'] = ({ nativeEvent: { position } }) => {
    const mode = SPORTS_DISCOVERY_MODES[position];
    if (!mode) return;
    pagerPage.current = position;
    // A swipe that comes to rest under a sport must not take its place.
    if (pageOf(view) < 0) return;
    // A choice was felt already when it was made.
    if (mode !== view && position !== pendingPage.current) haptics.select();
    setSelectedLeague(null);
    lastMode.current = mode;
    show(mode);
  };

  const latest = useRef(handleExploreViewChange);
  useEffect(() => {
    latest.current = handleExploreViewChange;
  });
  // The header compares it: a new function each time would draw it again.
  const [selectView] = useState(() => (chosen: string) => latest.current(chosen));

  return {
    view,
    selectView,
    position: progress.position,
    pager: { ref: pager, initialPage: 0, onPageSelected: handlePageSelected, ...progress.pagerEvents },
  };
}
