/*
 * Joins the signs that the screen is taken, from the frame, the sheets, the daily reward, the path
 * and the state of the app, into one answer that changes as soon as one of them does.
 */
import { usePathname } from 'expo-router';
import { useIsAppActive } from '@/core/sdk/useIsAppActive';
import { useDailyCheckInModalStore } from '@/features/rewards/dailyCheckIn/checkInModalStore';
import { useLaunchFlowEnvironmentStore } from '@/frame/launchFlowEnvironment';
import { useSheetPayloadStore } from '@/frame/sheets/sheetStore';
import { isFormPath } from './profileSetupLink';

/** Whether something else has the screen, or nobody is looking. */
export function useLaunchBlocked(): boolean {
  const isCovered = useLaunchFlowEnvironmentStore(
    ({ updateRequired, navigationBusy, inlineSheets }) =>
      updateRequired || navigationBusy || inlineSheets.size > 0,
  );
  const hasSheet = useSheetPayloadStore(({ openSheets }) => openSheets.size > 0);
  const hasReward = useDailyCheckInModalStore(({ payload }) => payload !== null);
  const isAtForm = isFormPath(usePathname());
  const isAppActive = useIsAppActive();
  // Every hook above has run by now. Called inside this expression, the later ones would be
  // skipped once an earlier sign was true, and React needs the same hooks on each render.
  return isCovered || isAtForm || hasSheet || hasReward || !isAppActive;
}
