/** A fresh device with the started app before each test, and the identity service that it talks to. */
import { type ConnectedSandbox, connectSandbox } from '../../../jest/sandbox';
import { createKeychain, type Keychain, type StartedApp, startApp } from './startedApp.fixture';

export const RECORD = 'nuvra_session_v1';
export const PENDING = 'nuvra_session_pending_revoke';
export const MINUTE = 60_000;

export let now: number;
export let sandbox: ConnectedSandbox;
export let keychain: Keychain;
export let app: StartedApp;
/** What was asked of the identity service: the path's last part and the body. */
export let asked: { path: string; body: { refreshToken?: string; requestId?: string } }[];

beforeEach(() => {
  now = 1_800_000_000_000;
  jest.spyOn(Date, 'now').mockImplementation(() => now);
  localStorage.clear();
  sandbox = connectSandbox({ now: () => now });
  const reach = globalThis.fetch;
  asked = [];
  globalThis.fetch = (input, init) => {
    const body: unknown = init?.body ? JSON.parse(String(init.body)) : {};
    asked.push({ path: String(input).replace(/^.*\/auth\//, ''), body: body as { refreshToken?: string } });
    return reach(input, init);
  };
  keychain = createKeychain();
  app = startApp(keychain);
});
afterEach(() => {
  sandbox.disconnect();
  jest.restoreAllMocks();
});

export function advanceClock(ms: number): void {
  now += ms;
}

/** The app is closed and opened again. */
export function restart(): void {
  app = startApp(keychain);
}

export async function codeFor(email: string): Promise<string> {
  await app.requestOTP(email);
  return sandbox.told.at(-1)?.slice(-6) ?? '';
}
export const signIn = async (email = 'ada@example.com') => app.signInWithOtp(email, await codeFor(email));
export const stored = () => JSON.parse(keychain.items.get(RECORD) ?? 'null');
export const renewals = () => asked.filter(({ path }) => path === 'refresh');
export const isOpen = async (refreshToken: string) => {
  const answer = await sandbox.fetch('http://localhost:8787/api/v1/auth/refresh', {
    method: 'POST',
    body: JSON.stringify({ refreshToken, requestId: 'test' }),
  });
  return answer.ok;
};
