import { useIsFocused } from 'expo-router';
import { useIsAppActive } from '@/core/sdk/useIsAppActive';

/** Whether somebody may be looking at the calling screen: live data rests otherwise. */
export function useIsTabActive(): boolean {
  const isFocused = useIsFocused();
  return useIsAppActive() && isFocused;
}
