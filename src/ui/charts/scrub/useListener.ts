import { useLayoutEffect, useRef, useState } from 'react';

/** One function for good that calls the latest listener, so that a new listener restarts no worklet. */
export function useListener<Args extends unknown[]>(listener: ((...args: Args) => void) | undefined) {
  const latest = useRef(listener);
  useLayoutEffect(() => {
    latest.current = listener;
  });
  const [call] = useState(() => (...args: Args) => {
    latest.current?.(...args);
  });
  return call;
}
