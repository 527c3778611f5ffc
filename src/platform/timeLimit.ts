/** A call's own cancellation: what its caller's signal and its time limit come to, whichever is first. */
export interface TimeLimit {
  /** Handed to `fetch`; absent when nothing can cancel the call. */
  signal: AbortSignal | undefined;
  cause(): 'caller' | 'timeout' | undefined;
  release(): void;
}

/** The signals that end by themselves, and with them a request and the reading of its answer. */
const ending = new WeakSet<AbortSignal>();

/** Whoever takes a limit releases it only when the whole answer has been read. */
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
  if (timer !== undefined) ending.add(controller.signal);
  return {
    signal: timer !== undefined || caller ? controller.signal : undefined,
    cause: () => cause,
    release() {
      clearTimeout(timer);
      caller?.removeEventListener('abort', cancelForCaller);
    },
  };
}

/** Gives up after the time limit; the request then fails with the abort error. */
export async function withTimeLimit<Result>(
  limitMs: number,
  work: (signal: AbortSignal) => Promise<Result>,
): Promise<Result> {
  const limit = startTimeLimit(limitMs, undefined);
  try {
    return await work(limit.signal as AbortSignal);
  } finally {
    limit.release();
  }
}

/** What the work gives in time, or else nothing. The work itself goes on. */
export function waitAtMost<Result>(limitMs: number, work: Promise<Result>): Promise<Result | undefined> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const timeIsOver = new Promise<undefined>((resolve) => {
    timer = setTimeout(resolve, limitMs, undefined);
  });
  return Promise.race([work, timeIsOver]).finally(() => clearTimeout(timer));
}

const OUT_OF_TIME = 'Network request timed out';

/** Whether a request has failed because its time was over, and not at once, whoever has wrapped the failure since. */
export function isOutOfTime(error: unknown): boolean {
  if (typeof error !== 'object' || error === null) return false;
  const { name, message, cause } = error as Partial<Error>;
  return name === 'AbortError' || name === 'TimeoutError' || message === OUT_OF_TIME || isOutOfTime(cause);
}

/** How long a whole answer may take when its sender sets no limit. */
export const ANSWER_TIME_MS = 30_000;

const READERS = ['text', 'json', 'arrayBuffer', 'blob', 'formData'] as const;

/**
 * Android waits for an answer for ever. This `fetch` gives up on a request whose whole answer has not come in time,
 * as if the connection had broken: it fails with a `TypeError`. Requests with a limit of their own keep that one.
 */
export function limitAnswers(send: typeof fetch): typeof fetch {
  return async (input, init) => {
    const caller = init?.signal ?? (input instanceof Request ? input.signal : undefined);
    if (caller && ending.has(caller)) return await send(input, init);

    const controller = new AbortController();
    const cancel = () => controller.abort(caller?.reason);
    if (caller?.aborted) cancel();
    else caller?.addEventListener('abort', cancel, { once: true });
    let giveUp = () => {};
    const lost = new Promise<never>((_, reject) => {
      giveUp = () => {
        reject(new TypeError(OUT_OF_TIME));
        controller.abort();
      };
    });
    // Whoever is not waiting any more need not hear of it.
    lost.catch(() => undefined);
    const timer = setTimeout(giveUp, ANSWER_TIME_MS);
    const end = () => {
      clearTimeout(timer);
      caller?.removeEventListener('abort', cancel);
    };

    try {
      const response = await Promise.race([send(input, { ...init, signal: controller.signal }), lost]);
      for (const read of READERS) {
        if (typeof response[read] !== 'function') continue;
        const readBody: () => Promise<unknown> = response[read].bind(response);
        const value = () => Promise.race([readBody(), lost]).finally(end);
        Object.defineProperty(response, read, { configurable: true, value });
      }
      if (init?.method === 'HEAD' || response.status === 204 || response.status === 304) end();
      return response;
    } catch (error) {
      end();
      throw error;
    }
  };
}
