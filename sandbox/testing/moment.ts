const DAY = 86_400_000;
const START = Date.UTC(2026, 11, 28, 13, 15) + Number(process.env.DAYS_AHEAD ?? 0) * DAY;

/** Puts the clock off, here or in a browser's page. Timers keep their time. */
export function shiftClock(aheadMs: number): void {
  const Present = Date;
  globalThis.Date = class extends Present {
    constructor(...parts: [number]) {
      super(...(parts.length > 0 ? parts : ([Present.now() + aheadMs] as [number])));
    }
    static override now() {
      return Present.now() + aheadMs;
    }
  } as DateConstructor;
}

const present = Date;

/**
 * Every test begins at the same moment, and so meets the same games, rounds and posts. `DAYS_AHEAD=3` lets all begin as
 * on another day: whether they pass must not hang on the day either. Returns how far this process's clock is off now.
 */
export function beginAtSameMoment(): number {
  const aheadMs = START - present.now();
  globalThis.Date = present;
  shiftClock(aheadMs);
  return aheadMs;
}
