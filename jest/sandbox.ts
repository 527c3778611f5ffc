import { issueAccessToken, type Person, personByEmail } from '@sandbox/people.ts';
import { createSandbox, type Sandbox, type SandboxOptions } from '@sandbox/sandbox.ts';
import { services } from '@sandbox/services.ts';

export interface ConnectedSandbox extends Sandbox {
  /** A person with an account and a good access token. */
  signIn(email?: string): { person: Person; token: string };
  disconnect(): void;
}

/** A fresh outside world for one test: every `fetch` goes to it, in the same process. */
export function connectSandbox(options?: SandboxOptions): ConnectedSandbox {
  const sandbox = createSandbox(services, options);
  const realFetch = globalThis.fetch;
  globalThis.fetch = async (input, init) => {
    const request = new Request(input, init);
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
    ]);
  };
  return Object.assign(sandbox, {
    signIn(email = 'ada@example.com') {
      const { person } = personByEmail(sandbox, email);
      return { person, token: issueAccessToken(sandbox, person) };
    },
    disconnect() {
      globalThis.fetch = realFetch;
    },
  });
}
