import { createSandbox, type Sandbox, type SandboxOptions } from '@sandbox/sandbox.ts';
import { startSandbox } from '@sandbox/server.ts';
import { services } from '@sandbox/services.ts';
import { issueAccessToken, type Person, personByEmail } from '@sandbox/world/people/people.ts';
import { tellAnswers } from '@/platform/answers';
import { limitAnswers } from '@/platform/timeLimit';
import { plugInSockets } from './sockets';

export interface ConnectedSandbox extends Sandbox {
  /** A person with an account and a good access token. */
  signIn(email?: string): { person: Person; token: string };
  disconnect(): void | Promise<void>;
}

/** A fresh outside world for one test: every `fetch` goes to it, in the same process. Sockets never open. */
export function connectSandbox(options?: SandboxOptions): ConnectedSandbox {
  return connect(createSandbox(services, options));
}

/** The same on a free port: its time passes by itself, and every socket that the app opens ends in it. */
export async function connectLiveSandbox(options?: SandboxOptions): Promise<ConnectedSandbox> {
  const { sandbox, origin, stop } = await startSandbox(0, options);
  const unplug = plugInSockets(origin);
  return connect(sandbox, () => {
    unplug();
    return stop();
  });
}

/** A request that nobody holds is forgotten while it waits, and with it that its sender can give it up. */
const underWay = new Set<Request>();

function connect(sandbox: Sandbox, stop?: () => Promise<void>): ConnectedSandbox {
  const realFetch = globalThis.fetch;
  const send: typeof fetch = async (input, init) => {
    if (!navigator.onLine) throw new TypeError('Failed to fetch');
    const request = new Request(input, init);
    underWay.add(request);
    const answer = sandbox.fetch(request);
    // A request given up by its sender fails at once, whatever the other side still does.
    const given = request.signal;
    return await Promise.race([
      answer,
      new Promise<never>((_, reject) => {
        const giveUp = () => reject(given.reason ?? new DOMException('Aborted', 'AbortError'));
        if (given.aborted) giveUp();
        else given.addEventListener('abort', giveUp, { once: true });
      }),
    ]).finally(() => underWay.delete(request));
  };
  // As `@/platform/engine` does for the app.
  globalThis.fetch = limitAnswers(tellAnswers(send));
  return Object.assign(sandbox, {
    signIn(email = 'ada@example.com') {
      const { person } = personByEmail(sandbox, email);
      return { person, token: issueAccessToken(sandbox, person) };
    },
    disconnect() {
      globalThis.fetch = realFetch;
      return stop?.();
    },
  });
}
