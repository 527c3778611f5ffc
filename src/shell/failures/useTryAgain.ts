import { useRef } from 'react';
import { readAnew } from '@/core/sdk/caches/readAnew';

/** What "Try again" does: the answers that the failed part was drawn from are read anew first. */
export function useTryAgain(retry: () => unknown): () => void {
  const isRunning = useRef(false);
  return () => {
    if (isRunning.current) return;
    isRunning.current = true;
    void readAnew().finally(() => {
      isRunning.current = false;
      retry();
    });
  };
}
