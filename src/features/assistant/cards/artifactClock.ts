import { createContext, useContext, useEffect, useState } from 'react';
import { useMinute } from '@/core/markets/useMinute';
import { useServerLead } from '@/core/serverClock';
import { subscribeToAppState } from '@/platform/appState';

/** The time by which all cards of a message judge how old their data is. */
export const ArtifactClockContext = createContext(0);

/** A card that stands alone asks for itself. */
export function useArtifactClock(): number {
  const minute = useMinute();
  return useContext(ArtifactClockContext) || minute;
}

const TICK_MS = 15_000;

/** For the list that provides the clock; it stands still while there are no cards. */
export function useTickingClock(cardCount: number): number {
  const lead = useServerLead();
  const [now, setNow] = useState(() => Date.now());
  useEffect(() => {
    if (cardCount === 0) return;
    const tick = () => setNow(Date.now());
    const timer = setInterval(tick, TICK_MS);
    const unsubscribe = subscribeToAppState((state) => {
      if (state === 'active') tick();
    });
    return () => {
      clearInterval(timer);
      unsubscribe();
    };
  }, [cardCount]);
  return now + lead;
}
