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
 * without, the error reaches whoever emits. One that was given twice is called once, until both have gone: two screens
 * may well subscribe with one function, as the compiler makes one of those that hold nothing of their own.
 */
export function createListeners<Args extends unknown[] = []>(
  onError?: (error: unknown) => void,
): Listeners<Args> {
  const subscriptions = new Set<{ listener: (...args: Args) => void }>();
  return {
    subscribe(listener) {
      const subscription = { listener };
      subscriptions.add(subscription);
      return () => void subscriptions.delete(subscription);
    },
    unsubscribe(listener) {
      for (const one of subscriptions) if (one.listener === listener) subscriptions.delete(one);
    },
    emit(...args) {
      // A copy: a listener may subscribe another one.
      for (const listener of new Set([...subscriptions].map((one) => one.listener))) {
        try {
          listener(...args);
        } catch (error) {
          if (!onError) throw error;
          onError(error);
        }
      }
    },
    clear: () => subscriptions.clear(),
    get size() {
      return subscriptions.size;
    },
  };
}
