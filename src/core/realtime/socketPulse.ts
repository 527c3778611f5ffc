/** The longest that a live socket takes to answer a ping. */
const ANSWER_LIMIT_MS = 10_000;
const SILENCE_CHECK_MS = 15_000;

export interface SocketPulse {
  /** Call it with whatever arrives. */
  heard(): void;
  stop(): void;
}

interface PulseOptions {
  periodMs: number;
  ping(): void;
  /** The link is dead: its close event can take minutes, and is not to be waited for. */
  onSilence(): void;
}

/** Pings an open socket, and notices when nothing answers any more. */
export function startPulse({ periodMs, ping, onSilence }: PulseOptions): SocketPulse {
  let lastHeard = Date.now();
  const pings = setInterval(ping, periodMs);
  const checks = setInterval(() => {
    // Phones put their clocks right when they change networks, which is when links die: a step back counts as silence,
    // too.
    if (Math.abs(Date.now() - lastHeard) > periodMs + ANSWER_LIMIT_MS) onSilence();
  }, SILENCE_CHECK_MS);
  return {
    heard() {
      lastHeard = Date.now();
    },
    stop() {
      clearInterval(pings);
      clearInterval(checks);
    },
  };
}
