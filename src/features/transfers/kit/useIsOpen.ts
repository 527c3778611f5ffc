import { type RefObject, useEffect, useRef } from 'react';

/** Whether the screen is still there to tell of what it has begun. */
export function useIsOpen(): RefObject<boolean> {
  const isOpen = useRef(true);
  useEffect(() => {
    isOpen.current = true;
    return () => {
      isOpen.current = false;
    };
  }, []);
  return isOpen;
}
