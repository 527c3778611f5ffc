import { useLayoutEffect, useRef, useState } from 'react';

/** A committed control shows that it was, even when the work is over at once. */
const SHORTEST_RUN = 600;

/**
 * For controls that confirm: runs the owner's work once and says that it is running until the work has ended, well or
 * not. A second request meanwhile is dropped. `mayRun` is asked at the last moment.
 */
export function useSingleRun(work: (() => unknown) | undefined, mayRun: boolean) {
  const [isRunning, setRunning] = useState(false);
  const isBusy = useRef(false);
  const latest = useRef({ work, mayRun });
  useLayoutEffect(() => {
    latest.current = { work, mayRun };
  });

  const run = async () => {
    if (isBusy.current) return;
    isBusy.current = true;
    setRunning(true);
    const shown = new Promise((resolve) => setTimeout(resolve, SHORTEST_RUN));
    try {
      if (latest.current.mayRun) await latest.current.work?.();
    } finally {
      await shown;
      isBusy.current = false;
      setRunning(false);
    }
  };
  return { isRunning, run };
}
