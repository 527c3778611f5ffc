import { useEffect } from 'react';
import { whenIdle } from '@/platform/idle';
import { useSplashStore } from './splashStore';

type Files = readonly (() => Promise<unknown>)[];

/** The list itself is fetched, too: in the browser it names every part of every file in it. */
const importList = (): Promise<Files> => import('./prefetch').then(({ PREFETCHED }) => PREFETCHED);

/** The first screen looks idle while it waits for its markets. */
export const HEAD_START_MS = 1000;

/** Loads what the first presses open, one file at a time, once the first screen stands. */
export function usePrefetchWhenIdle(importFiles = importList): void {
  const isPainted = useSplashStore((state) => state.isFirstScreenPainted);
  useEffect(() => {
    if (!isPainted) return;
    let isStopped = false;
    let cancel = (): void => undefined;
    const fetchFrom = (files: Files, index: number) => {
      const importFile = files[index];
      if (!importFile || isStopped) return;
      const next = () => fetchFrom(files, index + 1);
      // What fails here is asked for again by the press.
      cancel = whenIdle(() => void importFile().then(next, next));
    };
    const start = () =>
      importFiles().then(
        (files) => fetchFrom(files, 0),
        () => undefined,
      );
    const timer = setTimeout(() => void start(), HEAD_START_MS);
    return () => {
      isStopped = true;
      clearTimeout(timer);
      cancel();
    };
  }, [isPainted, importFiles]);
}
