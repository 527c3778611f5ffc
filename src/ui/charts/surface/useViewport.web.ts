import { type RefObject, useEffect, useState } from 'react';
import type { HostInstance } from 'react-native';

/** Whether a view is in the window, and whether it ever was: until then a chart fetches and builds nothing. */
export function useViewport(view: RefObject<HostInstance | null>, _keepsLooking: boolean) {
  const [seen, setSeen] = useState({ isInView: false, wasInView: false });
  useEffect(() => {
    const element: unknown = view.current;
    if (typeof IntersectionObserver === 'undefined' || !(element instanceof Element)) return;
    const observer = new IntersectionObserver((entries) => {
      const isInView = entries.at(-1)?.isIntersecting ?? false;
      setSeen(({ wasInView }) => ({ isInView, wasInView: wasInView || isInView }));
    });
    observer.observe(element);
    return () => observer.disconnect();
  }, [view]);
  return seen;
}
