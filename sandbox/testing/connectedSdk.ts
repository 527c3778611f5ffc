import { connectSandbox } from '../../jest/sandbox';
import { NuvraSDK } from '../../src/core/sdk/NuvraSDK';
import { secureStorage } from '../../src/core/sdk/secureStorage';

/** A call, and the request it must send: method and path, then its body and idempotency header, if any. */
type WireCase = [call: () => Promise<unknown>, request: string, body?: unknown, key?: string];

/** For tests: the app's SDK, signed in to a fresh sandbox. */
export async function connectSdk(email?: string) {
  const sandbox = connectSandbox();
  const { person, token } = sandbox.signIn(email);
  const sent: unknown[][] = [];
  const send = globalThis.fetch;
  globalThis.fetch = async (input, init) => {
    const { pathname, search } = new URL(String(input));
    const headers = new Headers(init?.headers);
    const keys = ['Idempotency-Key', 'X-Idempotency-Key'].filter((name) => headers.has(name));
    sent.push([
      `${init?.method} ${pathname.replace(/^\/api/, '')}${search}`,
      typeof init?.body === 'string' ? JSON.parse(init.body) : undefined,
      keys.length > 0 ? keys.map((name) => `${name}: ${headers.get(name)}`).join(', ') : undefined,
    ]);
    return send(input, init);
  };
  const sdk = new NuvraSDK(
    { baseUrl: 'http://localhost:8787/api', auth: { getAccessToken: () => token } },
    secureStorage,
  );
  await sdk.xpReady;
  return {
    sdk,
    sandbox,
    person,
    /** Every call sends its request, and the sandbox answers with success. */
    async expectRequests(cases: readonly WireCase[]): Promise<void> {
      for (const [call, request, body, key] of cases) {
        sent.length = 0;
        await call();
        expect(sent).toEqual([[request, body, key]]);
      }
    },
  };
}
