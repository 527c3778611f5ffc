import { type ConnectedSandbox, connectSandbox } from '../../../jest/sandbox';
import { createKeychain, type Keychain, settle, startApp } from './startedApp.fixture';

const CREDENTIAL = 'nuvra_mpc_auth_credentials';
let sandbox: ConnectedSandbox;
let keychain: Keychain;

beforeEach(() => {
  localStorage.clear();
  sandbox = connectSandbox();
  keychain = createKeychain();
});
afterEach(() => sandbox.disconnect());

/** What an earlier version of the app left on the device. */
function leaveBehind(credential: object): void {
  const { person, token } = sandbox.signIn();
  keychain.items.set(CREDENTIAL, JSON.stringify({ subject: person.id, token, ...credential }));
  keychain.items.set('nuvra_mpc_wallet_ids', '{}');
  keychain.items.set('nuvra_mpc_keys_registry', '["approval", 7, "wallets"]');
  keychain.items.set('nuvra_mpc_approval', 'key');
  keychain.items.set('nuvra_mpc_wallets', '[]');
}

const expired = `h.${btoa(JSON.stringify({ exp: 1 }))}.s`;

test.each([
  ['a token that is still good is renewed', {}, undefined, 'signed_in', []],
  ['one that has run out is not', { token: expired }, undefined, 'legacy_expired', []],
  ['nor one past its noted time', { expiresAt: 1 }, undefined, 'legacy_expired', []],
  ['the service refuses it', { refreshToken: 'used', expiresAt: 1 }, undefined, 'legacy_expired', []],
  ['the service is down', { refreshToken: 'r' }, 500, 'storage_unavailable', [CREDENTIAL]],
] as const)('an earlier sign-in: %s', async (_, credential, status, outcome, kept) => {
  leaveBehind(credential);
  if (status) sandbox.faults.add({ kind: 'error', path: '/api/v1/auth/refresh', status });
  const app = startApp(keychain);
  await app.restore();
  const state = app.getSessionState();
  expect(state.status === 'signed_out' ? state.reason : state.status).toBe(outcome);
  const legacy = [...keychain.items.keys()].filter((key) => key.startsWith('nuvra_mpc_'));
  expect(legacy).toEqual(kept.length > 0 ? expect.arrayContaining([...kept]) : []);
  expect(keychain.items.has('nuvra_session_v1')).toBe(outcome === 'signed_in');
});

test('a sign-out during the renewal keeps nobody in, and no session open', async () => {
  leaveBehind({});
  sandbox.faults.add({ kind: 'late', path: '/api/v1/auth/refresh', delayMs: 40 });
  const send = jest.spyOn(globalThis, 'fetch');
  const app = startApp(keychain);
  const restoring = app.restore();
  await settle();
  await app.signOut();
  await restoring;
  await settle();
  expect(app.getSessionState()).toEqual({ status: 'signed_out', reason: 'user_logout' });
  expect(keychain.items.has('nuvra_session_v1')).toBe(false);
  expect(send.mock.calls.filter(([address]) => String(address).endsWith('/logout'))).toHaveLength(1);
  send.mockRestore();
});

test('a keychain that fails never leaves the app restoring', async () => {
  for (const operation of ['get', 'set', 'remove']) {
    leaveBehind({});
    keychain.broken = (asked, key) => asked === operation && key.startsWith('nuvra_session_v1');
    const app = startApp(keychain);
    await expect(app.getAccessToken()).resolves.toEqual(operation === 'remove' ? expect.any(String) : null);
    expect(app.getSessionState().status).toBe(operation === 'remove' ? 'signed_in' : 'signed_out');
    keychain.items.clear();
  }
});

test('a damaged registry is left alone, the known items go with the next sign-in', async () => {
  leaveBehind({ subject: 7 });
  keychain.items.set('nuvra_mpc_keys_registry', '{');
  const app = startApp(keychain);
  await app.requestOTP('ada@example.com');
  await app.signInWithOtp('ada@example.com', sandbox.told.at(-1)?.slice(-6) ?? '');
  await settle();
  expect([...keychain.items.keys()].sort()).toEqual([
    'nuvra_mpc_approval',
    'nuvra_mpc_keys_registry',
    'nuvra_mpc_wallets',
    'nuvra_session_v1',
  ]);
});
