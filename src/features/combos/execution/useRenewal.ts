import { useEffect, useEffectEvent, useRef } from 'react';

/** Prices that leap go on moving for a moment. */
const PAUSE_MS = 1000;
/** A market that never rests would be asked for ever. After these, the person decides. */
const MOST_RENEWALS = 10;

/** Asks for another quote as soon as the market has left one. `leftId` names that one. */
export function useRenewal(leftId: string | undefined, renew: () => void): void {
  const count = useRef(0);
  const ask = useEffectEvent(() => {
    count.current += 1;
    renew();
  });
  useEffect(() => {
    if (leftId === undefined || count.current >= MOST_RENEWALS) return;
    const timer = setTimeout(ask, PAUSE_MS);
    return () => clearTimeout(timer);
  }, [leftId]);
}
