import { AccessibilityInfo } from 'react-native';

/** The system's reduce-transparency setting. Calls back with each change. */
export const reduceTransparency = {
  read: (): Promise<boolean> => AccessibilityInfo.isReduceTransparencyEnabled(),
  subscribe(listener: (isReduced: boolean) => void): () => void {
    const subscription = AccessibilityInfo.addEventListener('reduceTransparencyChanged', listener);
    return () => subscription.remove();
  },
};
