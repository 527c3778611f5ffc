export interface Listeners<Args extends unknown[]> {
  /** Returns what unsubscribes the listener. */
  subscribe(listener: (...args: Args) => void): () => void;
  unsubscribe(listener: (...args: Args) => void): void;
  emit(...args: Args): void;
  clear(): void;
  readonly size: number;
}

/**
 * A set of listeners. With `onError`, a listener that throws is handed to it and the others are still called;
 * without, the error reaches whoever emits.
 */
export function createListeners<Args extends unknown[] = []>(
  onError?: (error: unknown) => void,
): Listeners<Args> {
  const listeners = new Set<(...args: Args) => void>();
  return {
    subscribe(listener) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
    unsubscribe: (listener) => void listeners.delete(listener),
    emit(...args) {
      // A copy: a listener may subscribe another one.
      for (const listener of [...listeners]) {
        try {
          listener(...args);
        } catch (error) {
          if (!onError) throw error;
          onError(error);
        }
      }
    },
    clear: () => listeners.clear(),
    get size() {
      return listeners.size;
    },
  };
}
