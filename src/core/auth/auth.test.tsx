import { fundedPerson } from '@sandbox/testing/readyPerson.ts';
import { profileOf } from '@sandbox/world/people/profiles.ts';
import { startFastClock } from '@test/clock';
import { renderAppHook } from '@test/renderAppHook';
import type { ConnectedSandbox } from '@test/sandbox';
import { startTestApp } from '@test/testApp';
import { act, renderHook, waitFor } from '@testing-library/react';
import * as rpcConfig from '@/core/chains/rpcConfig';
import { getAccessToken, getSessionState, signInWithOtp, signOut, useIsAuthenticated } from '@/core/session';
import { requestOTP } from '@/core/session/authService';
import { onLogout } from '@/core/signOut';
import { secrets } from '@/platform/secrets';
import { useAuth } from './AuthProvider';
import { useAuthStore } from './authStore';
import { fetchProfile, loadProfile } from './profile';
import { useWalletSetupStore } from './walletSetupStore';

let sandbox: ConnectedSandbox;
let late = 0;
/** How far the device's clock is behind the backend's. */
let behind = 0;

beforeEach(async () => {
  late = 0;
  behind = 0;
  jest.spyOn(Date, 'now').mockImplementation(() => performance.timeOrigin + performance.now() + late);
  ({ sandbox } = await startTestApp({ user: 'signed-out', now: () => Date.now() + behind }));
});
afterEach(() => jest.restoreAllMocks());

async function signIn(email = 'ada@example.com') {
  await requestOTP(email);
  return signInWithOtp(email, sandbox.told.at(-1)?.slice(-6) ?? '');
}

const pause = () => new Promise((resolve) => setTimeout(resolve, 20));

const openApp = async () =>
  (await renderAppHook(() => ({ ...useAuth(), isKnown: useIsAuthenticated() }))).result;

test('the profile follows the session, and nobody sees that of the person before', async () => {
  const auth = await openApp();
  expect(auth.current).toMatchObject({ authStatus: 'unauthenticated', user: null, walletInfo: null });
  useWalletSetupStore.getState().setImportMode('words of somebody who was here before');
  const ada = await act(() => signIn());
  await waitFor(() => expect(auth.current.authStatus).toBe('authenticated'));
  expect(useWalletSetupStore.getState().mnemonic).toBeNull();
  expect(auth.current.user?.id).toBe(ada.subject);
  expect(auth.current.isKnown).toBe(true);
  await act(() => auth.current.updateUser({ avatar: 'data:adas' }));

  const seen: unknown[] = [];
  const stop = useAuthStore.subscribe(({ user }) => seen.push(user?.avatar));
  await act(() => auth.current.logout());
  expect(auth.current).toMatchObject({ authStatus: 'unauthenticated', user: null });
  const ben = await act(() => signIn('ben@example.com'));
  await waitFor(() => expect(auth.current.user?.id).toBe(ben.subject));
  stop();
  expect(seen).not.toContain('data:adas');
});

test('a sign-in asks for the chains’ nodes, which the start may not have got', async () => {
  const ask = jest.spyOn(rpcConfig, 'initializeRpcConfig');
  const auth = await openApp();
  const before = ask.mock.calls.length;
  await act(() => signIn());
  await waitFor(() => expect(auth.current.authStatus).toBe('authenticated'));
  expect(ask).toHaveBeenCalledTimes(before + 1);
});

test('a change whose answer was lost is found in the profile, and a refused one is not', async () => {
  const auth = await openApp();
  await act(() => signIn());
  await waitFor(() => expect(auth.current.authStatus).toBe('authenticated'));
  const save = (username: string) => act(() => auth.current.updateUser({ username, avatar: '' }));
  sandbox.faults.add({ kind: 'lose-answer', path: '/api/user', times: 2 });
  expect(await save('ada_new')).toBe(true);
  expect(auth.current.user?.userName).toBe('ada_new');
  sandbox.faults.add({ kind: 'error', path: '/api/user', status: 500, times: 2 });
  expect(await save('ada_other')).toBe(false);
  expect(auth.current.user?.userName).toBe('ada_new');
});

test('whoever signs in is no guest any more, also when the choice to be one is read late or made again', async () => {
  const auth = await openApp();
  act(() => auth.current.enterGuestMode());
  expect(auth.current.isGuestMode).toBe(true);
  const seen: boolean[] = [];
  sandbox.faults.add({ kind: 'late', path: '/api/auth/me', delayMs: 50 });
  await act(() => signIn());
  for (const again of [() => undefined, auth.current.enterGuestMode]) {
    act(again);
    seen.push(auth.current.isGuestMode);
    await waitFor(() => expect(useAuthStore.getState().isGuestMode).toBe(false));
  }
  expect(seen).toEqual([false, false]);
  await waitFor(() => expect(auth.current.authStatus).toBe('authenticated'));
});

test('signing in again as the same person loads a profile that failed', async () => {
  const auth = await openApp();
  startFastClock();
  const path = '/api/auth/me';
  const recover = sandbox.faults.add({ kind: 'error', path, status: 500, times: Number.POSITIVE_INFINITY });
  await act(() => signIn());
  await waitFor(() => expect(auth.current.authStatus).toBe('error'));
  recover();
  await act(() => signIn());
  await waitFor(() => expect(auth.current.authStatus).toBe('authenticated'));
});

test('useAuth needs its provider', () => {
  expect(() => renderHook(() => useAuth())).toThrow('useAuth must be used within an AuthProvider');
});

describe('loading the profile', () => {
  test('two failures are made up for; a third shows, and can be tried again', async () => {
    jest.useFakeTimers({ doNotFake: ['Date', 'performance', 'queueMicrotask', 'setImmediate', 'nextTick'] });
    const { subject } = await signIn();
    const load = async () => {
      const loading = loadProfile(subject);
      await jest.advanceTimersByTimeAsync(3000);
      await loading;
      return useAuthStore.getState();
    };
    sandbox.faults.add({ kind: 'error', path: '/api/auth/me', status: 500, times: 2 });
    expect(await load()).toMatchObject({ profileStatus: 'ready', profileSubject: subject });
    sandbox.faults.add({ kind: 'error', path: '/api/auth/me', status: 500, times: 3 });
    expect(await load()).toMatchObject({
      profileStatus: 'error',
      profileError: 'Profile request failed (500)',
    });
    jest.useRealTimers();
  });

  test('a request that is lost on the way is given up and made anew', async () => {
    const { subject } = await signIn();
    jest.useFakeTimers({ doNotFake: ['Date', 'performance', 'queueMicrotask', 'setImmediate', 'nextTick'] });
    sandbox.faults.add({ kind: 'late', path: '/api/auth/me', delayMs: 3_600_000 });
    void loadProfile(subject);
    await jest.advanceTimersByTimeAsync(31_000);
    jest.useRealTimers();
    await waitFor(() => expect(useAuthStore.getState()).toMatchObject({ profileStatus: 'ready' }));
  });

  test.each([
    ['first', 30, 60],
    ['last', 60, 30],
  ])(
    'a profile that was asked for before a change never stands over a newer one: it comes %s',
    async (_, old, newer) => {
      const { subject } = await signIn();
      const { person } = sandbox.signIn();
      sandbox.faults.add({ kind: 'late', path: '/api/auth/me', delayMs: old });
      sandbox.faults.add({ kind: 'late', path: '/api/auth/me', delayMs: newer });
      const before = loadProfile(subject);
      await new Promise((resolve) => setTimeout(resolve, 10));
      profileOf(sandbox, person).userName = 'ada';
      await Promise.all([before, loadProfile(subject)]);
      expect(useAuthStore.getState()).toMatchObject({ profileStatus: 'ready', user: { userName: 'ada' } });
    },
  );

  test.each([
    ['their profile', { kind: 'late', path: '/api/auth/me', delayMs: 80 }, 0],
    ['their token', { kind: 'late', path: '/api/v1/auth/refresh', delayMs: 80 }, 10 * 60_000],
  ] as const)(
    'somebody who left while waiting for %s changes nothing for the next',
    async (_, fault, wait) => {
      const ada = await signIn();
      late = wait;
      sandbox.faults.add(fault);
      const loading = loadProfile(ada.subject);
      await pause();
      await signOut();
      const ben = await signIn('ben@example.com');
      const next = loadProfile(ben.subject);
      await Promise.all([loading, next]);
      await pause();
      expect(getSessionState()).toMatchObject({ status: 'signed_in', subject: ben.subject });
      expect(useAuthStore.getState()).toMatchObject({
        profileStatus: 'ready',
        profileSubject: ben.subject,
        user: { id: ben.subject },
      });
    },
  );

  test('a profile with a field that no screen could draw is shown and kept without it', async () => {
    const { subject } = await signIn();
    const user = { id: subject, userName: 'ada', polymarketProxyAddress: { address: '0x1' } };
    sandbox.faults.add({ kind: 'error', status: 200, path: '/api/auth/me', body: { success: true, user } });
    await loadProfile(subject);
    expect(useAuthStore.getState().user).toEqual({ id: subject, userName: 'ada' });
  });

  test('a clock that is set back signs nobody out', async () => {
    const { subject } = await signIn();
    // The token has run out, and this device believes that it has not.
    behind = 10 * 60_000;
    await loadProfile(subject);
    await pause();
    expect(getSessionState()).toMatchObject({ status: 'signed_in', subject });
    expect(useAuthStore.getState()).toMatchObject({ profileStatus: 'ready', profileSubject: subject });
  });

  test('a refused token ends the session, unless it was only out of date', async () => {
    const { subject } = await signIn();
    late = 10 * 60_000;
    sandbox.faults.add({
      kind: 'error',
      path: '/api/v1/auth/refresh',
      status: 503,
      times: Number.POSITIVE_INFINITY,
    });
    await expect(fetchProfile()).rejects.toThrow('Profile request failed (401)');
    sandbox.faults.clear();
    await getAccessToken();
    sandbox.faults.add({ kind: 'refuse-token', path: '/api/auth/me', times: 2 });
    await loadProfile(subject);
    await waitFor(() =>
      expect(getSessionState()).toEqual({ status: 'signed_out', reason: 'session_revoked' }),
    );
  });
});

describe('logout', () => {
  test('keys of the wallet at hand are removed, each whatever happens to the others, and only then', async () => {
    const { evm } = fundedPerson(sandbox, 'ada@example.com');
    const credentials = `polymarket_api_creds_${evm.toLowerCase()}`;
    const removed: (string | null)[] = [];
    let isBroken = true;
    onLogout('broken', () => {
      if (isBroken) throw new Error('locked');
    });
    onLogout('agent keys', (evmAddress) => removed.push(evmAddress));
    const { subject } = await signIn();
    useAuthStore.getState().setProfile({ id: subject, bnbWallet: evm }, subject);
    await secrets.set(credentials, 'secret');
    await signOut('session_revoked');
    expect(removed).toEqual([]);

    await signIn();
    useAuthStore.getState().setProfile({ id: subject, bnbWallet: evm }, subject);
    const auth = await openApp();
    const leaving = auth.current.logout();
    await waitFor(() => expect(removed).toEqual([evm]));
    isBroken = false;
    // The removal is tried again on its own; the next person waits for it and stays signed in.
    const next = signIn('ben@example.com');
    await act(() => leaving);
    await next;
    expect(removed).toEqual([evm, evm]);
    expect(getSessionState()).toMatchObject({ status: 'signed_in', email: 'ben@example.com' });
    await expect(secrets.get(credentials)).resolves.toBeNull();
  });
});
