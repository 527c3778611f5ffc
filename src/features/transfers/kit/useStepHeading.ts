import { type RefObject, useLayoutEffect, useRef } from 'react';
import type { HostInstance } from 'react-native';
import { moveAccessibilityFocus } from '@/platform/accessibilityFocus';

/**
 * For the heading over steps that take each other's place: what had the focus is often gone with the last step, so
 * whoever listens or uses a keyboard goes on here. A field of the new step that takes the focus itself keeps it.
 */
export function useStepHeading(step: string): RefObject<HostInstance | null> {
  const heading = useRef<HostInstance>(null);
  const lastStep = useRef(step);
  useLayoutEffect(() => {
    if (lastStep.current === step) return;
    lastStep.current = step;
    if (heading.current) moveAccessibilityFocus(heading.current);
  }, [step]);
  return heading;
}
