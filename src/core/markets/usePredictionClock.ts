import { useServerTime } from '@/core/serverClock';

const TICK_MS = 30_000;

/** The time, coarse enough for end dates. It stands still while it is not enabled. */
export const usePredictionClock = (enabled: boolean): number => useServerTime(enabled, TICK_MS);
