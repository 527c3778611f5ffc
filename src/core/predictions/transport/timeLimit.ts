/** A call's own cancellation: what its caller's signal and its time limit come to, whichever is first. */
export interface TimeLimit {
  /** Handed to `fetch`; absent when nothing can cancel the call. */
  signal: AbortSignal | undefined;
  cause(): 'caller' | 'timeout' | undefined;
  release(): void;
}

export function startTimeLimit(timeoutMs: number, caller: AbortSignal | undefined): TimeLimit {
  let cause: 'caller' | 'timeout' | undefined;
  const controller = new AbortController();
  const cancelForCaller = () => {
    cause ??= 'caller';
    controller.abort(caller?.reason);
  };
  if (caller?.aborted) cancelForCaller();
  else caller?.addEventListener('abort', cancelForCaller, { once: true });
  const timer =
    timeoutMs > 0
      ? setTimeout(() => {
          cause ??= 'timeout';
          controller.abort();
        }, timeoutMs)
      : undefined;
  return {
    signal: timer !== undefined || caller ? controller.signal : undefined,
    cause: () => cause,
    release() {
      clearTimeout(timer);
      caller?.removeEventListener('abort', cancelForCaller);
    },
  };
}
