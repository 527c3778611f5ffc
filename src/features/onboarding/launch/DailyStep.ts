import { useEffect, useEffectEvent } from 'react';
import { useAutomaticCheckIn } from '@/features/rewards/dailyCheckIn/automaticCheckIn';
import {
  presentDailyCheckInModal,
  useDailyCheckInModalStore,
} from '@/features/rewards/dailyCheckIn/checkInModalStore';
import type { LaunchModalProps } from './LaunchStepModal';

/** Has the day's reward shown. It is over once that screen, which any feature can present, has gone. */
export function DailyStep({ onClose, onDismiss }: LaunchModalProps) {
  const close = useEffectEvent(onClose);
  const end = useEffectEvent(onDismiss);
  useEffect(() => {
    const { reward } = useAutomaticCheckIn.getState();
    if (!reward) {
      end();
      return;
    }
    useAutomaticCheckIn.setState({ reward: null });
    presentDailyCheckInModal(reward);
    return useDailyCheckInModalStore.subscribe(({ isVisible, payload }) => {
      if (!isVisible) close();
      if (!payload) end();
    });
  }, []);
  return null;
}
