const RealDate = Date;
const { setTimeout: realTimeout } = globalThis;
const startedAt = RealDate.now();

export const pause = (ms: number) => new Promise<void>((resolve) => realTimeout(resolve, ms));

/** The pauses before something is tried again. What is shorter belongs to a movement, what is longer is a time limit. */
const isPause = (ms: number) => ms >= 200 && ms <= 5000;
const TIMES_FASTER = 50;

/** Every drawing begins at the same moment, so that the answers that were kept stay new. No pause takes long. */
export function turnClockBack(): void {
  const begunAt = RealDate.now();
  let ahead = 0;
  const now = () => startedAt + RealDate.now() - begunAt + ahead;
  globalThis.Date = class AppDate extends RealDate {
    constructor(...parts: []) {
      super(...((parts.length > 0 ? parts : [now()]) as []));
    }
    static override now = now;
  } as DateConstructor;
  globalThis.setTimeout = ((work: (...args: unknown[]) => void, ms = 0, ...args: unknown[]) => {
    if (!isPause(ms)) return realTimeout(work, ms, ...args);
    const dueAt = now() + ms;
    return realTimeout(() => {
      ahead += Math.max(dueAt - now(), 0);
      work(...args);
    }, ms / TIMES_FASTER);
  }) as typeof setTimeout;
}

export function releaseClock(): void {
  globalThis.Date = RealDate;
  globalThis.setTimeout = realTimeout;
}
