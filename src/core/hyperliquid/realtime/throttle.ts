/** Hands on a message only when `intervalMs` have passed since the last one; those in between are dropped. */
export function throttle<Message>(intervalMs: number, handle: (message: Message) => void) {
  let lastAt = Number.NEGATIVE_INFINITY;
  return (message: Message): void => {
    if (timeLeft(lastAt, intervalMs) > 0) return;
    lastAt = Date.now();
    handle(message);
  };
}

/** Like `throttle`, but the last message of a burst is handed on when its interval ends. */
export function throttleKeepingLast<Message>(intervalMs: number, handle: (message: Message) => void) {
  let lastAt = Number.NEGATIVE_INFINITY;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const cancel = () => clearTimeout(timer);
  const flush = (message: Message) => {
    lastAt = Date.now();
    handle(message);
  };
  const push = (message: Message): void => {
    cancel();
    const waitMs = timeLeft(lastAt, intervalMs);
    if (waitMs > 0) timer = setTimeout(() => flush(message), waitMs);
    else flush(message);
  };
  return { push, cancel };
}

function timeLeft(lastAt: number, intervalMs: number): number {
  const elapsed = Date.now() - lastAt;
  // A clock that was set back must not hold the feed up.
  return elapsed < 0 ? 0 : intervalMs - elapsed;
}
