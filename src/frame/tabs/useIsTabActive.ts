import { useIsAppActive } from '@/core/sdk/useIsAppActive';
import { useIsScreenShown } from '@/frame/useIsScreenShown';

/** Whether somebody may be looking at the calling screen: live data rests otherwise. */
export function useIsTabActive(): boolean {
  const isFocused = useIsScreenShown();
  return useIsAppActive() && isFocused;
}
