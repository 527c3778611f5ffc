import { useEffect, useEffectEvent, useRef } from 'react';

/**
 * Keeps what `start` began for as long as `key` stays the same; an empty key wants nothing. With another key
 * the new subscription starts before the old one ends, so that what both share, down to the socket, is never
 * let go in between.
 */
export function useSubscription(key: string, start: (key: string) => () => void): void {
  const end = useRef<(() => void) | undefined>(undefined);
  const startLatest = useEffectEvent(start);

  useEffect(() => {
    const endBefore = end.current;
    end.current = key ? startLatest(key) : undefined;
    endBefore?.();
  }, [key]);

  useEffect(
    () => () => {
      end.current?.();
      end.current = undefined;
    },
    [],
  );
}
