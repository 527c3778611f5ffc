import { useEffect, useRef, useState } from 'react';
import type { AutoCheckInOutcome } from '../GamificationProvider';
import { useGamificationStore } from '../gamificationStore';
import { useAutomaticCheckIn } from './automaticCheckIn';
import type { DailyCheckInModalPayload } from './checkInModalStore';
import { isWorthShowing } from './seasonDailyCheckIn';
import { useGamificationPreferencesStore } from './silentCheckInStore';

interface Inputs {
  /** Empty for guests, who are never checked in. */
  userId: string;
  /** The UTC day. */
  day: string;
  /** The balance is still on its way for the first time. */
  isLoading: boolean;
  /** It is there, and says that today has not been claimed. */
  isNeeded: boolean;
  /** When it arrived. A failed check-in is tried again with every newer one, not by a timer. */
  loadedAt: number;
}

/** Checks the signed-in person in once a day, also when the app stays open over midnight (UTC). */
export function useAutomaticDailyCheckIn({ userId, day, isLoading, isNeeded, loadedAt }: Inputs) {
  const { hasHydrated } = useGamificationPreferencesStore();
  const [isAutoCheckingIn, setAutoCheckingIn] = useState(false);
  const [autoCheckInOutcome, setOutcome] = useState<AutoCheckInOutcome | null>(null);
  const run = useRef({ userId, isMounted: false, isInFlight: false, claimed: '' });

  useEffect(() => {
    run.current.isMounted = true;
    return () => {
      run.current.isMounted = false;
      // Whoever signs in next has to be asked about anew.
      useAutomaticCheckIn.setState({ isRunning: true });
    };
  }, []);

  // Whether one is running is no input: an offline phone would ask again and again.
  // biome-ignore lint/correctness/useExhaustiveDependencies: a newer balance is a reason to try again
  useEffect(() => {
    const { current } = run;
    current.userId = userId;
    const runKey = userId && `${userId}/${day}`;
    if (!hasHydrated || !isNeeded || !runKey || current.isInFlight || current.claimed === runKey) return;

    const isCurrent = () => current.isMounted && current.userId === userId;
    async function checkIn() {
      let modal: DailyCheckInModalPayload | null = null;
      await useGamificationStore.getState().checkIn({
        silent: true,
        userId,
        isCurrent,
        onResult(result) {
          // Awarded now or before: the day is claimed.
          current.claimed = runKey;
          if (isWorthShowing(result)) modal = result.modal;
        },
      });
      current.isInFlight = false;
      if (!current.isMounted) return;
      setAutoCheckingIn(false);
      if (!isCurrent()) return;
      setOutcome({ userId, day, modal });
      // Who wants no popup gets none later either, when they change their mind.
      const { dailyCheckInSilent } = useGamificationPreferencesStore.getState();
      useAutomaticCheckIn.setState({ isRunning: false, reward: dailyCheckInSilent ? null : modal });
    }
    current.isInFlight = true;
    setAutoCheckingIn(true);
    void checkIn();
  }, [userId, day, hasHydrated, isNeeded, loadedAt]);

  // After the effect above: between the balance and the check-in that it asks for, nothing else may come up.
  // biome-ignore lint/correctness/useExhaustiveDependencies: the ref has changed when the state has
  useEffect(() => {
    useAutomaticCheckIn.setState({ isRunning: isLoading || run.current.isInFlight });
  }, [isLoading, isAutoCheckingIn]);

  return { isAutoCheckingIn, autoCheckInOutcome };
}
