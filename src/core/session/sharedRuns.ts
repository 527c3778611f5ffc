import { noteOwner, type WorkOwner } from './owner';

/**
 * Lets a second caller share the run that is under way for a key, as several screens mount the same hook. A run that
 * began for another person, or for whatever else `noteWork` notes, is shared with nobody.
 */
export function createSharedRuns<Result>(noteWork: () => WorkOwner = noteOwner) {
  const runs = new Map<string, { work: WorkOwner; result: Promise<Result> }>();
  return (key: string, start: () => Promise<Result>): Promise<Result> => {
    const running = runs.get(key);
    if (running?.work.isCurrent()) return running.result;
    const work = noteWork();
    const result = start().finally(() => {
      if (runs.get(key)?.work === work) runs.delete(key);
    });
    runs.set(key, { work, result });
    return result;
  };
}
