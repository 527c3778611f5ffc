interface Timer {
  dueAt: number;
  everyMs?: number;
  work: () => unknown;
}

/** How far time goes on at once, and how often somebody looks whether it may. */
const STEP_MS = 250;
const TURN_MS = 2;
const QUIET_TURNS = 2;
/** An answer that takes longer is waited for: it may itself wait for the time to pass. */
const MOST_BUSY_TURNS = 40;

const realFrameTime = performance.now.bind(performance);
let stop: (() => void) | undefined;
let skip: ((ms: number) => void) | undefined;
/** Time never goes back, from one test to the next. */
let latest = 0;
/** Nor does a number come twice: what an earlier test has left behind would clear a later one's timer. */
let lastId = 1e9;

/**
 * For the rest of the test, the app's time goes on in small steps while the app works, and flies while it only waits: a
 * minute passes within a second. So no wait is too long to be tested to its end, and a busy machine takes no time from the
 * app. Start it before the sandbox, which then keeps the same time.
 */
export function startAppTime(isBusy: () => boolean): void {
  stop?.();
  const { setTimeout, clearTimeout, setInterval, clearInterval, requestAnimationFrame } = globalThis;
  const { now: realNow } = Date;
  const frameTimeAtStart = performance.now() - Math.max(realNow(), latest);
  const timers = new Map<number, Timer>();
  let isStopped = false;
  let time = Math.max(realNow(), latest);
  const now = () => time;

  function add(work: unknown, ms: number, args: unknown[], isRepeated: boolean): number {
    lastId += 1;
    // In whole milliseconds, as the browser does: no clock shows parts of them.
    const wait = Math.max(Math.trunc(Number(ms)) || 0, 1);
    timers.set(lastId, {
      dueAt: now() + wait,
      everyMs: isRepeated ? wait : undefined,
      work: () => typeof work === 'function' && work(...args),
    });
    return lastId;
  }
  // Some timers are older than this clock.
  const clear = (id: number) => {
    if (!timers.delete(id)) clearTimeout(id);
  };
  Object.assign(globalThis, {
    setTimeout: (work: unknown, ms = 0, ...args: unknown[]) => add(work, ms, args, false),
    setInterval: (work: unknown, ms = 0, ...args: unknown[]) => add(work, ms, args, true),
    clearTimeout: clear,
    clearInterval: clear,
    requestAnimationFrame: (draw: FrameRequestCallback) =>
      requestAnimationFrame(() => draw(performance.now())),
  });
  Date.now = now;
  // A movement ends when its time is over, however few pictures are drawn of it.
  performance.now = () => frameTimeAtStart + now();

  /** Lets time go on to this moment, timer by timer. */
  async function goOnTo(moment: number): Promise<void> {
    while (!isStopped) {
      let next: [id: number, timer: Timer] | undefined;
      for (const entry of timers) if (entry[1].dueAt <= (next?.[1].dueAt ?? moment)) next = entry;
      if (!next) break;
      const [id, timer] = next;
      time = Math.max(timer.dueAt, time);
      if (timer.everyMs) timer.dueAt = now() + timer.everyMs;
      else timers.delete(id);
      timer.work();
      await Promise.resolve();
    }
    time = Math.max(moment, time);
  }

  let turns = 0;
  async function turn(): Promise<void> {
    turns += 1;
    const mayFly = turns >= (isBusy() ? MOST_BUSY_TURNS : QUIET_TURNS);
    if (mayFly) turns = 0;
    await goOnTo(now() + (mayFly ? STEP_MS : TURN_MS));
    if (!isStopped) setTimeout(turn, TURN_MS);
  }
  setTimeout(turn, TURN_MS);

  skip = (ms) => {
    time += ms;
  };
  stop = () => {
    stop = undefined;
    skip = undefined;
    isStopped = true;
    latest = time;
    Object.assign(globalThis, {
      setTimeout,
      clearTimeout,
      setInterval,
      clearInterval,
      requestAnimationFrame,
    });
    Date.now = realNow;
    // What was drawn last must not seem to lie in the future, or its movement would never end.
    const ahead = frameTimeAtStart + latest - realFrameTime();
    performance.now = () => realFrameTime() + ahead;
  };
}

/** Puts the clock forward, as a phone finds it that has slept. What was due meanwhile happens now. */
export const sleepFor = (ms: number): void => skip?.(ms);

afterEach(() => stop?.());
