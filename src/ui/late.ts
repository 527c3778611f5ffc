import { useEffect, useLayoutEffect, useState, useSyncExternalStore } from 'react';
import { createListeners } from '@/platform/listeners';

/** One export of a file that is not loaded with the app. */
export interface Late<Value> {
  /** Fetches the file. A failure is not remembered: the next call asks again. */
  load(): Promise<void>;
  /** Nothing until it is loaded. */
  current(): Value | undefined;
  subscribe(listener: () => void): () => void;
}

/** `late(() => import('./Chart'), 'Chart')`. Write it in this form: the build's check looks for it. */
export function late<Module, Name extends keyof Module>(
  importFile: () => Promise<Module>,
  name: Name,
): Late<Module[Name]> {
  const listeners = createListeners();
  let value: Module[Name] | undefined;
  return {
    async load() {
      if (value !== undefined) return;
      value = (await importFile())[name];
      listeners.emit();
    },
    current: () => value,
    subscribe: listeners.subscribe,
  };
}

/**
 * The export, or nothing while it loads. A failed fetch is thrown to the nearest error boundary, whose "try again"
 * fetches anew. This is not Suspense, which holds content back for 0.3 s once it has shown a fallback.
 */
export function useLate<Value>(source: Late<Value>): Value | undefined {
  const value = useSyncExternalStore(source.subscribe, source.current);
  const [failure, setFailure] = useState<{ error: unknown }>();
  // A layout effect, so that a file that is already fetched is drawn before the next paint.
  useLayoutEffect(() => {
    source.load().catch((error: unknown) => setFailure({ error }));
  }, [source]);
  if (failure && value === undefined) throw failure.error;
  return value;
}

/**
 * The same for a part that its screen can do without: it is fetched while it is wanted, and nobody sees a fetch fail.
 */
export function useOptionalLate<Value>(source: Late<Value>, isWanted: boolean): Value | undefined {
  useEffect(() => {
    if (isWanted) source.load().catch(() => undefined);
  }, [source, isWanted]);
  return useSyncExternalStore(source.subscribe, source.current);
}

/** A shorter wait shows no loader, which would only flash. */
const SHORT_WAIT_MS = 250;

export function useIsSlow(isWaiting: boolean): boolean {
  const [isSlow, setSlow] = useState(false);
  useEffect(() => {
    if (!isWaiting) return;
    const timer = setTimeout(() => setSlow(true), SHORT_WAIT_MS);
    return () => clearTimeout(timer);
  }, [isWaiting]);
  return isSlow;
}
