import { useLaunchFlowEnvironmentStore } from './launchFlowEnvironment';
import { useSheetPayloadStore } from './sheets/sheetStore';

/** Whether a sheet or a form is open. What the app offers by itself steps aside then. */
export function useIsScreenTaken(): boolean {
  const hasOwn = useLaunchFlowEnvironmentStore(
    ({ isAtForm, inlineSheets }) => isAtForm || inlineSheets.size > 0,
  );
  const hasShared = useSheetPayloadStore(({ openSheets }) => openSheets.size > 0);
  return hasOwn || hasShared;
}

function isFree(): boolean {
  const { isAtForm, inlineSheets, navigationBusy, updateRequired } = useLaunchFlowEnvironmentStore.getState();
  const { openSheets } = useSheetPayloadStore.getState();
  return !isAtForm && !navigationBusy && !updateRequired && inlineSheets.size + openSheets.size === 0;
}

/** Ends once no sheet or form is open: then the app may ask something by itself. */
export function whenScreenIsFree(): Promise<void> {
  return new Promise((resolve) => {
    const check = () => {
      if (!isFree()) return;
      for (const stop of stops) stop();
      resolve();
    };
    const stops = [useLaunchFlowEnvironmentStore.subscribe(check), useSheetPayloadStore.subscribe(check)];
    check();
  });
}
