import { onlineManager } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useState } from 'react';
import { getReadState, type Read } from '@/core/query/readState';

const PAUSES_MS = [1500, 3000];

/**
 * While the app starts, everything is read at once, and what fails then can work a moment later. So a first read that has
 * failed is tried again before anybody is told. Gives the reads as they are to be shown.
 */
export function useSecondTry(reads: readonly Read[], isActive: boolean, tryAgain: () => Promise<unknown>) {
  const hasFailed = getReadState(reads) === 'failed';
  const [isTold, setTold] = useState(false);
  if (isTold && !hasFailed) setTold(false);
  const readAgain = useEffectEvent(tryAgain);
  useEffect(() => {
    if (!hasFailed || !isActive) return;
    let isOver = false;
    void (async () => {
      for (const pause of onlineManager.isOnline() ? PAUSES_MS : []) {
        await new Promise((resolve) => setTimeout(resolve, pause));
        if (isOver) return;
        await readAgain().catch(() => undefined);
      }
      if (!isOver) setTold(true);
    })();
    return () => {
      isOver = true;
    };
  }, [hasFailed, isActive]);
  return (read: Read): Read =>
    read.data === undefined && !isTold && read.isError ? { ...read, isError: false } : read;
}
