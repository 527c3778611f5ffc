import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { setGlobalTabBarMinimized, useGlobalTabBarMotionState } from '@/frame/tabs/tabBarMotion';
import { haptics } from '@/ui/haptics';
import { useReducedMotionPreference } from '@/ui/motion/reducedMotion';
import type { PagerHandle, PagerViewProps } from '@/ui/pager/pagerProps';
import { usePagerProgress } from '@/ui/pager/usePagerProgress';
import type { PredictionExploreMode } from './exploreModes';
import { warmModes } from './warmFeeds';

/** Which feed the explore page is on, and the pager that leads from one to the next. */
export function useExplorePager(modes: readonly PredictionExploreMode[], startSlug: string) {
  const indexOf = (slug: string) =>
    Math.max(
      modes.findIndex((mode) => mode.slug === slug),
      0,
    );
  const [chosenSlug, setChosenSlug] = useState(startSlug);
  const [initialPage] = useState(() => indexOf(startSlug));
  const pager = useRef<PagerHandle>(null);
  const shownIndex = useRef(initialPage);
  /** Where the pager is on its way to by a choice, not by a swipe. */
  const pendingSlug = useRef<string | null>(null);
  const progress = usePagerProgress(initialPage);
  const isStill = useReducedMotionPreference();
  const barMotion = useGlobalTabBarMotionState();
  const activeSlug = modes[indexOf(chosenSlug)]?.slug ?? startSlug;

  // Signing in and out adds and removes a page before the others: the pager stays on the same feed.
  const order = modes.map(({ slug }) => slug).join();
  // biome-ignore lint/correctness/useExhaustiveDependencies: Only another list of pages moves the pager.
  useLayoutEffect(() => {
    const index = indexOf(pendingSlug.current ?? activeSlug);
    if (index === shownIndex.current) return;
    shownIndex.current = index;
    progress.reset(index);
    pager.current?.setPageWithoutAnimation(index);
  }, [order]);

  const show = (index: number, slug: string) => {
    shownIndex.current = index;
    pendingSlug.current = null;
    // The feed may stand at its top, where the header belongs.
    if (slug !== activeSlug) setGlobalTabBarMinimized(barMotion, 0);
    setChosenSlug(slug);
  };
  const handleExploreModeChange = (slug: string) => {
    warmModes(slug);
    const index = modes.findIndex((mode) => mode.slug === slug);
    if (index < 0) return;
    haptics.select();
    if (!pager.current) {
      progress.reset(index);
      show(index, slug);
      return;
    }
    if (index === shownIndex.current && pendingSlug.current === null) return;
    pendingSlug.current = slug;
    progress.selectPage(index);
    if (isStill) pager.current.setPageWithoutAnimation(index);
    else pager.current.setPage(index);
  };
  const onPageSelected: PagerViewProps['onPageSelected'] = ({ nativeEvent: { position } }) => {
    const slug = modes[position]?.slug;
    if (slug === undefined) return;
    // A choice was felt already when it was made.
    if (slug !== activeSlug && slug !== pendingSlug.current) haptics.select();
    show(position, slug);
  };

  const latest = useRef(handleExploreModeChange);
  useEffect(() => {
    latest.current = handleExploreModeChange;
  });
  // The header compares it: a new function each time would draw it again.
  const [selectMode] = useState(() => (slug: string) => latest.current(slug));

  return {
    activeSlug,
    selectMode,
    position: progress.position,
    pager: { ref: pager, initialPage, onPageSelected, ...progress.pagerEvents },
  };
}
