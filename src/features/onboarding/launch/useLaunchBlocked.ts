import { useIsAppActive } from '@/core/sdk/useIsAppActive';
import { useDailyCheckInModalStore } from '@/features/rewards/dailyCheckIn/checkInModalStore';
import { useLaunchFlowEnvironmentStore } from '@/frame/launchFlowEnvironment';
import { useSheetPayloadStore } from '@/frame/sheets/sheetStore';

/** Whether something else has the screen, or nobody is looking. */
export function useLaunchBlocked(): boolean {
  const isCovered = useLaunchFlowEnvironmentStore(
    ({ updateRequired, navigationBusy, inlineSheets }) =>
      updateRequired || navigationBusy || inlineSheets.size > 0,
  );
  const hasSheet = useSheetPayloadStore(({ openSheets }) => openSheets.size > 0);
  const hasReward = useDailyCheckInModalStore(({ payload }) => payload !== null);
  const isAppActive = useIsAppActive();
  return isCovered || hasSheet || hasReward || !isAppActive;
}
