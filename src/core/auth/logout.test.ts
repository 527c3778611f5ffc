import { type ConnectedSandbox, connectSandbox } from '../../../jest/sandbox';
import { createGate, createKeychain, settle, startApp } from '../session/startedApp.fixture';

let sandbox: ConnectedSandbox;
beforeEach(() => {
  localStorage.clear();
  sandbox = connectSandbox();
});
afterEach(() => sandbox.disconnect());

test('a logout in which the app was closed is finished at the next start, once, wallet secrets included', async () => {
  const keychain = createKeychain();
  const openApp = () => {
    const app = startApp(keychain);
    const { logout }: typeof import('./logout') = require('./logout');
    const { useAuthStore }: typeof import('./authStore') = require('./authStore');
    const signIn = async () => {
      await app.requestOTP('ada@example.com');
      const { subject } = await app.signInWithOtp('ada@example.com', sandbox.told.at(-1)?.slice(-6) ?? '');
      await settle();
      useAuthStore.getState().setProfile({ id: subject, bnbWallet: '0xAda' }, subject);
      keychain.items.set('polymarket_api_creds_0xada', 'secret');
      keychain.items.set('nuvra_mpc_approval', 'secret');
      keychain.items.set('nuvra_mpc_keys_registry', '["approval"]');
    };
    return { ...app, logout, signIn };
  };
  const secrets = () => [...keychain.items.values()].filter((text) => text === 'secret');

  const closed = openApp();
  await closed.signIn();
  const never = createGate();
  keychain.delay = (operation) => (operation === 'remove' ? never.opened : undefined);
  void closed.logout();
  await settle();
  expect(secrets()).toHaveLength(2);

  keychain.delay = () => undefined;
  const app = openApp();
  await app.restore();
  await settle();
  expect(app.getSessionState()).toEqual({ status: 'signed_out', reason: 'no_session' });
  expect(keychain.items.size).toBe(0);

  // What a forced sign-out leaves for the same person stays, also at the next start.
  await app.signIn();
  await app.signOut('session_revoked');
  await openApp().restore();
  expect(secrets()).toHaveLength(2);
});
