import type { WorkOwner } from '@/core/session/owner';
import { noteSigner } from '../secure/signerGuard';

/**
 * Lets a second caller share the run that is under way for a key, as several screens mount the same hook. A run that
 * began for another person or network is shared with nobody.
 */
export function createSharedRuns<Result>() {
  const runs = new Map<string, { work: WorkOwner; result: Promise<Result> }>();
  return (key: string, start: () => Promise<Result>): Promise<Result> => {
    const running = runs.get(key);
    if (running?.work.isCurrent()) return running.result;
    const work = noteSigner();
    const result = start().finally(() => {
      if (runs.get(key)?.work === work) runs.delete(key);
    });
    runs.set(key, { work, result });
    return result;
  };
}
