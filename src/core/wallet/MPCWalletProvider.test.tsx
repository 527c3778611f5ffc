/*
 * Renders the wallet hook in an app that talks to a sandbox service, and checks how the provider
 * follows the session and recovers from failures. The tests steer it from outside: they sign
 * people in, publish session states or make the wallet path answer 503. Then they wait for what
 * the hook shows, or for the status in the shared wallet store.
 */
import { addressesOf } from '@sandbox/world/people/wallets.ts';
import { focusManager, onlineManager } from '@tanstack/react-query';
import { anything } from '@test/anything';
import { startAppTime } from '@test/appTime';
import { renderAppHook } from '@test/renderAppHook';
import { startTestApp } from '@test/testApp';
import { isAnswering, watchRequests } from '@test/watchedRequests';
import { act, waitFor } from '@testing-library/react';
import { publish, useSessionStore } from '@/core/session/state';
import { useMPCWallet } from './MPCWalletProvider';
import { useMPCStore } from './mpcStore';
import { signInAs } from './signedIn.fixture';

test("the screens see the wallets of whoever is signed in, and nobody else's", async () => {
  const { result, sandbox, signOut } = await renderAppHook(useMPCWallet, { user: 'signed-out' });
  const shown = () => {
    const { isConnected, addresses } = result.current;
    return isConnected ? `${addresses.evm} ${addresses.solana}` : 'no wallet';
  };
  expect(shown()).toBe('no wallet');
  // Ada comes back after Ben, so addresses left over from either of them would show up as the
  // wrong string.
  for (const email of ['ada@example.com', 'ben@example.com', 'ada@example.com']) {
    const { subject } = await act(() => signInAs(sandbox, email));
    await waitFor(() => expect(addressesOf(sandbox, subject)).toBeDefined());
    const { evm, solana } = addressesOf(sandbox, subject) ?? {};
    await waitFor(() => expect(shown()).toBe(`${evm} ${solana}`));
    // 32 characters make 32 bytes, sent as base64; the 88 characters that come back are the base64
    // of 64 to 66 bytes.
    expect(await act(() => result.current.signHash('evm', btoa('x'.repeat(32)), anything))).toHaveLength(88);
    await signOut();
    expect(shown()).toBe('no wallet');
    await expect(result.current.signHash('evm', '', anything)).rejects.toThrow(
      'MPC evm wallet is not available',
    );
  }
});

test.each([
  ['the network', onlineManager.setOnline.bind(onlineManager)],
  ['the person', focusManager.setFocused.bind(focusManager)],
])('wallets that could not be loaded at the start are there once %s is back', async (_, setBack) => {
  const { sandbox, person } = await startTestApp();
  // The next start of the app.
  useMPCStore.getState().actions.reset();
  sandbox.faults.add({ kind: 'error', status: 503, path: '/api/v1/wallets' });
  const { result } = await renderAppHook(useMPCWallet);
  // While a load is under way the provider does not listen for network or focus, so the failure
  // has to be there before a signal is sent.
  await waitFor(() => expect(useMPCStore.getState().session.status).toBe('error'));
  // Going away first makes the return a change: the online manager tells its listeners nothing
  // when it is set to the value it has.
  act(() => setBack(false));
  expect(result.current.hasWallets).toBe(false);
  act(() => setBack(true));
  await waitFor(() => expect(result.current.addresses.evm).toBe(person.evm));
  expect(result.current.isConnected).toBe(true);
});

test('wallets that the device has kept are there while it is found out who is signed in, and gone when nobody is', async () => {
  const { person } = await startTestApp();
  const session = useSessionStore.getState().state;
  // While restoring, the provider neither loads nor resets, so the addresses can only be those
  // already in the store.
  act(() => publish({ status: 'restoring' }));
  const { result, sandbox } = await renderAppHook(useMPCWallet);
  expect(result.current.addresses.evm).toBe(person.evm);
  sandbox.faults.add({
    kind: 'error',
    status: 503,
    path: '/api/v1/wallets',
    times: Number.POSITIVE_INFINITY,
  });
  act(() => publish(session));
  await waitFor(() => expect(useMPCStore.getState().session.status).toBe('error'));
  expect(result.current.addresses.evm).toBe(person.evm);
  act(() => publish({ status: 'signed_out', reason: 'no_session' }));
  await waitFor(() => expect(result.current.hasWallets).toBe(false));
  act(() => publish(session));
});

test('a service that was away for a while is asked again, although nothing else has changed', async () => {
  startAppTime(isAnswering);
  const app = await startTestApp();
  watchRequests(app);
  // Without known wallets the provider sets its 15-second timer, the one thing that asks again
  // here, as network and focus stay as they are.
  useMPCStore.getState().actions.reset();
  app.sandbox.faults.add({ kind: 'error', status: 503, path: '/api/v1/wallets', times: 3 });
  const { result } = await renderAppHook(useMPCWallet);
  await waitFor(() => expect(result.current.addresses.evm).toBe(app.person.evm), { timeout: 300_000 });
  expect(result.current.isConnected).toBe(true);
});
