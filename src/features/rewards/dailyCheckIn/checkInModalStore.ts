import * as v from 'valibot';
import { AnyText, Figure, Flag, maybe, plainObject } from '@/core/schemas';
import { createPersonStore } from '@/core/stores/createStore';
import { SeasonStanding } from '../season/seasonXp';

const Name = maybe(v.string());

const NextMission = plainObject({
  title: Name,
  description: Name,
  xp: Figure,
  /** A path of the app, or an address outside it. */
  deepLink: Name,
});
export type NextMission = v.InferOutput<typeof NextMission>;

/** What a daily check-in has brought, as the backend tells it. */
export const DailyCheckInModalPayload = plainObject({
  /** Worth telling even when nothing was awarded. */
  shouldShow: Flag,
  title: AnyText,
  /** XP earned today. */
  xpAwarded: Figure,
  /** Days in a row. */
  streak: maybe(plainObject({ current: Figure, previous: Figure, increased: Flag })),
  /** The standing after it. */
  season: maybe(SeasonStanding),
  nextMission: maybe(NextMission),
});
export type DailyCheckInModalPayload = v.InferOutput<typeof DailyCheckInModalPayload>;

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
