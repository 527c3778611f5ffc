import { createContext, type ReactNode, useContext, useState } from 'react';
import { createStore, type StoreApi, useStore } from 'zustand';
import type { DailyCheckInModalPayload } from './dailyCheckIn/checkInModalStore';
import { selectCheckedInToday, selectNeedCheckIn } from './gamificationSelectors';
import type { SeasonXpCampaign, SeasonXpEvent } from './season/campaigns';
import type { SeasonXpBalance, SeasonXpSeason } from './season/seasonXp';

export interface AutoCheckInOutcome {
  userId: string;
  /** The UTC day on which it ran: "2026-03-01". */
  day: string;
  /** The reward to show; null when there is none, or when it failed. */
  modal: DailyCheckInModalPayload | null;
}

export interface GamificationContextValue {
  season: SeasonXpSeason | null;
  /** Null for guests, and until it is loaded. */
  seasonXpBalance: SeasonXpBalance | null;
  /** Those that this kind of phone can show. */
  campaigns: SeasonXpCampaign[];
  /** The latest first. */
  seasonXpEvents: SeasonXpEvent[];
  /** Only until everything has been answered once. */
  isLoading: boolean;
  isCampaignsLoading: boolean;
  isEventsLoading: boolean;
  /** What could not be read, and of which nothing is known from before. */
  failed: { balance: boolean; campaigns: boolean; events: boolean };
  /** The signed-in person's balance is there. */
  isLoaded: boolean;
  refreshRewardsData(): void;
  /**
   * Checks the signed-in person in. False when the day had been claimed already; throws when it failed, or when
   * somebody else is there by now.
   */
  checkIn(): Promise<boolean>;
  isAutoCheckingIn: boolean;
  autoCheckInOutcome: AutoCheckInOutcome | null;
}

/** Until `SeasonHost` is there, which loads after the first screen. */
const NOTHING_YET: GamificationContextValue = {
  season: null,
  seasonXpBalance: null,
  campaigns: [],
  seasonXpEvents: [],
  isLoading: true,
  isCampaignsLoading: true,
  isEventsLoading: true,
  failed: { balance: false, campaigns: false, events: false },
  isLoaded: false,
  refreshRewardsData: () => undefined,
  checkIn: () => Promise.reject(new Error('The season is not loaded yet')),
  isAutoCheckingIn: false,
  autoCheckInOutcome: null,
};

type GamificationSource = StoreApi<GamificationContextValue>;

const createSource = (): GamificationSource => createStore(() => NOTHING_YET);
const NO_SOURCE = createSource();
const GamificationContext = createContext<GamificationSource | null>(null);

/**
 * Gives the season and the person's part in it to every screen below. It only holds the place: `SeasonHost` fills it.
 * Another person gets another one, and sees none of the last one's figures.
 */
export function GamificationProvider({ children }: { children: ReactNode }) {
  const [source] = useState(createSource);
  return <GamificationContext value={source}>{children}</GamificationContext>;
}

/** Null for visitors, who have no season. */
export const useGamificationSource = (): GamificationSource | null => useContext(GamificationContext);

export function useGamification<Selected>(selector: (value: GamificationContextValue) => Selected): Selected {
  const source = useContext(GamificationContext);
  const value = useStore(source ?? NO_SOURCE);
  if (!source) throw new Error('useGamification must be used inside GamificationProvider');
  return selector(value);
}

/** Null also outside the provider. */
export const useGamificationSeason = (): SeasonXpSeason | null =>
  useStore(useContext(GamificationContext) ?? NO_SOURCE).season;

export const useGamificationCheckedInToday = (): boolean =>
  useGamification(({ seasonXpBalance }) => selectCheckedInToday(seasonXpBalance));

export const useGamificationNeedCheckIn = (): boolean =>
  useGamification(({ isLoaded, seasonXpBalance }) => selectNeedCheckIn(isLoaded, seasonXpBalance));
