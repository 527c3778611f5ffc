import { createPersonStore } from '@/core/stores/createStore';
import type { DailyCheckInModalPayload } from './checkInModalStore';

interface AutomaticCheckIn {
  /** It runs, or whether it has to is still being found out. */
  isRunning: boolean;
  /** What it has brought, until somebody has been told. */
  reward: DailyCheckInModalPayload | null;
}

/** The check-in that the app makes by itself. Whoever runs it tells it here; who tells the person, decides later. */
export const useAutomaticCheckIn = createPersonStore<AutomaticCheckIn>(() => ({
  isRunning: true,
  reward: null,
}));
