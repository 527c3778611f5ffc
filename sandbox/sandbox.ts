import { type Context, Hono } from 'hono';
import { cors } from 'hono/cors';
import { HTTPException } from 'hono/http-exception';
import type { WebSocket } from 'ws';
import { type Copies, createCopies } from './copies.ts';
import { createFaults, type Faults } from './faults.ts';
import { type Chance, createChance } from './random.ts';
import { doneInSomeForm, inOtherForms } from './world/forms.ts';

/** One app socket that somebody has opened. */
export interface SocketConnection {
  socket: WebSocket;
  /** The address asked for, with its query. */
  url: URL;
  headers: Record<string, string | string[] | undefined>;
}

export interface Sandbox {
  app: Hono;
  faults: Faults;
  copies: Copies;
  /** Where the app is served. */
  appOrigin: string;
  /** Milliseconds since the epoch; tests may hand in their own clock. */
  now(): number;
  /** A source of chance of its own for each name, the same in every run. */
  chance(name: string): Chance;
  /** Answers sockets opened on exactly this path. */
  onSocket(path: string, accept: (connection: SocketConnection) => void): void;
  acceptSocket(connection: SocketConnection): boolean;
  /** Cuts every open socket, as a lost network does. */
  cutSockets(): void;
  /** How far the clock is ahead that the heads of the answers tell, for a test that puts the phone's forward. */
  clockAheadMs: number;
  /** What a person at the terminal needs to know: one-time codes, test cards, addresses. */
  tell(line: string): void;
  /** Lines told so far; tests read one-time codes here. */
  told: string[];
  /** Something to do regularly while a server runs (moving prices, say). In-process tests call `tick` themselves. */
  onTick(everyMs: number, work: () => void): void;
  /** Runs everything that is due up to `now()`. */
  tick(): void;
  /** Answers a request in the same process, exactly as the server would. A lost answer throws. */
  fetch(request: Request | string, init?: RequestInit): Promise<Response>;
}

export interface SandboxOptions {
  appOrigin?: string;
  seed?: string;
  now?: () => number;
  tell?: (line: string) => void;
}

export type Service = (sandbox: Sandbox) => void;

class LostAnswerError extends TypeError {
  constructor() {
    super('Failed to fetch');
  }
}

const LOST = 'x-sandbox-lost';
const lostAnswer = () => new Response(null, { status: 500, headers: { [LOST]: '1' } });

/** Answers of the backend are worded in one place, whichever service gives them. */
async function restateAnswer(c: Context): Promise<void> {
  const { method, path } = c.req;
  if (!path.startsWith('/api/') || !isJson(c.res)) return;
  const { status, headers } = c.res;
  const text = await c.res.text();
  const restated =
    method === 'GET'
      ? { text: JSON.stringify(inOtherForms(path, JSON.parse(text))), status }
      : doneInSomeForm(path, { text, status });
  c.res = new Response(restated.text, { status: restated.status, headers });
}

const isJson = ({ headers }: Response) =>
  headers.get('content-type')?.startsWith('application/json') === true;

export function createSandbox(services: readonly Service[], options: SandboxOptions = {}): Sandbox {
  const app = new Hono();
  const faults = createFaults();
  const socketPaths = new Map<string, (connection: SocketConnection) => void>();
  const open = new Set<WebSocket>();
  const told: string[] = [];
  const jobs: { everyMs: number; dueAt: number; work: () => void }[] = [];
  const now = options.now ?? Date.now;

  const sandbox: Sandbox = {
    app,
    faults,
    copies: createCopies(now),
    appOrigin: options.appOrigin ?? 'http://localhost:8081',
    now,
    clockAheadMs: 0,
    chance: (name) => createChance(`${options.seed ?? 'nuvra'}/${name}`),
    onSocket: (path, accept) => {
      socketPaths.set(path, accept);
    },
    acceptSocket(connection) {
      const accept = socketPaths.get(connection.url.pathname);
      if (!accept) return false;
      open.add(connection.socket);
      connection.socket.on('close', () => open.delete(connection.socket));
      accept(connection);
      return true;
    },
    cutSockets() {
      for (const socket of open) socket.terminate();
    },
    told,
    tell(line) {
      told.push(line);
      options.tell?.(line);
    },
    onTick(everyMs, work) {
      jobs.push({ everyMs, dueAt: now() + everyMs, work });
    },
    tick() {
      for (const job of jobs) {
        if (now() < job.dueAt) continue;
        job.dueAt = now() + job.everyMs;
        job.work();
      }
    },
    async fetch(request, init) {
      const response = await app.fetch(request instanceof Request ? request : new Request(request, init));
      if (response.headers.has(LOST)) throw new LostAnswerError();
      return response;
    },
  };

  // Some clients send cookies, for which a browser wants the page's own origin named.
  app.use(
    cors({
      origin: (origin) => origin,
      credentials: true,
      exposeHeaders: ['ETag', 'Content-Disposition', 'Date'],
    }),
  );
  app.use(async (c, next) => {
    const fault = faults.take(c.req.method, c.req.path);
    if (fault?.kind === 'unreachable') return lostAnswer();
    if (fault?.kind === 'refuse-token') return c.json({ success: false, error: 'Unauthorized' }, 401);
    if (fault?.kind === 'error') {
      return new Response(JSON.stringify(fault.body ?? { success: false, error: 'Internal error' }), {
        status: fault.status ?? 500,
        headers: { 'content-type': 'application/json' },
      });
    }
    await sandbox.copies.answer(c, next);
    await restateAnswer(c);
    const { clockAheadMs } = sandbox;
    if (clockAheadMs !== 0) c.res.headers.set('Date', new Date(now() + clockAheadMs).toUTCString());
    if (fault?.kind === 'late') await new Promise((resolve) => setTimeout(resolve, fault.delayMs ?? 1000));
    if (fault?.kind === 'lose-answer') c.res = lostAnswer();
  });
  for (const register of services) register(sandbox);
  app.notFound((c) => c.json({ success: false, error: `No such route: ${c.req.method} ${c.req.path}` }, 404));
  app.onError((error, c) => {
    if (error instanceof HTTPException) return error.getResponse();
    console.error(`${c.req.method} ${c.req.path}:`, error);
    return c.json({ success: false, error: 'Internal error' }, 500);
  });
  return sandbox;
}

/** True for an answer that was lost on purpose: the server then just hangs up. */
export function isLostAnswer(response: Response): boolean {
  return response.headers.has(LOST);
}

/**
 * State that one service owns. Others read it by calling the same function, so that what one endpoint
 * reports, the others agree with. It is made, from the sandbox's seed, when first asked for.
 */
export function defineState<State>(create: (sandbox: Sandbox) => State): (sandbox: Sandbox) => State {
  const states = new WeakMap<Sandbox, { state: State }>();
  return (sandbox) => {
    let held = states.get(sandbox);
    if (!held) {
      held = { state: create(sandbox) };
      states.set(sandbox, held);
    }
    return held.state;
  };
}
