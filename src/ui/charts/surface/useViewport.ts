import { type RefObject, useEffect, useState } from 'react';
import type { HostInstance } from 'react-native';
import { useAppDimensions } from '@/ui/layout/appDimensions';

const LOOK_EVERY_MS = 400;
/** A chart that is scrolled towards the screen runs again before it arrives. */
const MARGIN = 160;

/** Whether a view is in the window or close to it. The phone tells nobody, so it is measured while `keepsLooking`. */
export function useViewport(view: RefObject<HostInstance | null>, keepsLooking: boolean) {
  const { height: windowHeight } = useAppDimensions();
  const [isInView, setInView] = useState(true);
  useEffect(() => {
    if (!keepsLooking) return;
    const timer = setInterval(() => {
      view.current?.measureInWindow((_x, y, _width, height) =>
        setInView(y + height > -MARGIN && y < windowHeight + MARGIN),
      );
    }, LOOK_EVERY_MS);
    return () => clearInterval(timer);
  }, [view, keepsLooking, windowHeight]);
  return { isInView, wasInView: true };
}
