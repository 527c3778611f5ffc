import { startSandbox } from '@sandbox/server.ts';

/** For tests: a sandbox with real sockets, which the app takes for its backend. */
export async function startLiveSandbox() {
  const { sandbox, origin, stop } = await startSandbox(0);
  const { fetch: realFetch, WebSocket: RealSocket } = globalThis;
  globalThis.fetch = (input, init) => sandbox.fetch(new Request(input, init));
  globalThis.WebSocket = class extends RealSocket {
    constructor(url: string | URL) {
      super(String(url).replace('ws://localhost:8787', origin.replace('http', 'ws')));
    }
  };
  return {
    sandbox,
    async stop() {
      Object.assign(globalThis, { fetch: realFetch, WebSocket: RealSocket });
      await stop();
    },
  };
}
