/**
 * The phone's `fetch` fails with errors that all look alike. This one fails as browsers do: with the signal's reason
 * when it was cancelled, and with a `TypeError` when the answer was lost.
 */
export function failLikeBrowsers(send: typeof fetch): typeof fetch {
  return async (input, init) => {
    const signal = init?.signal ?? (input instanceof Request ? input.signal : undefined);
    const fail = (error: unknown): never => {
      if (signal?.aborted) throw signal.reason;
      throw error instanceof TypeError ? error : new TypeError('Network request failed', { cause: error });
    };
    const response = await send(input, init).catch(fail);
    // The other ways to read a body go through these two.
    for (const read of ['text', 'arrayBuffer'] as const) {
      const readBody: () => Promise<unknown> = response[read].bind(response);
      Object.defineProperty(response, read, { configurable: true, value: () => readBody().catch(fail) });
    }
    return response;
  };
}
