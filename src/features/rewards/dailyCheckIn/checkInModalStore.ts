import { createPersonStore } from '@/core/stores/createStore';
import type { SeasonStanding } from '../season/seasonXp';

/** What a daily check-in has brought, as the backend tells it. */
export interface DailyCheckInModalPayload {
  /** Worth telling even when nothing was awarded. */
  shouldShow: boolean;
  title: string;
  /** XP earned today. */
  xpAwarded?: number;
  /** Days in a row. */
  streak?: { current: number; previous: number; increased: boolean };
  /** The standing after it. */
  season: SeasonStanding;
  nextMission?: NextMission;
}

export interface NextMission {
  title?: string;
  description?: string;
  xp?: number;
  /** A path of the app, or an address outside it. */
  deepLink?: string;
}

interface DailyCheckInModalStore {
  isVisible: boolean;
  payload: DailyCheckInModalPayload | null;
  present(payload: DailyCheckInModalPayload): void;
  /** Keeps the payload, so that the modal is not empty on its way out. */
  dismiss(): void;
  clear(): void;
}

/** The reward that is up. Whoever checks somebody in presents it here, and it shows over any screen. */
export const useDailyCheckInModalStore = createPersonStore<DailyCheckInModalStore>((set) => ({
  isVisible: false,
  payload: null,
  present: (payload) => set({ payload, isVisible: true }),
  dismiss: () => set({ isVisible: false }),
  clear: () => set({ payload: null, isVisible: false }),
}));

export const presentDailyCheckInModal = (payload: DailyCheckInModalPayload): void =>
  useDailyCheckInModalStore.getState().present(payload);

export const dismissDailyCheckInModal = (): void => useDailyCheckInModalStore.getState().dismiss();
