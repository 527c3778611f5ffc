import { useDailyCheckInModalStore } from './checkInModalStore';
import { DailyCheckInModal } from './DailyCheckInModal';

/** Shows the reward that somebody has presented, over any screen. */
export function DailyCheckInModalHost() {
  const { isVisible, payload, dismiss } = useDailyCheckInModalStore();
  if (!payload) return null;
  return (
    <DailyCheckInModal {...payload} visible={isVisible} onClose={dismiss} onDismiss={clearUnlessShown} />
  );
}

/** The next reward may have been presented while this one was on its way out. */
function clearUnlessShown(): void {
  const { isVisible, clear } = useDailyCheckInModalStore.getState();
  if (!isVisible) clear();
}
