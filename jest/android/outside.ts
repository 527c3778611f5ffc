import type { RunningSandbox } from '@sandbox/server.ts';
import type { WebSocket } from 'ws';

/** What the environment hands in from Node. It is for fakes and tests; the app has none of it. */
interface Outside extends RunningSandbox {
  fetch: typeof fetch;
  AbortController: typeof AbortController;
  WebSocket: typeof WebSocket;
  require: NodeJS.Require;
}

export const outside = (globalThis as unknown as { __outside: Outside }).__outside;

/** This test file's world. Functions from `@sandbox/…` work on it as usual. */
export const { sandbox } = outside;
