import { useEffect } from 'react';
import { whenIdle } from '@/platform/idle';
import { useSplashStore } from './splashStore';

/** What the first press on a market, a price or a tab opens, the likeliest first. Keep it short: everybody loads it. */
const PREFETCHED: readonly (() => Promise<unknown>)[] = [
  () => import('@/features/market/page/PredictionDetailScreen'),
  () => import('../modals/PredictionBuyInputActionRoute'),
  () => import('../sheets/AuthPromptSheet'),
  () => import('../tabs/tabScreens'),
];

/** The first screen looks idle while it waits for its markets. */
export const HEAD_START_MS = 1000;

/** Loads those files one at a time once the first screen stands. */
export function usePrefetchWhenIdle(files = PREFETCHED): void {
  const isPainted = useSplashStore((state) => state.isFirstScreenPainted);
  useEffect(() => {
    if (!isPainted) return;
    let isStopped = false;
    let cancel = (): void => undefined;
    const fetchFrom = (index: number) => {
      const importFile = files[index];
      if (!importFile || isStopped) return;
      const next = () => fetchFrom(index + 1);
      // What fails here is asked for again by the press.
      cancel = whenIdle(() => void importFile().then(next, next));
    };
    const timer = setTimeout(() => fetchFrom(0), HEAD_START_MS);
    return () => {
      isStopped = true;
      clearTimeout(timer);
      cancel();
    };
  }, [isPainted, files]);
}
