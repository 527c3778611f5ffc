/** Anything longer is taken for a time limit and keeps its length, or a busy machine would run into it. */
const LONGEST_PAUSE_MS = 4000;
const TIMES_FASTER = 50;

let stop: (() => void) | undefined;

/**
 * For the rest of the test, pauses between polls and retries pass fifty times faster, and `Date.now()` moves on as if
 * they had been waited out. Unlike Jest's fake timers it needs no turning, and works with real sockets. Start it before
 * the sandbox, which then keeps the same time.
 */
export function startFastClock() {
  stop?.();
  const { setTimeout: realTimeout } = globalThis;
  const { now: realNow } = Date;
  let ahead = 0;
  Date.now = () => realNow() + ahead;
  globalThis.setTimeout = ((work: (...args: unknown[]) => void, ms = 0, ...args: unknown[]) => {
    if (ms > LONGEST_PAUSE_MS) return realTimeout(work, ms, ...args);
    const dueAt = Date.now() + ms;
    return realTimeout(() => {
      ahead += Math.ceil(Math.max(dueAt - Date.now(), 0));
      work(...args);
    }, ms / TIMES_FASTER);
  }) as typeof setTimeout;
  stop = () => {
    stop = undefined;
    globalThis.setTimeout = realTimeout;
    Date.now = realNow;
  };
  return {
    /** Puts `Date.now()` forward, as a phone finds it that has slept. No timer fires for it. */
    skip(ms: number) {
      ahead += ms;
    },
  };
}

afterEach(() => stop?.());
